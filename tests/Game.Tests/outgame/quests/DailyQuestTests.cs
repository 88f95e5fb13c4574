using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;
using Xunit;

/// <summary>On the real server, which gives a newcomer five quests.</summary>
public sealed class DailyQuestTests : IDisposable
{
    const string Kill = "daily_kill",
        Floors = "daily_floors";

    readonly WallClock _wall = new(new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero));
    readonly ForgetfulFiles _disk = new();
    readonly GameDriver _driver;
    readonly DailyQuestManager _quests;

    public DailyQuestTests()
    {
        _driver = GameDriver.Start(
            "ground",
            files: _disk,
            language: "en",
            server: new OwnServer(content: WithFive()),
            wallClock: _wall
        );
        _wall.Game = _driver.Game;
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
        _quests = _driver.Find<DailyQuestManager>();
    }

    /// <summary>As many as the chest needs, whatever else there is by now.</summary>
    static Content WithFive()
    {
        Content content = SteadyContent.Read();
        foreach (DailyQuestRule rule in content.Get<QuestRules>(QuestRules.ResourceName).questPool)
            rule.isReady = rule.questId is Kill or Floors or "daily_chest" or "daily_satiety" or "daily_karma";
        return content;
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("calm")]
    [InlineData("slow")]
    [InlineData("twice")]
    [InlineData("lost")]
    [InlineData("cut")]
    public void All_rewards_and_the_chest_are_the_players_at_one_tap(string line)
    {
        DailyQuestUIController popup = Open();
        Assert.Equal(
            (5, "0/5", false),
            (popup.Slots.Count, popup.progressCountText.Value, popup.claimAllButton.isPressable)
        );
        DoAll();
        _driver.Server.Behave(line, lostAnswers: 2);
        _driver.Run(0.2f);
        _driver.Click(popup.claimAllButton);
        _driver.Run(1);
        Assert.Equal(
            ("5/5", true, false, 300 + 25 + 130),
            (
                popup.progressCountText.Value,
                _quests.MilestoneClaimed,
                popup.claimAllButton.isPressable,
                RewardSettlement.GetDisplayStarGem()
            )
        );
        // Whoever asks meanwhile is offered nothing again.
        _quests.SyncAsync();
        _driver.Run(3);
        Assert.Equal((0, false), (_quests.GetClaimableQuests().Count, _quests.CanClaimMilestone()));
        _driver.Server.IsCut = false;
        Settle();
        Assert.Equal(
            (455, 455, 5),
            (_driver.Find<UserCurrencyManager>().StarGem, RewardSettlement.GetDisplayStarGem(), Claimed())
        );
    }

    /// <summary>The key of a claim is the same there, and its answer tells what was given the first time.</summary>
    [Fact]
    public void What_was_taken_on_another_device_is_not_shown_as_a_reward()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        _driver.Run(0.2f);
        string quest = popup.Slots[0].questId;
        _driver.Ask(ct =>
            BackendClients.Quest.ClaimRewardAsync(
                new()
                {
                    questId = quest,
                    idempotencyKey = $"claim:questSingle:{_quests.CurrentDailyId}:{quest}",
                    progressEntries = _quests.BuildClaimProgressSyncSnapshot(quest),
                },
                ct
            )
        );
        _driver.Click(_driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).claimButton);
        _driver.Run(2);
        Assert.Equal((false, true), (Popups.Get<RewardPopup>().IsOpen, _quests.ClaimedQuests.Contains(quest)));
        _driver.Click(_driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).claimButton);
        _driver.Run(2);
        Assert.True(Popups.Get<RewardPopup>().IsOpen);
    }

    [Fact]
    public void What_a_full_disk_does_not_keep_can_be_taken_again()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        _driver.Run(0.5f);
        _driver.FinishSaving();
        _disk.CallsLeft = 0;
        _driver.Click(popup.claimAllButton);
        _driver.Run(5);
        Assert.Equal(
            (0, true, 300),
            (
                _quests.ClaimedSelectedQuestCount,
                popup.claimAllButton.isPressable,
                _driver.Find<UserCurrencyManager>().StarGem
            )
        );
        _disk.CallsLeft = int.MaxValue;
        CloseGifts();
        _driver.Click(popup.claimAllButton);
        Settle();
        Assert.Equal((5, 455), (_quests.ClaimedSelectedQuestCount, _driver.Find<UserCurrencyManager>().StarGem));
        Assert.All(_driver.Log.Errors, static error =>
            Assert.StartsWith("[save] Save failed", error, StringComparison.Ordinal)
        );
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void What_was_taken_before_lies_lit_on_the_way()
    {
        Read();
        _quests.MarkAsClaimed(Kill);
        DailyQuestUIController popup = Open();
        // A newcomer has an achievement to take.
        popup.Object.Get<AchievementTab>().tabs.Choose(0);
        List<Image> stones = [];
        popup.stones.Object.GetAllInChildren(stones);
        Assert.Equal([true, false, false, false, false], stones.Select(stone => stone.picture == popup.litStone));
    }

    [Theory]
    [InlineData("daily_equipment", typeof(ShopUI), "")]
    [InlineData("daily_hero", typeof(CharacterSelectPopupUI), "")]
    [InlineData("daily_ghoul", typeof(EventModePopupUI), "")]
    [InlineData("daily_summon", null, "There's no prize board right now.")]
    [InlineData("daily_karma", null, "Hazel waits for you after a run.")]
    [InlineData("daily_zeriz", null, "On a run, Zeriz often sells behind golden elevators.", true)]
    [InlineData(Kill, null, "Leave through the gate", true)]
    public void A_press_on_a_quest_leads_to_where_it_is_done_or_says_it(
        string quest,
        Type? door,
        string said,
        bool pointsToGate = false
    )
    {
        using GameDriver driver = GameDriver.Start("1.Game", language: "en");
        driver.WaitForCamp();
        DailyQuestManager quests = driver.Find<DailyQuestManager>();
        quests.InitializeWithServerState(
            new() { currentDate = DailyQuestClientTime.GetAuthoritativeLocalDateString(), selectedQuests = [quest] }
        );
        DailyQuestPopupUI page = Popups.Get<DailyQuestPopupUI>();
        page.Open();
        page.Object.Get<AchievementTab>().tabs.Choose(0);
        driver.Run(0.5f);
        driver.Click(driver.RowOf<DailyQuestSlot>(page.Object.Get<DailyQuestUIController>().slotContainer, 0).words);
        driver.Run(0.5f);
        SystemMessageUI told = driver.Find<PopupCanvasManager>().messages.systemMessageUIType2;
        Assert.Equal(
            (door ?? typeof(DailyQuestPopupUI), said),
            (UIManager.Instance.CurrentOpenPopup?.GetType(), told.IsShowing ? told.messageText?.Value : "")
        );
        SceneObject? pointedAt = GameManager.Instance.ActivePlayer.exitDirectionGuide.elevatorPointer.Target;
        Assert.Equal(pointsToGate, pointedAt?.Get<Portal>() is not null);
    }

    [Fact]
    public void Touched_a_reward_says_what_it_is()
    {
        DailyQuestUIController popup = Open();
        List<ItemTap> rewards = [];
        _driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).Object.GetAllInChildren(rewards);
        popup.balloon.Object.GetAllInChildren(rewards);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        foreach (ItemTap reward in rewards)
        {
            _driver.Click(reward);
            _driver.Run(0.5f);
            Assert.Equal(
                (true, Game.Of<Texts>().Get(reward.item.localizedName.Name), reward.item.use?.Written),
                (about.IsOpen, about.itemNameText.Value, about.useText.Object.IsOn ? about.useText.Value : null)
            );
            about.Close();
            _driver.Run(0.5f);
        }
        Assert.Equal(3, rewards.Count);
    }

    [Fact]
    public void One_by_one_the_fifth_opens_the_chest()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        _driver.Run(0.2f);
        for (int taken = 0; taken < 5; taken++)
        {
            Assert.False(popup.milestoneRewardButton.isPressable);
            _driver.Click(_driver.RowOf<DailyQuestSlot>(popup.slotContainer, 0).claimButton);
            _driver.Run(1);
            CloseGifts();
        }
        _driver.Server.IsCut = true;
        _driver.Click(popup.milestoneRewardButton);
        _driver.Run(1);
        // It waits for the line, and is taken all the same.
        Assert.Equal((false, 0), (_quests.CanClaimMilestone(), _quests.GetClaimAllRewardPreviewEntries().Count));
        _driver.Server.IsCut = false;
        Settle();
        Assert.Equal(
            (455, true),
            (
                _driver.Find<UserCurrencyManager>().StarGem,
                _driver.Ask(static _ => DailyQuestService.GetDailyQuestStatusAsync(forceRefresh: true)).milestoneClaimed
            )
        );
    }

    [Fact]
    public void Progress_is_capped_and_never_falls()
    {
        Read();
        List<string> told = [];
        _quests.OnQuestProgressChanged += (quest, progress, target) => told.Add($"{quest} {progress}/{target}");
        _quests.ReportProgress(DailyQuestType.KillMonster, 30);
        _quests.ReportProgress(DailyQuestType.KillMonster, 15);
        _quests.ReportProgress(DailyQuestType.HeroChange, 1);
        Assert.Equal(["daily_kill 30/40", "daily_kill 40/40"], told);
        // An older word changes nothing, nor does one without quests.
        _quests.InitializeWithServerState(
            new()
            {
                currentDate = _quests.CurrentDailyId,
                selectedQuests = [Kill],
                questProgress = { [Kill] = 3 },
            }
        );
        _quests.InitializeWithServerState(new() { currentDate = "2000-01-01" });
        Assert.Equal(40, _quests.GetQuestProgress(Kill));
    }

    /// <summary>
    /// The report of a run takes along what was done in it. Of all else the server hears when a reward is taken.
    /// </summary>
    [Fact]
    public void What_was_done_in_a_run_counts_once()
    {
        Read();
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        save.ActiveRun.runInProgress = true;
        RunSessionReportBuffer.BeginRun(AuthRuntimeContext.Uid, "run");
        _quests.ReportProgress(DailyQuestType.KillMonster, 7);
        _driver.Run(1);
        RunSessionReportDispatcher.FinalizeAndDispatch(AuthRuntimeContext.Uid, "clear");
        save.ActiveRun.runInProgress = false;
        _quests.ReportProgress(DailyQuestType.KillMonster, 3);
        _quests.ReportProgress(DailyQuestType.UseElevator, 100);
        Settle();
        Open().OnQuestClaimRequested(Floors);
        Settle();
        Assert.Equal(
            (7, 10),
            (
                _driver.Ask(static _ => DailyQuestService.GetDailyQuestStatusAsync(forceRefresh: true)).questProgress[
                    Kill
                ],
                _quests.GetQuestProgress(Kill)
            )
        );
    }

    [Fact]
    public void Forty_foes_in_one_step_are_one_write()
    {
        Read();
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        _driver.FinishSaving();
        int writes = 0;
        save.OnLocalSaved += _ => writes++;
        for (int foe = 0; foe < 40; foe++)
            _quests.ReportProgress(DailyQuestType.KillMonster, 1);
        _driver.Run(1);
        // Further ones change nothing that is kept.
        for (int foe = 0; foe < 40; foe++)
        {
            _quests.ReportProgress(DailyQuestType.KillMonster, 1);
            _driver.Step();
        }
        _driver.FinishSaving();
        Assert.Equal(40, Kept(Kill));
        // Others may save something meanwhile, but none of the eighty does so by himself.
        Assert.InRange(writes, 1, 3);
        // Who leaves the game in the same step loses nothing.
        _quests.ReportProgress(DailyQuestType.UseElevator, 3);
        _driver.Game.Application.SetPaused(true);
        Assert.Equal(3, Kept(Floors));

        int Kept(string quest) => save.Server.dailyQuestProgressList.Single(entry => entry.questId == quest).progress;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_begins_without_a_line_gets_his_quests_within_a_minute_or_in_the_camp(bool comesHome)
    {
        _driver.Server.IsCut = true;
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        _driver.Run(3);
        Assert.False(_quests.IsInitialized);
        _driver.Server.IsCut = false;
        _driver.Run(3);
        Assert.False(_quests.IsInitialized);
        if (comesHome)
            _quests.ReachCamp();
        _driver.Run(comesHome ? 0.5f : 60);
        Assert.True(_quests.IsInitialized);
    }

    /// <summary>Play stands still meanwhile, and a claim waits for its line.</summary>
    [Fact]
    public void At_midnight_of_the_server_the_next_day_begins()
    {
        DailyQuestUIController popup = Open();
        string day = _quests.CurrentDailyId;
        _driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        Game.Current.Clock.Pause(this);
        DoAll();
        (_driver.Server.Troubled, _driver.Server.LostRequests) = (["questClaimReward"], 1);
        popup.OnQuestClaimRequested(Kill);
        _driver.Run(1);
        CloseGifts();
        _wall.Now += TimeSpan.FromSeconds(DailyQuestClientTime.GetSecondsUntilNextAuthoritativeMidnight() - 10);
        _driver.Run(1);
        Assert.Equal(
            (day, 5),
            (_quests.CurrentDailyId, popup.Slots.Count(quest => _quests.IsQuestCompleted(quest.questId)))
        );
        _wall.Now += TimeSpan.FromSeconds(10);
        _driver.Run(62);
        Assert.Equal(
            (DailyQuestClientTime.GetAuthoritativeLocalDateString(), 0, 0),
            (
                _quests.CurrentDailyId,
                _quests.ClaimedQuests.Count,
                popup.Slots.Count(quest => _quests.IsQuestCompleted(quest.questId))
            )
        );
        Assert.NotEqual(day, _quests.CurrentDailyId);
        // Paid for the day on which it was taken.
        Settle();
        Assert.Equal((305, 0), (_driver.Find<UserCurrencyManager>().StarGem, _quests.ClaimedQuests.Count));
    }

    [Fact]
    public void At_midnight_nothing_of_yesterday_can_be_claimed_on_the_open_page()
    {
        DailyQuestUIController popup = Open();
        _driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        DoAll();
        _driver.Run(0.2f);
        Assert.True(popup.claimAllButton.isPressable);
        _driver.Server.IsCut = true;
        _wall.Now += TimeSpan.FromDays(1);
        _driver.StepUntil(() => popup.Slots.Count == 0, maxSeconds: 90);
        Assert.False(popup.claimAllButton.isPressable);
    }

    [Fact]
    public void A_claim_is_seen_before_its_rewards_open()
    {
        DailyQuestUIController popup = Open();
        DoAll();
        popup.OnQuestClaimRequested(Kill);
        _driver.Run(0.5f);
        Assert.Equal((false, "1/5"), (Popups.Get<RewardPopup>().IsOpen, popup.progressCountText.Value));
        _driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, maxSeconds: 1);
    }

    [Fact]
    public void A_page_wears_its_dot_until_it_is_open_and_is_found_again()
    {
        DailyQuestUIController popup = Open();
        AchievementTab other = popup.Object.Get<AchievementTab>();
        other.tabs.Choose(1);
        DoAll();
        _driver.Run(0.1f);
        Assert.True(popup.pin.Object.IsOn);
        other.tabs.Choose(0);
        _driver.Run(0.1f);
        Assert.False(popup.pin.Object.IsOn);
        other.tabs.Choose(1);
        _driver.Run(0.1f);
        Assert.False(popup.pin.Object.IsOn);
        // Something waits on both.
        Reopen();
        Assert.True(other.achievementPage.Object.IsOn);
        _driver.Click(other.claimAllAchievementsButton);
        _driver.Run(2);
        CloseGifts();
        // Whatever he has left, the page opens on which alone something waits.
        Reopen();
        Assert.True(popup.page.Object.IsOn && !other.achievementPage.Object.IsOn);
    }

    [Fact]
    public void A_quest_that_was_done_meanwhile_is_the_first_thing_to_see()
    {
        DailyQuestUIController popup = Open();
        AchievementTab other = popup.Object.Get<AchievementTab>();
        other.tabs.Choose(1);
        Reopen();
        // One was there from the beginning.
        Assert.True(other.achievementPage.Object.IsOn && AchievementManager.Instance.HasClaimableAchievementRewards());
        Popups.Get<DailyQuestPopupUI>().Close();
        _driver.Run(1);
        _quests.ReportProgress(DailyQuestType.KillMonster, 40);
        Open();
        Assert.True(popup.page.Object.IsOn);
    }

    [Fact]
    public void As_much_as_before_of_something_else_brings_the_dot_back()
    {
        DailyQuestUIController popup = Open();
        _quests.ReportProgress(DailyQuestType.KillMonster, 40);
        _driver.Run(0.1f);
        popup.Object.Get<AchievementTab>().tabs.Choose(1);
        popup.OnQuestClaimRequested(Kill);
        _driver.Run(0.5f);
        Assert.False(popup.pin.Object.IsOn);
        _quests.ReportProgress(DailyQuestType.UseElevator, 100);
        _driver.Run(0.1f);
        Assert.True(popup.pin.Object.IsOn);
    }

    [Fact]
    public void What_the_server_has_granted_waits_for_the_first_word_of_the_day()
    {
        _quests.ReportProgress(DailyQuestType.KillMonster, 5);
        _quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 2, AuthRuntimeContext.Uid);
        _quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 3, "somebody");
        _quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 0, AuthRuntimeContext.Uid);
        _driver.Run(1);
        Assert.Equal((0, 2), (_quests.GetQuestProgress(Kill), _quests.GetQuestProgress(Floors)));
    }

    /// <summary>There was no line before midnight.</summary>
    [Fact]
    public void What_the_server_has_granted_yesterday_doesnt_count_today()
    {
        _driver.Server.IsCut = true;
        _quests.ReportConfirmedProgress(DailyQuestType.UseElevator, 2, AuthRuntimeContext.Uid);
        _driver.Run(1);
        _wall.Now += TimeSpan.FromDays(1);
        _driver.Server.IsCut = false;
        Open();
        Assert.Equal((true, 0), (_quests.IsInitialized, _quests.GetQuestProgress(Floors)));
    }

    [Fact]
    public void Without_a_line_the_popup_stays_and_asks_again()
    {
        _driver.Server.IsCut = true;
        DailyQuestUIController popup = Open();
        Assert.Equal(
            (true, ListFace.Offline, 0),
            (Popups.Get<DailyQuestPopupUI>().IsOpen, popup.faces.Shown, popup.Slots.Count)
        );
        _driver.Server.IsCut = false;
        _driver.Click(popup.faces.retry);
        _driver.Run(1.5f);
        Assert.Equal((ListFace.None, 5), (popup.faces.Shown, popup.Slots.Count));
    }

    [Fact]
    public void A_refused_reward_can_be_taken_again()
    {
        DailyQuestUIController popup = Open();
        _quests.ReportProgress(DailyQuestType.KillMonster, 40);
        _driver.Run(0.5f);
        (_driver.Server.Troubled, _driver.Server.IsRefusing) = (["questClaimReward"], true);
        popup.OnQuestClaimRequested(Kill);
        Assert.False(_quests.CanClaimQuest(Kill));
        Settle();
        Assert.Equal((true, 300), (_quests.CanClaimQuest(Kill), RewardSettlement.GetDisplayStarGem()));
        _driver.Server.IsRefusing = false;
        CloseGifts();
        popup.OnQuestClaimRequested(Kill);
        Settle();
        Assert.Equal((false, 305), (_quests.CanClaimQuest(Kill), _driver.Find<UserCurrencyManager>().StarGem));
    }

    [Fact]
    public void Another_player_finds_his_own_quests()
    {
        Read();
        DoAll();
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal((false, ""), (_quests.IsInitialized, _quests.CurrentDailyId));
    }

    [Fact]
    public void The_signature_is_the_same_in_any_order_and_at_any_time()
    {
        Assert.Equal(17, DailyQuestUIController.BuildQuestClaimAllSignature(null, []));
        foreach (
            List<string> quests in (List<string>[])
                [
                    [Kill, Floors],
                    [Floors, "", Kill],
                ]
        )
            Assert.Equal(
                1483685525,
                DailyQuestUIController.BuildQuestClaimAllSignature(
                    quests,
                    [new() { itemId = "StarGem", count = 10 }, new() { itemId = "x" }]
                )
            );
    }

    static int Claimed() =>
        DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0
            ? DailyQuestManager.Instance.ClaimedSelectedQuestCount
            : -1;

    void Read() => _driver.Ask(_ => _quests.SyncAsync());

    void DoAll()
    {
        foreach (string quest in _quests.SelectedQuests.ToList())
            _quests.ReportProgress(_quests.Config.GetQuestById(quest).questType, 100);
    }

    void Settle()
    {
        _driver.StepUntil(
            static () => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0,
            maxSeconds: 200
        );
        _driver.Run(5);
    }

    void Reopen()
    {
        Popups.Get<DailyQuestPopupUI>().Close();
        _driver.Run(1);
        Open();
    }

    void CloseGifts()
    {
        if (Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
            gifts.Close();
        _driver.Run(0.6f);
    }

    DailyQuestUIController Open()
    {
        PopupCanvasManager.Instance.OpenQuestPopup();
        _driver.Run(1);
        return Popups.Get<DailyQuestPopupUI>().Object.Get<DailyQuestUIController>();
    }
}
