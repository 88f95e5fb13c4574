/*
 * Drives the list of modes, its popups and ModeEntryFlow against a server whose answers can be
 * delayed, lost or replaced, and checks what an entry costs and what comes back when it fails. The
 * constructor hands out keys and lifts the locks. Tap opens the list if need be, presses the
 * window of a mode and returns its popup, where the test goes on. Some tests write to Server, the
 * game's own copy of the account, while calls through BackendClients spend behind the game's back.
 * The driver has to run between a click and its check, so that popups, requests and saves can
 * finish.
 */
using System.Numerics;
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>From the list of modes into each of them. Who doesn't get in has paid nothing.</summary>
public sealed class ModeEntryTests : IDisposable
{
    readonly ModeGame _game = new();

    public ModeEntryTests()
    {
        _game.BeDeveloper();
        _game.Driver.Ask(static _ =>
            UserCurrencyManager.Instance.AddKeyWithServerAsync("root_key", 3, "cheat", showLoading: false)
        );
        Open();
    }

    /// <summary>
    /// These properties look up their object at each use, so they stay right after a restart has
    /// replaced it.
    /// </summary>
    static ServerAuthorityData Server => ModeGame.Save.Server;
    static EventModePopupUI List => Popups.Get<EventModePopupUI>();
    static DoubleEntryConfirmPopupUI Way => Popups.Get<DoubleEntryConfirmPopupUI>();
    static ChallengeConfirmPopupUI Challenge => Popups.Get<ChallengeConfirmPopupUI>();

    static List<EventModeBannerUI> Windows
    {
        get
        {
            List<EventModeBannerUI> windows = [];
            // Hidden windows count as well, so a mode is found even while its window isn't shown.
            List.Object.GetAllInChildren(windows, alsoInactive: true);
            return windows;
        }
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Two_taps_lead_into_each_mode_and_back_to_the_list()
    {
        // The modes come from the windows themselves, so a new window is tested without a change
        // here.
        GameModeType[] modes =
        [
            .. Windows
                .Select(static window => window.Mode)
                .Where(static mode => SpecialMode.Of(mode)?.EntryPopup is EventModeConfirmPopupUI),
        ];
        // Assert.All passes on an empty list, so this keeps the test from succeeding without a
        // single mode.
        Assert.NotEmpty(modes);
        Assert.All(modes, mode =>
        {
            EventModeConfirmPopupUI way = Tap(mode);
            Assert.Equal((true, false), (way.confirmButton.isPressable, way.blockedText.IsActive));
            // The popup says what to do in this mode.
            Assert.True(
                way.descriptionText is { IsActive: true, Value.Length: > 10 } about
                    && !about.Value.Contains('{', StringComparison.Ordinal)
            );
            EventModeData.ModeCost cost = EventModeData.GetCostForMode(mode);
            // The balance is read before the click, for the key of this mode's own cost. Where
            // keyCost is 0, it has to stay the same.
            int keys = EventModeData.GetKeyBalanceForCostType(cost.costType);
            _game.Driver.Click(way.confirmButton);
            _game.WaitForRun();
            Assert.Equal(mode, ModeGame.Save.CurrentGameMode);
            // Max lets 0 pass as level 1, so the check fails only from level 2 on.
            Assert.Equal(1, Math.Max(1, ModeGame.Save.Progress.selectedEventModeLevel));
            Assert.Equal(keys - cost.keyCost, EventModeData.GetKeyBalanceForCostType(cost.costType));
            Assert.Equal((false, false), (List.IsOpen, way.IsOpen));
            ModeGame.Run.RequestExitSpecialModeToCampImmediate();
            // The list must be open again before the next mode, as each round begins with a tap on
            // it.
            _game.Driver.StepUntil(() => Whereabouts.IsHome && List.IsOpen, 30);
        });
    }

    [Fact]
    public void Touched_a_reward_says_what_it_is()
    {
        EntryRewardSlot reward = Tap(GameModeType.GoldenGhoul).Object.GetInChildren<EntryRewardSlot>();
        _game.Driver.Click(reward);
        _game.Driver.Run(0.5f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Assert.Equal((true, reward.icon.picture), (about.IsOpen, about.itemIconImage.picture));
    }

    /// <summary>The list of modes has promised the higher reward, so the popup behind it has to show it too.</summary>
    [Fact]
    public void What_pays_more_today_is_named_beside_the_reward_that_holds_it()
    {
        EventModeConfirmPopupUI way = Tap(GameModeType.GoldenGhoul);
        // The usual amount is read before the boost is known. The answer below names a multiplier
        // of 3, so the slot must then show three times as much.
        int usual = RewardOf(way);
        _game.Driver.Server.Instead = new Dictionary<string, string>
        {
            ["specialDungeonGetRewardBoostStatus"] =
                """{"ok":true,"data":{"Boosts":[{"EventId":"a","Mode":"GoldenGhoul","RewardMultiplier":3}]}}""",
        };
        // Nobody awaits this task. The half second after it lets the answer arrive and the open
        // popup draw itself anew.
        SpecialDungeonRewardBoostService.RefreshAsync(forceRefresh: true);
        _game.Driver.Run(0.5f);
        Assert.Equal(usual * 3, RewardOf(way));
        Assert.Equal(Game.Of<Texts>().Format("modes.boosted", 3), way.boostText.Value);
        Assert.True(way.boostText.IsActive);
        // The same popup then shows a mode that pays no more than ever.
        way.Close();
        _game.Driver.Run(0.5f);
        way.Open(GameModeType.Stardust);
        Assert.Equal((true, false), (way.IsOpen, way.boostText.IsActive));
    }

    [Fact]
    public void Closed_and_opened_again_while_the_server_thinks_it_is_paid_once()
    {
        EventModeConfirmPopupUI way = Tap(GameModeType.GoldenGhoul);
        // Five seconds outlast the closing, the reopening and the pauses between them, one and a
        // half seconds in all, so the first entry is still unanswered when the button is checked.
        _game.Driver.Server.DelaySeconds = 5;
        _game.Driver.Click(way.confirmButton);
        _game.Driver.Run(0.5f);
        way.Close();
        _game.Driver.Run(0.5f);
        way.Open(GameModeType.GoldenGhoul);
        _game.Driver.Run(0.5f);
        Assert.Equal((true, false), (way.IsOpen, way.confirmButton.isPressable));
        // This goes past the button, so the flow itself has to refuse a second entry while the
        // first is under way.
        Assert.False(
            _game.Driver.Ask(_ =>
                Game.Own<ModeEntryFlow>().Enter(new(new() { mode = GameModeType.GoldenGhoul }, Level: 1))
            )
        );
        _game.Driver.Run(1);
        _game.Driver.StepUntil(() => ModeGame.Run.CurrentState == GameManager.GameState.InRun, 30);
        _game.Driver.Server.DelaySeconds = 0;
        _game.WaitForRun();
        // The account starts with three golden keys, so two left mean that a single entry was
        // paid.
        Assert.Equal(2, _game.GoldenKeys());
    }

    /// <summary>In vain he taps twice. The third time leads in, for one key.</summary>
    [Fact]
    public void Whoever_does_not_get_in_reads_why_and_pays_once()
    {
        EventModeConfirmPopupUI way = Tap(GameModeType.GoldenGhoul);
        // Earlier saves must be written first, or the disk that refuses from the next line on
        // would fail them instead of the entry.
        _game.Driver.FinishSaving();
        _game.Files.CallsLeft = 0;
        Assert.Equal(Read("refused.ERR_DISK_REFUSES"), Refusal());
        _game.Files.CallsLeft = int.MaxValue;
        // The failed write was wanted, so its error is taken out of the log before the next
        // attempt.
        _game.Driver.Log.Errors.Clear();
        // The second attempt fails in another way: the request is sent, but its answer gets lost.
        _game.Driver.Server.Troubled = ["gameRunBeginPaidEventEntry"];
        _game.Driver.Server.LostAnswers = 1;
        Assert.Equal(Read(Refusals.Unanswered), Refusal());
        _game.Driver.Click(way.confirmButton);
        _game.WaitForRun();
        // The unanswered attempt and the one that led in cost one key together, leaving two of
        // three.
        Assert.Equal(2, _game.GoldenKeys());

        string Refusal()
        {
            // The old message has to go first, or it could be read as the answer to this click.
            PopupCanvasManager.Instance.messages.ForgetRefusal();
            _game.Driver.Click(way.confirmButton);
            // A lost answer ends the attempt only after a long wait, hence up to sixty seconds.
            // Only then is the message final.
            _game.Driver.StepUntil(static () => !Game.Own<ModeEntryFlow>().IsUnderWay, 60);
            _game.Driver.Run(0.3f);
            return _game.Driver.Message;
        }
    }

    /// <summary>The window was open before, and has offered it here, too.</summary>
    [Fact]
    public void Whoever_has_used_todays_free_entry_on_another_device_is_refused_only_once()
    {
        // All three golden keys are spent, so that the free entry is the only way in.
        _game.Driver.Ask(static ct =>
            BackendClients.Wallet.SpendKeyAsync(
                new()
                {
                    keyType = "goldenKey",
                    amount = 3,
                    idempotencyKey = "all",
                },
                ct
            )
        );
        // The keys were spent past the game, which has to fetch the new balance before the popup
        // can offer the free entry.
        _game.Driver.Ask(static _ => ModeGame.Purse.RefreshKeysFromCloudAsync(showLoading: false));
        EventModeConfirmPopupUI way = Tap(GameModeType.GoldenGhoul);
        Assert.True(way.confirmButton.isPressable);
        // This entry has an attempt id of its own and also goes past the game, so the popup still
        // offers what the server has already given away.
        _game.Driver.Ask(static ct =>
            BackendClients.Save.BeginPaidEventEntryAsync(
                new()
                {
                    attemptId = "elsewhere",
                    mode = nameof(GameModeType.GoldenGhoul),
                    level = 1,
                    rewardMultiplier = 1,
                    expectedEntryCostType = "goldenKey",
                    entryViaDailyAdSlot = true,
                },
                ct
            )
        );
        _game.Driver.Click(way.confirmButton);
        _game.Driver.Run(2);
        // The refusal teaches the popup that the free entry is gone. With no key either, it now
        // blocks the button instead of letting him try again.
        Assert.Equal((false, Read("UI_No_Key")), (way.confirmButton.isPressable, way.blockedText.Value));
    }

    /// <summary>The server takes a golden key, and the game itself spends dimension keys and satiety.</summary>
    [Theory]
    [InlineData(GameModeType.GoldenGhoul, EventModeData.ResourceCostType.GoldenKeyOnly)]
    [InlineData(GameModeType.Classic, EventModeData.ResourceCostType.DimensionKeyOnly)]
    [InlineData(GameModeType.IcePuzzle, EventModeData.ResourceCostType.SatietyOnly)]
    public void What_was_paid_for_a_run_that_cannot_begin_comes_back(
        GameModeType mode,
        EventModeData.ResourceCostType cost
    )
    {
        string before = Purse();
        // A run can fail to begin in two ways: its layout returns false, or it throws. Both must
        // give back the same.
        foreach (bool breaks in new[] { false, true })
        {
            // The purse seen during the layout differs from the one before, which proves that the
            // price was really taken and not just never asked for.
            Assert.NotEqual(before, EnterInVain(mode, cost, isFree: false, breaks));
            // The refund arrives later than the refusal, so it is awaited. The second round then
            // starts from the same purse as the first.
            _game.Driver.StepUntil(() => Purse() == before, 10);
        }
        AssertNothingHasBegun();
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_used_up_todays_free_entry_for_nothing_gets_a_key(bool breaks)
    {
        string before = Purse();
        EnterInVain(GameModeType.GoldenGhoul, EventModeData.ResourceCostType.GoldenKeyOnly, isFree: true, breaks);
        // A free entry takes nothing from the purse, so the difference can only be the key given
        // in its place.
        Assert.NotEqual(before, Purse());
        AssertNothingHasBegun();
    }

    [Fact]
    public void Stakes_cost_keys_and_memberships_and_say_which_is_missing()
    {
        EventModeConfirmPopupUI way = Tap(GameModeType.GoldenGhoul);
        ShopManager shop = ShopManager.Instance;
        shop.ApplyMembershipCache(long.MaxValue, null, 0, null);
        Server.goldenKey = 2;
        Server.highestGoldenGhoulCleared = 3;
        // Four presses go round the stakes: x2 lacks a membership, the next costs more than the
        // two keys, the third lacks the other membership, and the fourth is back at x1.
        _game.Driver.Click(Way.stake.more);
        Assert.False(way.confirmButton.isPressable);
        Assert.Equal(Read("UI_ReqMembership_Info"), way.blockedText.Value);
        Assert.Equal("x2", Way.stake.value.Value);
        shop.ApplyMembershipCache(0, null, long.MaxValue, null);
        _game.Driver.Click(Way.stake.more);
        Assert.Equal((false, Read("UI_No_Key")), (way.confirmButton.isPressable, way.blockedText.Value));
        _game.Driver.Click(Way.stake.more);
        Assert.Equal((false, Read("UI_AdRemovalRequired")), (way.confirmButton.isPressable, way.blockedText.Value));
        _game.Driver.Click(Way.stake.more);
        Assert.True(way.confirmButton.isPressable);
        Assert.False(way.blockedText.IsActive);
        Assert.Equal("x1", Way.stake.value.Value);
        // Without a key today's free entry is left, for the plain reward.
        Server.goldenKey = 0;
        // The key was taken by writing to the data, which no popup notices, so the refresh has to
        // tell it.
        ModeGame.Purse.RefreshCurrencyUI();
        Assert.Equal(("x1", Read("modes.enter_watch")), (Way.stake.value.Value, way.confirmText.Value));
        // With this membership the same free entry needs no advertisement, and the button changes
        // its words at once.
        shop.ApplyMembershipCache(long.MaxValue, null, null, null);
        Assert.Equal(Read("modes.enter_free"), way.confirmText.Value);
    }

    [Fact]
    public void An_advertisement_opens_the_mode_for_which_it_was_begun()
    {
        SlowAds ads = SlowAds.For(_game.Driver);
        Tap(GameModeType.GoldenGhoul);
        // Without golden keys the entry has to go by the advertisement.
        _game.Driver.Ask(_ => ModeGame.Purse.TrySpendKeyWithServerAsync("golden_key", 3, showLoading: false));
        ShopManager.Instance.ApplyMembershipCache(0, null, 0, null);
        ModeGame.Purse.RefreshCurrencyUI();
        // The click only begins the advertisement. Its reward and its end come when the test calls
        // them below, which leaves time to open another mode.
        _game.Driver.Click(Way.confirmButton);
        // In this mode the player has come further than in the one that he pays for.
        Server.stardustLevel = 4;
        Way.Open(GameModeType.Stardust);
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        _game.WaitForRun();
        Assert.Equal(GameModeType.GoldenGhoul, ModeGame.Save.CurrentGameMode);
        Assert.Equal(1, ModeGame.Save.Progress.selectedEventModeLevel);
        Assert.Equal(1, ModeGame.Purse.GetEventModeAdEntryCountForKeyType("goldenKey"));
        // Who loses a free entry gets a key for it.
        ModeGame.Run.ActivePlayer?.ForceKill();
        Assert.Equal("x1", _game.Confirm(isVictory: false));
        // All keys were spent above, so the one key here is the consolation for the lost free
        // entry.
        Assert.Equal(1, _game.GoldenKeys());
    }

    /// <summary>The server has counted today's free entry by then.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_gets_no_answer_to_his_last_entry_comes_in_without_another_advertisement(bool returnsLater)
    {
        SlowAds ads = SlowAds.For(_game.Driver);
        _game.Driver.Ask(_ => ModeGame.Purse.TrySpendKeyWithServerAsync("golden_key", 3, showLoading: false));
        Tap(GameModeType.GoldenGhoul);
        // The server handles the entry, but the game never hears of it, so the second click has to
        // ask for the same entry and not for a new one.
        _game.Driver.Server.LostAnswers = 1;
        _game.Driver.Click(Way.confirmButton);
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        // A second advertisement would set this callback again, so null at the end proves that
        // none was shown.
        ads.Reward = null;
        _game.Driver.StepUntil(() => _game.Driver.Message == Read(Refusals.Unanswered), maxSeconds: 60);
        // The advertisement he has watched must be remembered outside the popup, since here it is
        // closed and opened again before the second try.
        if (returnsLater)
        {
            Way.Close();
            _game.Driver.Run(1);
            Way.Open(GameModeType.GoldenGhoul);
            _game.Driver.Run(1);
        }
        _game.Driver.Click(Way.confirmButton);
        _game.WaitForRun();
        Assert.Null(ads.Reward);
    }

    /// <summary>
    /// The answer to his last key and his last ticket is lost, and he still learns what they brought.
    /// </summary>
    [Fact]
    public void A_level_that_was_won_is_taken_without_a_run_and_paid_once()
    {
        // The run is won first, because only a level that was cleared can be taken without a run.
        _game.Enter(GameModeType.GoldenGhoul);
        _game.LetTimePass(300);
        ModeGame.Run.GameClear();
        _game.Confirm(isVictory: true);
        FindTickets(1);
        // Of three keys the run took one and this takes another, so exactly one is left for the
        // sweep. A second payment could not succeed unnoticed.
        _game.Driver.Ask(static ct =>
            BackendClients.Wallet.SpendKeyAsync(
                new()
                {
                    keyType = "goldenKey",
                    amount = 1,
                    idempotencyKey = "one",
                },
                ct
            )
        );
        Assert.Equal(1, _game.GoldenKeys());
        int seeds = Server.starSeed;
        Tap(GameModeType.GoldenGhoul);
        // The place is kept to show below that the choice of a sweep doesn't move the button under
        // the player's finger.
        Vector2 button = _game.Driver.PlaceOf(Way.confirmButton);
        // After level 1 the popup opens at the next one, which isn't won yet, so the sweep is
        // blocked. One step down it is free.
        Assert.Equal((Read("modes.sweep_later"), false), (Way.sweepText.Value, Way.sweep.isPressable));
        _game.Driver.Click(Way.level.less);
        _game.Driver.Run(0.5f);
        Assert.Equal(Read("modes.sweep_choice"), Way.sweepText.Value);
        Assert.True(Way.sweep.isPressable);
        Assert.Equal(button, _game.Driver.PlaceOf(Way.confirmButton));
        // The reward is read after the step down, as it has to be that of the level which is
        // swept.
        int reward = RewardOf(Way);
        _game.Driver.Click(Way.sweep);
        Assert.StartsWith(Read("modes.sweep"), Way.confirmText.Value, StringComparison.Ordinal);
        const string Quest = "daily_ghoul";
        DailyQuestManager quests = DailyQuestManager.Instance;
        // The quest is set by hand so that the sweep has something to count towards, and a
        // repeated answer would show as 2.
        quests.InitializeWithServerState(
            new() { currentDate = DailyQuestClientTime.GetAuthoritativeLocalDateString(), selectedQuests = [Quest] }
        );
        _game.Driver.Server.Troubled = ["gameEventSweep"];
        // The first request is lost on its way back, after which the popup reports that no answer
        // came.
        _game.Driver.Server.LostAnswers = 1;
        _game.Driver.Click(Way.confirmButton);
        _game.Driver.Run(0.5f);
        _game.Driver.Click(Popups.Get<SweepPopup>().confirmButton);
        _game.Driver.StepUntil(() => _game.Driver.Message == Read(Refusals.Unanswered), 60);
        _game.Driver.Run(1);
        // The same button asks again, this time without the ticket popup, and the reward that
        // follows must be the one already paid for.
        _game.Driver.Click(Way.confirmButton);
        _game.Driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, 5);
        // The seeds have grown by one reward, and the last key and the last ticket are gone. This
        // holds although the request was made twice.
        Assert.Equal((0, seeds + reward), (_game.GoldenKeys(), Server.starSeed));
        Assert.Equal(0, ItemManager.Instance.GetItemCount(ItemIDType.AccelerationTicket));
        Assert.Equal(1, quests.GetQuestProgress(Quest));
    }

    [Fact]
    public void An_interrupted_challenge_is_seen_and_given_up_only_for_a_new_one_that_begins()
    {
        _game.Enter(GameModeType.Classic);
        // Nobody is shown what he has known for long.
        Server.highestNormalStageCleared = -1;
        ModeGame.Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        // The run has to be on the disk before the restart, or there would be nothing to
        // interrupt.
        _game.Driver.FinishSaving();
        _game.Restart();
        // The stage was set to -1 before saving, so the modes have to be opened again after the
        // restart.
        Open();
        Tap(GameModeType.Classic);
        Assert.True(Challenge.interrupted.IsActive);
        _game.Driver.Click(Challenge.confirmButton);
        _game.Driver.Run(0.5f);
        NewChallengePopup question = Popups.Get<NewChallengePopup>();
        _game.Driver.Click(question.cancelButton);
        _game.Driver.Run(0.5f);
        // Asking for a new challenge and then cancelling must leave the interrupted one waiting.
        Assert.NotNull(Challenge.interrupted.Waiting);
        // Neither of the two can begin while the screen changes. He reads why, and may still go on.
        _game.Driver.Click(Challenge.confirmButton);
        _game.Driver.Run(0.5f);
        // The new challenge and the old one are tried in turn. After each refusal the popup is
        // still open and the interrupted run untouched.
        foreach (Button way in new[] { question.confirmButton, Challenge.interrupted.goOn })
        {
            ModeGame.Run.onTransition = true;
            _game.Driver.Click(way);
            _game.Driver.Run(0.5f);
            Assert.True(Challenge.IsOpen);
            Assert.NotNull(Challenge.interrupted.Waiting);
            Assert.Equal(Read("event_mode_transition_busy"), _game.Driver.Message);
            // Both buttons give the same message, so it is cleared for the second to prove its
            // own.
            PopupCanvasManager.Instance.messages.ForgetRefusal();
            ModeGame.Run.onTransition = false;
        }
        _game.Driver.Click(Challenge.interrupted.goOn);
        _game.WaitForRun();
        Assert.Equal((GameModeType.Classic, false), (ModeGame.Save.CurrentGameMode, Challenge.IsOpen));
    }

    [Fact]
    public void An_answer_of_the_server_leaves_the_level_that_was_picked()
    {
        // With five levels cleared the popup opens at 6, and two steps down give 4. The answer of
        // the server redraws the popup and must not put it back to 6.
        Server.highestGoldenGhoulCleared = 5;
        EventModeConfirmPopupUI way = Tap(GameModeType.GoldenGhoul);
        Assert.Equal(Game.Of<Texts>().Format("modes.level", 6), way.level.value.Value);
        _game.Driver.Click(way.level.less);
        _game.Driver.Click(way.level.less);
        SpecialDungeonRewardBoostService.RefreshAsync(forceRefresh: true);
        _game.Driver.Run(0.5f);
        Assert.Equal(Game.Of<Texts>().Format("modes.level", 4), way.level.value.Value);
    }

    [Fact]
    public void Who_asks_the_popup_for_keys_for_a_free_mode_gets_the_right_one()
    {
        // Way is the popup for keys. It hands a chapter or a mode that isn't its own to the right
        // popup, so the caller needn't know which one that is.
        Way.OpenChallengeChapter(_game.Driver.Content.All<ChallengeChapterDefinition>().First());
        Assert.Equal((true, ChallengeChapterTitleUi.Of("2")), (Challenge.IsOpen, Challenge.titleText.Value));
        Way.Open(GameModeType.Classic);
        Assert.Equal(ChallengeChapterTitleUi.Of("1"), Challenge.titleText.Value);
        Way.Open(new EventModeData.ModeBannerEntry { mode = GameModeType.Sokoban });
        Assert.Equal((true, false), (Popups.Get<EventModeConfirmPopupUI>().IsOpen, Way.IsOpen));
    }

    [Fact]
    public void The_title_follows_an_arrow_to_another_chapter()
    {
        OpenSecondChapter();
        Text title = Tap(GameModeType.Classic).titleText;
        // The width is taken before the arrow is pressed, and a title that wasn't drawn anew would
        // give the same number again.
        float first = SeenWidth();
        _game.Driver.Click(Challenge.chapters.more);
        _game.Driver.Run(0.5f);
        Assert.NotEqual(first, SeenWidth());

        // Its value is always the newest, so only the letters tell what the player sees.
        float SeenWidth() => title.WidthUpTo(title.LetterCount);
    }

    [Fact]
    public void An_arrow_to_a_chapter_that_the_server_has_closed_meanwhile_leads_nowhere()
    {
        // This is the very list that the game reads. Clearing it below closes the chapter without
        // telling the popup, whose arrow therefore still looks pressable.
        List<CampaignTrackProgress> tracks = OpenSecondChapter();
        Tap(GameModeType.Classic);
        string shown = Challenge.chapters.value.Value;
        Assert.True(Challenge.chapters.more.isPressable);
        tracks.Clear();
        _game.Driver.Click(Challenge.chapters.more);
        // The press has to check the chapter anew, and leave the shown one in place.
        Assert.Equal(shown, Challenge.chapters.value.Value);
    }

    /// <summary>Else no mode could be entered until the game begins anew.</summary>
    [Fact]
    public void A_screen_that_fails_leaves_the_way_into_the_modes_free()
    {
        ModeEntryFlow flow = Game.Own<ModeEntryFlow>();
        flow.Changed += Fail;
        // Alone raises Changed while it runs, and the listener throws. The result must come
        // through all the same, and the flow must be free afterwards.
        Assert.Equal("paid", _game.Driver.Ask(_ => flow.Alone(static () => Task.FromResult("paid"))));
        Assert.False(flow.IsUnderWay);
        flow.Changed -= Fail;
        // Only the error thrown on purpose may be in the log, from which it is then removed.
        Assert.All(_game.Driver.Log.Errors, static error => Assert.Contains("a broken screen", error));
        _game.Driver.Log.Errors.Clear();

        static void Fail() => throw new InvalidOperationException("a broken screen");
    }

    [Fact]
    public void The_title_of_the_waves_tells_the_chapter() =>
        Assert.Equal(
            $"{Game.Of<Texts>().Format("UI_Sweep_Chapter_Format", 1)} {Read("Wave_Trial_Name")}",
            Tap(GameModeType.TrialOfBlasphemer).titleText.Value
        );

    [Fact]
    public void A_wave_that_was_picked_stays_when_the_server_tells_of_more()
    {
        EventModeConfirmPopupUI way = Tap(GameModeType.TrialOfBlasphemer);
        // Five cleared waves offer level 6, and one step down picks 5. The news of a sixth clear
        // would offer 7, but the picked 5 has to stay.
        Win(5);
        Assert.Equal(Game.Of<Texts>().Format("modes.level", 6), way.level.value.Value);
        _game.Driver.Click(way.level.less);
        Win(6);
        Assert.Equal(Game.Of<Texts>().Format("modes.level", 5), way.level.value.Value);

        void Win(int level)
        {
            // The progress goes straight into the cache as if the server had told it, and the half
            // second after it lets the open popup react.
            WaveModeProgressCache.ApplyServerProgress(
                new() { chapterId = WaveModeConfirmPopupUI.Chapters[0].ChapterId, highestClearedLevel = level }
            );
            _game.Driver.Run(0.5f);
        }
    }

    /// <returns>What he had left when the run should have begun.</returns>
    string EnterInVain(GameModeType mode, EventModeData.ResourceCostType cost, bool isFree, bool breaks)
    {
        string left = "";
        // The wish names a price in keys and one in satiety, and the cost type decides which of
        // them is taken.
        var wish = new ModeEntryWish(
            new()
            {
                mode = mode,
                costType = cost,
                keyCost = 1,
                satietyCost = 7,
            },
            1,
            1,
            isFree
        )
        {
            LayOut = () =>
            {
                // The layout comes after the payment, so this notes the purse at the one moment
                // when the price is gone and not yet given back.
                left = Purse();
                return breaks ? throw new InvalidOperationException("on purpose") : false;
            },
        };
        Assert.False(_game.Driver.Ask(_ => Game.Own<ModeEntryFlow>().Enter(wish)));
        Assert.NotEqual("", left); // Else he wasn't let in at all.
        return left;
    }

    void AssertNothingHasBegun()
    {
        Assert.Equal(GameManager.GameState.Camp, ModeGame.Run.CurrentState);
        Assert.Equal(GameModeType.Normal, ModeGame.Save.CurrentGameMode);
        Assert.Equal("", ModeGame.Save.Progress.currentEventAttemptId);
        Assert.Equal("", ModeGame.Save.Progress.pendingEventRefundKeyType);
        // No attempt and no refund may be left waiting, or a later start could settle the same
        // entry once more.
        Assert.Null(EventAttemptPendingStore.Current);
        // Just the expected complaint is removed, so any other error stays in the log.
        _game.Driver.Log.Errors.RemoveAll(static error => error.Contains("could not begin", StringComparison.Ordinal));
    }

    static List<CampaignTrackProgress> OpenSecondChapter()
    {
        // The list is emptied and filled in place, so that the caller holds the one in the account
        // data and can change it later.
        List<CampaignTrackProgress> tracks = Server.campaignProgress.tracks;
        tracks.Clear();
        tracks.Add(
            new()
            {
                chapterId = CampaignProgressService.Chapter2Id,
                unlocked = true,
                highestClearedStageIndex = 4,
            }
        );
        return tracks;
    }

    /// <summary>
    /// Everything that an entry can cost stands in one text, so a single comparison notices a
    /// change in any of the four.
    /// </summary>
    static string Purse() => $"{Server.goldenKey} {Server.dimensionKey} {Server.rootKey} {Server.satiety}";

    /// <summary>Finds tickets for sweeps in a run of the campaign.</summary>
    void FindTickets(int count)
    {
        // A campaign run is paid for at the server and five minutes pass before the tickets are
        // granted, so they count as found in that run.
        _game.Driver.Ask(ct =>
            BackendClients.Wallet.SpendSatietyAsync(
                new()
                {
                    amount = RunEntry.Price,
                    clientRunId = "run",
                    clientRunSeed = 7,
                    clientKarmaRngSeed = 8,
                    idempotencyKey = "run",
                },
                ct
            )
        );
        _game.LetTimePass(300);
        _game.Driver.Ask(_ => ItemManager.GrantRewardAsync(ItemIDType.AccelerationTicket, count, "found", "tickets"));
        _game.Driver.Run(3);
    }

    /// <summary>The amount that the popup promises.</summary>
    static int RewardOf(EventModeConfirmPopupUI way) =>
        int.Parse(
            way.Object.GetInChildren<EntryRewardSlot>().amount.Value.Trim('x'),
            System.Globalization.NumberStyles.AllowThousands,
            System.Globalization.CultureInfo.InvariantCulture
        );

    static string Read(string key) => Game.Of<Texts>().Get(key);

    /// <summary>Opens all modes to the player.</summary>
    void Open()
    {
        Server.highestNormalStageCleared = 20;
        Server.astraAttackLevel = 20;
        Server.astraHpLevel = 20;
        // The unlocks follow from the values above, so they are worked out anew after all three
        // are set.
        Server.RefreshEventModeUnlocks();
    }

    EventModeConfirmPopupUI Tap(GameModeType mode)
    {
        if (!List.IsOpen)
            PopupCanvasManager.Instance.OpenEventModePopup();
        _game.Driver.Run(0.8f);
        // Single throws if the mode has no window or two of them, so a wrong list fails here and
        // not later.
        _game.Driver.Click(Windows.Single(window => window.Mode == mode).button);
        _game.Driver.Run(0.6f);
        var way = (EventModeConfirmPopupUI)SpecialMode.Of(mode).EntryPopup;
        Assert.True(way.IsOpen);
        return way;
    }
}
