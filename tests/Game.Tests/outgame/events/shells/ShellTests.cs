/*
 * Plays the shell event: the gift of the day, the shells of a run and the page that shows both.
 * The service raises the balance and the day's count at once, and the server's answer later
 * confirms them or takes them back. Shells of a run count as unsettled in RunSessionReportBuffer
 * until FinalizeAndDispatch has brought their report to the server. BeginRun opens that buffer, so
 * it comes before PickUp. Each test starts signed in and with a status just read; those with a
 * RunRoom go on in a second game of their own.
 */
using OutGame.Backend;
using Xunit;

public sealed class ShellTests : IDisposable
{
    const string Claim = "eventShellClaimDailyBonus",
        Report = "gameRunSubmitClientSessionReport";

    /// <summary>
    /// Noon, so the seconds that pass in a test don't reach midnight. Tests move Begin to get to
    /// another day.
    /// </summary>
    readonly WallClock _clock = new(new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero));
    readonly GameDriver _driver;

    /// <summary>
    /// The order counts: the clock can be given its game only after Start, and the player must be
    /// signed in before the status is asked for.
    /// </summary>
    public ShellTests()
    {
        _driver = GameDriver.Start("ground", language: "en", wallClock: _clock);
        _clock.Game = _driver.Game;
        _driver.SignIn();
        Save.InitializeFromLocal();
        // Fills CachedStatus, which the tests read without a check for null.
        Ask();
    }

    static ShellCollectEventService Shells => ShellCollectEventService.Instance;
    static int Owned => ItemManager.Instance.GetItemCount(ItemIDType.EventCoin);
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_gift_is_there_at_once_and_given_once()
    {
        int gift = Shells.CachedStatus.DailyBonusAmount;
        ShellCollectEventService.ClaimResult result = ClaimGift();
        Assert.Equal((true, null), (result.success, result.errorMessage));
        Assert.Equal((gift, false), (Owned, Shells.CachedStatus.DailyBonusClaimable));
        // A second claim is no failure: it succeeds, grants 0 and tells the reason in
        // errorMessage.
        ShellCollectEventService.ClaimResult again = _driver.Ask(Shells.ClaimDailyBonusAsync);
        Assert.True(again.success);
        Assert.Equal(0, again.grantedAmount);
        Assert.Equal("ERR_ALREADY_CLAIMED_TODAY", again.errorMessage);
        Assert.Equal(gift, Owned);
    }

    /// <param name="told">What the server says; null while the line is cut.</param>
    /// <param name="owned">A refusal may tell how many he has.</param>
    [Theory]
    [InlineData(
        """{"ok":true,"data":{"ok":false,"error":"ERR_EVENT_INACTIVE","eventCoin":3}}""",
        "ERR_EVENT_INACTIVE",
        3,
        false
    )]
    [InlineData("""{"ok":false,"error":{"code":"INTERNAL","message":"oh"}}""", "INTERNAL", 0, true)]
    [InlineData(null, "NETWORK_ERROR", 0, true)]
    public void A_gift_that_the_server_did_not_give_is_taken_back(
        string? told,
        string error,
        int owned,
        bool canTryAgain
    )
    {
        if (told is null)
            _driver.Server.IsCut = true;
        else
            _driver.Server.Instead = new Dictionary<string, string> { [Claim] = told };
        // ClaimGift has already seen the gift in the balance; the checks below are about its being
        // withdrawn.
        ShellCollectEventService.ClaimResult result = ClaimGift();
        Assert.Equal((false, error), (result.success, result.errorMessage));
        // The first refusal tells eventCoin 3, so the balance becomes 3. The other two tell no
        // number, and it goes back to the 0 from before.
        Assert.Equal(owned, Owned);
        Assert.Equal(owned, Shells.CachedStatus.OwnedShellCount);
        // An inactive event leaves nothing to claim, while an error of the server or a cut line
        // leaves the gift open for another try.
        Assert.Equal(canTryAgain, Shells.CachedStatus.DailyBonusClaimable);
    }

    [Fact]
    public void Shells_of_a_run_are_the_players_at_once_up_to_the_limit_of_the_day()
    {
        int most = Shells.CachedStatus.DailyDropCap;
        BeginRun();
        Assert.True(PickUp("a", 1));
        Assert.True(PickUp("b", 2));
        // The key is made from "a", which has been counted, so this one is refused and adds
        // nothing.
        Assert.False(PickUp("a", 1));
        // 3 are counted already, so just most - 3 of these still fit under the limit. The drop is
        // accepted all the same.
        Assert.True(PickUp("c", most));
        Assert.Equal(most, Owned);
        Assert.Equal(most, Shells.CachedStatus.DailyDropCount);
        Assert.False(Shells.IsMonsterDropActive());
        // The buffer must hold the limited amount too; otherwise the report would tell the server
        // more than the player got.
        Assert.Equal(most, RunSessionReportBuffer.GetUnsettledEventShellDropTotal());
    }

    [Fact]
    public void Shells_of_a_run_stay_when_the_status_is_read_again()
    {
        int most = Shells.CachedStatus.DailyDropCap;
        BeginRun();
        PickUp("a", most);
        // The run hasn't been reported, so the server's own numbers lack its shells. The unsettled
        // ones have to be added to the answer.
        Ask();
        Assert.Equal((most, most), (Owned, Shells.CachedStatus.DailyDropCount));
        // A player who comes back to the run later still has them.
        Shells.InvalidateStatusCache();
        GameManager.Instance.SetState(GameManager.GameState.Camp);
        Ask();
        Assert.Equal(most, Shells.CachedStatus.DailyDropCount);
    }

    /// <summary>The game was closed in the run, or killed so that the save doesn't know of the last ones.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Shells_from_before_a_run_was_continued_are_on_its_result(bool isKilled)
    {
        BeginRun();
        PickUp("a", 2);
        // Reports the first 2 shells and waits until they are settled. Continue then opens the
        // buffer for the rest of the run, so the result can't be built from unsettled shells
        // alone.
        RunSessionReportDispatcher.FinalizeAndDispatch(Save.Identity.Owner, "");
        _driver.StepUntil(static () => RunSessionReportBuffer.GetUnsettledEventShellDropTotal() == 0, maxSeconds: 10);
        Save.OpenRunSessionReportBufferIfNeeded("Continue");
        if (isKilled)
        {
            // Takes the 2 shells out of the save, as if it had been written before they were
            // found.
            Save.ActiveRun.finds.Clear();
            Save.ActiveRun.countedDrops.Clear();
            // The same shell is picked up once more. It must not be granted again, but it still
            // has to appear on the result.
            Assert.False(PickUp("a", 2));
        }
        PickUp("b", 1);
        RewardPopup.RewardItemData found = Assert.Single(RunTally.Capture().Finds);
        // 2 from before and 1 from after make 3, on the result and in the bag alike.
        Assert.Equal((ItemIDType.EventCoin, 3, 3), (found.itemType, found.amount, Owned));
    }

    [Fact]
    public void Shells_that_the_server_refuses_to_count_are_taken_back()
    {
        BeginRun();
        PickUp("a", 2);
        _driver.Server.Instead = new Dictionary<string, string>
        {
            [Report] = """{"ok":false,"error":{"code":"NOT_FOUND","message":"no such run"}}""",
        };
        RunSessionReportDispatcher.FinalizeAndDispatch(Save.Identity.Owner, "death");
        // The 2 shells were the player's from the moment he picked them up, and go once the report
        // has been refused.
        _driver.StepUntil(static () => Owned == 0, maxSeconds: 10);
        Assert.Equal(0, Shells.CachedStatus.OwnedShellCount);
        // Errors that the refused report leaves in the log are expected here.
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void The_server_counts_the_shells_of_a_run_once_though_its_first_answer_is_lost()
    {
        int most = Shells.CachedStatus.DailyDropCap;
        BeginRun();
        PickUp("a", most);
        // The server gets the report but its answer doesn't arrive, so the game has to send it
        // again. Troubled limits this to the report.
        _driver.Server.LostAnswers = 1;
        _driver.Server.Troubled = [Report];
        RunSessionReportDispatcher.FinalizeAndDispatch(Save.Identity.Owner, "death");
        // The balance doesn't wait for the report to be settled.
        Assert.Equal(most, Owned);
        _driver.StepUntil(() => RunSessionReportBuffer.GetUnsettledEventShellDropTotal() == 0, maxSeconds: 200);
        Ask();
        Assert.Equal((most, most), (Owned, Shells.CachedStatus.DailyDropCount));
        // On the next day the shells stay in the bag while the day's count starts at 0 again,
        // which lets new ones fall.
        _clock.Begin = _clock.Begin.AddDays(1);
        Ask();
        Assert.Equal((most, 0), (Owned, Shells.CachedStatus.DailyDropCount));
        Assert.True(Shells.IsMonsterDropActive());
    }

    /// <summary>Otherwise he would have more of them than the result has counted.</summary>
    [Fact]
    public void A_shell_that_still_flies_when_the_hero_has_fallen_is_on_his_result()
    {
        using var room = new RunRoom(type: RoomType.CombatNoSecret);
        // This is a second game, so it needs its own sign-in and its own reading of the status.
        // From here on time has to run through room.Driver and not through _driver.
        room.Driver.SignIn();
        room.Enter();
        room.Driver.Ask(static ct => Shells.GetStatusAsync(ct, forceRefresh: true));
        Item shell = DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.EventCoin);
        ItemEntity.Drop(shell, room.Room, new(2, 3, 0), "first");
        // Gives the first shell time to reach the hero.
        room.Driver.Run(2);
        Assert.Equal(1, Owned);
        room.Hero.ForceKill();
        room.Driver.Run(0.5f);
        // Dropped half a second after the hero's death and before the result is up, so this shell
        // is still on its way when the run ends.
        ItemEntity.Drop(shell, room.Room, new(2, 3, 0), "last");
        ResultPanel panel = room.Driver.Find<ResultPanel>();
        room.Driver.StepUntil(() => panel.defeatRewardsRoot.IsActive, 20);
        room.Driver.Run(2);
        Assert.Equal(2, Owned);
        // Looks at the last slot in use, where both shells must stand as one reward.
        Assert.Equal("x2", Array.FindLast(panel.defeatRewardSlots, slot => slot.IsActive).amountText.Value);
    }

    /// <summary>Otherwise he picks up shells that he never gets.</summary>
    [Fact]
    public void No_more_shells_fall_than_still_count_today()
    {
        using var room = new RunRoom(type: RoomType.CombatNoSecret);
        room.Driver.SignIn();
        room.Enter();
        // 58 of 60 shells are already counted today, which leaves room for 2.
        room.Driver.Server.Instead = new Dictionary<string, string>
        {
            ["eventShellGetStatus"] = """
                {"ok":true,"data":{"ok":true,"eventActive":true,
                "dailyDropCount":58,"dailyDropCap":60,"monsterDropWeight":1}}
                """,
        };
        room.Driver.Ask(static ct => Shells.GetStatusAsync(ct, forceRefresh: true));
        for (int i = 0; i < 4; i++)
        {
            Enemy ghoul = room.Driver.Put<Enemy>("ghoul", 1 + i, 5);
            ghoul.SetLootObjectKey($"{i}");
            ghoul.enemyData = ghoul.entry;
            ghoul.HealthSystem.ForceKill();
        }
        // Four ghouls have died, but nothing has been picked up yet. So shells that lie on the
        // ground must count against the limit as well: 58 + 2 = 60.
        Assert.Equal(2, room.Room.SpawnedTrackedItems.Count);
        // Walks over a copy, because collecting an item can change the list itself.
        foreach (ItemEntity fallen in room.Room.SpawnedTrackedItems.ToArray())
            fallen.BeCollected(room.Hero);
        Assert.Equal((2, 60), (Owned, Shells.CachedStatus.DailyDropCount));
    }

    /// <summary>He had no line at the end of his run, and is back on the next day.</summary>
    [Fact]
    public void Shells_that_are_told_late_take_nothing_from_the_new_day()
    {
        int most = Shells.CachedStatus.DailyDropCap;
        BeginRun();
        PickUp("a", most);
        // Cut before the run ends, so the report can't arrive on the day of the run.
        _driver.Server.IsCut = true;
        RunSessionReportDispatcher.FinalizeAndDispatch(Save.Identity.Owner, "death");
        _driver.FinishSaving();
        // The day changes before the line is back. The server therefore first hears of these
        // shells on the day after they were found.
        _clock.Begin = _clock.Begin.AddDays(1);
        _driver.Server.IsCut = false;
        _driver.StepUntil(() => RunSessionReportBuffer.GetUnsettledEventShellDropTotal() == 0, maxSeconds: 60);
        Ask();
        // The balance includes them, but they belong to the day before, so the new day still has
        // its full limit.
        Assert.Equal((most, 0), (Owned, Shells.CachedStatus.DailyDropCount));
    }

    /// <summary>
    /// The game was closed in a run, and begins before the server has said for whom the account is meant.
    /// </summary>
    [Fact]
    public void Shells_of_a_run_that_ended_with_the_game_are_told_as_soon_as_somebody_listens()
    {
        BeginRun();
        PickUp("a", 4);
        // Without a channel the report stays where it is, as the 4 unsettled shells below show.
        OutGame.Auth.ReleaseChannelContext.Clear();
        RunSessionReportDispatcher.FinalizeAndDispatch(Save.Identity.Owner, "camp");
        Shells.InvalidateStatusCache();
        Ask();
        // The server knows nothing of the run yet; the 4 come from the unsettled report.
        Assert.Equal(4, Shells.CachedStatus.DailyDropCount);
        Assert.Equal(4, RunSessionReportBuffer.GetUnsettledEventShellDropTotal());
        // Setting the channel is what lets the report go out; nothing else is called for it.
        OutGame.Auth.ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "live" });
        _driver.StepUntil(() => RunSessionReportBuffer.GetUnsettledEventShellDropTotal() == 0, 5);
        // The 4 shells have moved from the unsettled ones to the server's count and must not be
        // added from both.
        Assert.Equal((4, 4), (Shells.CachedStatus.DailyDropCount, Owned));
    }

    [Fact]
    public void A_balance_from_elsewhere_beats_the_answer_to_an_older_question()
    {
        // The answer takes a second, so the balance of 120 comes in while the question is still
        // under way.
        _driver.Server.DelaySeconds = 1;
        Task<ShellCollectEventService.StatusSnapshot> asked = Shells.GetStatusAsync(
            TestContext.Current.CancellationToken,
            forceRefresh: true
        );
        _driver.Run(0.5f);
        Shells.ApplyExternalEventCoinBalance(120);
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["eventShellGetStatus"] = """{"ok":true,"data":{"ok":true,"eventActive":true,"eventCoin":120}}""",
        };
        // The question was asked before the balance became 120, yet both its result and the bag
        // must say 120.
        Assert.Equal((120, 120), (_driver.Ask(_ => asked).OwnedShellCount, Owned));
    }

    /// <summary>Otherwise his gift of the day looks taken, and no shells fall in his next run.</summary>
    [Fact]
    public void What_is_known_of_the_shells_stays_while_the_server_is_silent()
    {
        _driver.Server.IsCut = true;
        // The failed reading is marked by FromServer, but what was known stays in CachedStatus.
        Assert.False(_driver.Ask(static ct => Shells.GetStatusAsync(ct, forceRefresh: true)).FromServer);
        Assert.True(Shells.CachedStatus is { EventActive: true, DailyBonusClaimable: true, DailyDropCap: > 0 });
        Assert.Equal((true, true), (Shells.IsMonsterDropActive(), Enemy.EnableLootOnEnemyDeath));
        ShellCollectEventPopupUI page = Popups.Open<ShellCollectEventPopupUI>();
        // The page says that it is offline even though the service still has its older status.
        _driver.StepUntil(() => page.faces.Shown == ListFace.Offline, maxSeconds: 60);
        // Moves the clock by just the time that the event has left. The known end is enough to
        // stop the drops, without any word from the server.
        _clock.Begin = _clock.Begin.AddMilliseconds(Shells.CachedStatus.EndsAtMs - DailyResetPolicy.NowUtcMs);
        Assert.False(Shells.IsMonsterDropActive());
    }

    [Fact]
    public void A_gift_stays_when_an_older_question_is_answered()
    {
        // The question is asked first and the claim half a second later. With a delay of 1 second
        // each, the older answer comes in while the claim is still open.
        _driver.Server.DelaySeconds = 1;
        Task<ShellCollectEventService.StatusSnapshot> asked = Shells.GetStatusAsync(
            TestContext.Current.CancellationToken,
            forceRefresh: true
        );
        _driver.Run(0.5f);
        int gift = Shells.CachedStatus.DailyBonusAmount;
        Task<ShellCollectEventService.ClaimResult> claim = Shells.ClaimDailyBonusAsync(
            TestContext.Current.CancellationToken
        );
        // The server made this answer without knowing of the claim, so the claim under way has to
        // outweigh what it says about the gift.
        Assert.False(_driver.Ask(_ => asked).DailyBonusClaimable);
        // The claim has about half a second to go. The older answer must not have taken the gift
        // out of the bag meanwhile.
        Assert.Equal((false, gift), (claim.IsCompleted, Owned));
        Assert.Equal((true, gift), (_driver.Ask(_ => claim).success, Owned));
    }

    [Fact]
    public void Another_account_sees_nothing_of_it()
    {
        // Checked first, so that the false below is surely due to ClearAll.
        Assert.True(Shells.IsMonsterDropActive());
        OutGame.Auth.AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal((null, false), (Shells.CachedStatus, Shells.IsMonsterDropActive()));
    }

    [Fact]
    public void Until_the_server_has_answered_the_usual_gift_is_promised()
    {
        Shells.InvalidateStatusCache();
        // Without a snapshot there is no amount to read, so a fixed 300 is given.
        Assert.Equal(300, Shells.GetDailyBonusPreviewAmount());
    }

    [Fact]
    public void The_page_gives_the_gift_and_says_what_is_left()
    {
        string gift = $"{Shells.CachedStatus.DailyBonusAmount}";
        ShellCollectEventPopupUI page = Popups.Open<ShellCollectEventPopupUI>();
        _driver.StepUntil(() => page.gift.claim.isPressable, maxSeconds: 5);
        _driver.Run(1);
        Assert.Equal($"0 / {Shells.CachedStatus.DailyDropCap}", page.drops.count.Value);
        Assert.Equal("0", page.corners.ownedText.Value);
        Assert.Equal(gift, page.gift.amount.Value);
        // The hours may be missing: both "3 d left" and "3 d 5 h left" fit.
        Assert.Matches("^\\d+ d( \\d+ h)? left$", page.corners.remainingText.Value);
        _driver.Click(page.gift.claim);
        _driver.Run(1);
        Assert.Equal(gift, page.corners.ownedText.Value);
        Assert.True(page.gift.done.Object.IsOn);
        Assert.True(Popups.Get<RewardPopup>().IsOpen);
        // The reward popup is confirmed before the tap on the exchange button of the page.
        _driver.Click(Popups.Get<RewardPopup>().confirmButton);
        _driver.Run(1);
        _driver.Click(page.exchangeButton);
        _driver.StepUntil(static () => Popups.Get<ExchangePopupUI>().Selected?.PageId == "shells", maxSeconds: 5);
    }

    /// <summary>The server answers as if it had paid just now in both cases.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_gift_that_was_paid_before_is_shown_only_to_whom_it_was_paid(bool isAnswerLost)
    {
        ShellCollectEventPopupUI page = Popups.Open<ShellCollectEventPopupUI>();
        _driver.StepUntil(() => page.gift.claim.isPressable, maxSeconds: 5);
        _driver.Run(1);
        // In the first case the server pays for this player's tap but the answer is lost. In the
        // other the gift is claimed past the service, with the very key that the game would build.
        // The key thus can't tell the two apart; what differs is whether this game has tried
        // before.
        if (isAnswerLost)
        {
            _driver.Server.LostAnswers = 1;
            _driver.Click(page.gift.claim);
            _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 60);
            // Waits until the first message has gone, so that the one read at the end belongs to
            // the second tap.
            _driver.StepUntil(() => _driver.Message.Length == 0, maxSeconds: 5);
        }
        else
            _driver.Ask(static ct =>
                BackendClients.EventShell.ClaimDailyBonusAsync(
                    new() { idempotencyKey = ShellCollectEventService.BuildDailyBonusIdempotencyKey() },
                    ct
                )
            );
        _driver.Click(page.gift.claim);
        _driver.Run(1);
        Assert.Equal(
            (isAnswerLost, isAnswerLost ? "" : "You've already claimed this on another device."),
            (Popups.Get<RewardPopup>().IsOpen, _driver.Message)
        );
        // Either way the gift is in the bag exactly once and can't be claimed again.
        Assert.Equal((true, Shells.CachedStatus.DailyBonusAmount), (page.gift.done.Object.IsOn, Owned));
    }

    /// <summary>Claims the gift of the day, which is shown before the server has answered.</summary>
    ShellCollectEventService.ClaimResult ClaimGift()
    {
        // Read before the claim. The balance can be compared with the gift alone because the
        // player owned nothing until now.
        int gift = Shells.CachedStatus.DailyBonusAmount;
        Task<ShellCollectEventService.ClaimResult> claim = Shells.ClaimDailyBonusAsync(
            TestContext.Current.CancellationToken
        );
        // No time has run since the call, so these checks see what the service changes before it
        // waits for the server.
        Assert.Equal(gift, Owned);
        Assert.False(Shells.CachedStatus.DailyBonusClaimable);
        Assert.Equal(gift, Shells.CachedStatus.OwnedShellCount);
        return _driver.Ask(_ => claim);
    }

    void BeginRun()
    {
        // The run has to be in the save before the buffer for its report is opened.
        Runs.Begin(Save);
        Save.OpenRunSessionReportBufferIfNeeded("test");
    }

    /// <summary>
    /// Gives true if the drop was accepted. The key is built from the source and a fixed 0, so the
    /// same source means the same shell, whatever the amount.
    /// </summary>
    bool PickUp(string from, int amount) =>
        _driver.Ask(ct =>
            Shells.GrantMonsterDropAsync(amount, ShellCollectEventService.BuildMonsterDropIdempotencyKey(from, 0), ct)
        );

    /// <summary>
    /// forceRefresh goes past the snapshot at hand, so the test sees what the server says now.
    /// </summary>
    void Ask() => _driver.Ask(static ct => Shells.GetStatusAsync(ct, forceRefresh: true));
}
