/*
 * Runs the game against an OwnServer that does its own counting, and compares the satiety the
 * device foresees with the server's. The server and _files outlive a restart, while _driver is
 * replaced by Restart, which lets the next game begin from what was saved. Server and device each
 * have a clock. Play moves both along with the game's steps, and a test can shift one alone. Spend
 * books on the device first, and Settle plays on until the outbound queue is empty.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>How satiety grows back, as the real server counts it and as the device foresees it.</summary>
public sealed class SatietyTests : IDisposable
{
    /// <summary>How much satiety a newcomer has, and how long one point takes to grow back.</summary>
    const int Full = 50,
        PointSeconds = 300;

    readonly ForgetfulFiles _files = new();
    readonly WallClock _wall = new(new(2026, 6, 1, 2, 0, 0, TimeSpan.Zero)),
        _ofDevice = new(new(2026, 6, 1, 2, 0, 0, TimeSpan.Zero));
    readonly OwnServer _server;
    GameDriver _driver;

    public SatietyTests()
    {
        _server = new(_wall);
        _driver = Start();
    }

    static UserCurrencyManager Purse => UserCurrencyManager.Instance;
    static ServerAuthorityData Save => SaveLoadDataManager.Instance.Server;
    /// <summary>
    /// Counts what the device has booked but the server hasn't confirmed yet for the account signed
    /// in. Settle runs until this is 0.
    /// </summary>
    static int Waiting => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count;
    int Questions => _driver.Server.Calls.Count(static call => call.Function == "walletGetSatiety");

    public void Dispose()
    {
        _driver.Dispose();
        _server.Dispose();
    }

    [Fact]
    public void The_next_point_is_foreseen_and_asked_for_once_it_has_grown()
    {
        Assert.Equal((0, Full), ((int)Purse.RemainingRegenTime, Purse.MaxSatiety));
        Spend(10);
        Assert.Equal(PointSeconds, Purse.RemainingRegenTime, 0.1f);
        // The server hears of it a little later.
        Settle();
        Play(100);
        // The wait for the next point isn't begun anew by a second run.
        Spend(10);
        Assert.Equal(Full - 20, Save.satiety);
        // About 200 of the 300 seconds are left after Play(100), less the few that Settle took. A
        // wait begun anew by the second run would be back at 300.
        Assert.InRange(Purse.RemainingRegenTime, PointSeconds - 103, PointSeconds - 98);
        Settle();
        int before = Questions;
        // Stops one second short of the point: the device neither adds it by itself nor asks
        // early. The next two seconds pass the moment, and a single question brings the 31st
        // point.
        Play(Purse.RemainingRegenTime - 1);
        Assert.Equal((Full - 20, before), (Save.satiety, Questions));
        Play(2);
        Assert.Equal((Full - 20 + 1, before + 1), (Save.satiety, Questions));
        Assert.InRange(Purse.RemainingRegenTime, PointSeconds - 5, PointSeconds);
    }

    [Fact]
    public void A_shortage_is_known_only_as_long_as_the_server_has_told_the_number()
    {
        Spend(20);
        Settle();
        // With 30 left, a price of 30 can be paid and 31 can't. After the restart the 30 comes
        // only from the save, so even 31 is no longer a known shortage.
        Assert.False(Purse.IsKnownSatietyShortage(Full - 20) || Purse.IsKnownSatietyShortage(0));
        Assert.True(Purse.IsKnownSatietyShortage(Full - 20 + 1));
        Restart(isAsking: false);
        Assert.False(Purse.IsKnownSatietyShortage(Full - 20 + 1));
    }

    [Fact]
    public void After_a_start_the_countdown_stands_still_until_the_server_has_told_it()
    {
        Spend(20);
        Settle();
        Restart(isAsking: false);
        float left = Purse.RemainingRegenTime;
        Assert.True(left > 0);
        // The saved countdown may be out of date, so it is shown but doesn't run. Twenty seconds
        // of play have to leave it exactly equal.
        Play(20);
        Assert.Equal(left, Purse.RemainingRegenTime);
    }

    [Fact]
    public void Without_a_line_the_server_is_asked_ever_more_rarely_and_at_once_when_it_is_back()
    {
        Spend(10);
        Settle();
        _driver.Server.IsCut = true;
        Play(Purse.RemainingRegenTime - 1);
        int before = Questions;
        Play(PointSeconds);
        // From the moment the point is due, 5 to 8 questions fall into 300 seconds. Asking at
        // short, even gaps would give far more.
        Assert.InRange(Questions - before, 5, 8);
        // 40 are left by the last count, but points may have grown since, so not even a price of
        // 50 is surely too high.
        Assert.False(Purse.IsKnownSatietyShortage(Full));
        // Since the run, 299 + 300 + 20 = 619 seconds have passed, enough for two points of 300
        // seconds each. Without these 20 the second might still be missing.
        Play(20);
        _driver.Server.IsCut = false;
        _driver.Ask(_ => Purse.SyncBalancesAsync(silent: true));
        Play(0.1f);
        Assert.Equal(Full - 10 + 2, Save.satiety);
    }

    [Fact]
    public void A_server_that_was_away_when_the_game_began_is_soon_asked_again()
    {
        Spend(10);
        Settle();
        _driver.Ask(static _ => Purse.RefreshSatietyFromCloudAsync(false));
        Restart(isAsking: false);
        _driver.Server.IsCut = true;
        // Has to end successfully even without a line, since Ask accepts nothing else. The
        // countdown then stands at its saved value.
        Ask(Purse.InitializeCurrency());
        float left = Purse.RemainingRegenTime;
        _driver.Server.IsCut = false;
        Play(6);
        // At least one second must have gone from the countdown within the six played, so the
        // server was asked again and the countdown set going.
        Assert.InRange(Purse.RemainingRegenTime, left - 7, left - 1);
    }

    /// <summary>
    /// The server may have counted a run whose answer was lost, or not. So its count can't be trusted, and asking more
    /// often makes it no better.
    /// </summary>
    [Fact]
    public void While_the_server_owes_an_answer_a_due_point_is_asked_for_rarely()
    {
        Spend(10);
        Settle();
        _driver.Server.Troubled = ["gameWalletSpendSatiety"];
        // Enough lost answers for each repeat of the spending call during this test, so the run
        // stays in the queue until the number is set to 0.
        _driver.Server.LostAnswers = 100;
        Spend(10);
        _driver.FinishSaving();
        Play(Purse.RemainingRegenTime + 0.1f);
        int before = Questions;
        Play(60);
        Assert.InRange(Questions - before, 1, 8);
        _driver.Server.LostAnswers = 0;
        Settle();
        // Two runs leave 30, and one or more points have grown back since. Had the repeated run
        // been counted twice, the number would be near 20.
        Assert.InRange(Save.satiety, 31, 35);
    }

    /// <summary>
    /// Astra raises the maximum. The server may tell it with her part or without, which is a basic value then.
    /// </summary>
    [Theory]
    [InlineData(0, 50, false, 50)]
    [InlineData(0, 50, true, 80)]
    [InlineData(10, 50, false, 60)]
    [InlineData(10, 80, true, 90)]
    [InlineData(10, 60, false, 60)]
    [InlineData(20, 100, true, 100)]
    [InlineData(30, 80, false, 80)]
    [InlineData(30, 80, true, 110)]
    public void The_most_is_what_the_server_tells_with_fullness_and_astra(int astra, int told, bool isMember, int most)
    {
        // Reaches the level at which the table's only reward is earned, so the bonus is exactly
        // the number of the case.
        Save.astraAttackLevel = AstraRewardTable.RewardStepTotalLevel;
        AstraManager.Instance.rewardTable = new()
        {
            rewards = [new() { rewardType = AstraRewardType.MaxSatietyFlat, value = astra }],
        };
        Assert.Equal(astra, AstraManager.Instance.GetMaxSatietyBonus());
        ShopManager.Instance.ApplyMembershipCache(null, isMember ? long.MaxValue : 0, null, null);
        Purse.ApplyWalletSatietyResponse(
            new()
            {
                ok = true,
                satiety = 49,
                maxSatiety = told,
            },
            false,
            false,
            false
        );
        // The basic value is 50, or 80 for a member. If the server tells a basic value, the
        // missing parts are added: 50 with astra 10 gives 60, and 80 for a member with astra 30
        // gives 110. If astra is in it already, it isn't added again: 80 for a non-member with
        // astra 30 stays 80.
        Assert.Equal(most, Purse.MaxSatiety);
    }

    [Fact]
    public void Three_runs_and_two_refills_without_a_line_survive_a_restart_and_count_once()
    {
        Find(3);
        _driver.Server.IsCut = true;
        for (int run = 0; run < 3; run++)
        {
            SaveLoadDataManager.Instance.ResetRunProgress(
                saveNow: false,
                startFloor: 0,
                keepKarma: false,
                karmaShopHubZeroRunCurrency: false
            );
            Assert.True(Purse.TrySpendSatietyLocalFirstForRun(10, 0, "camp_dungeon_entry", false, 1, 1));
        }
        const int ForAd = 10,
            ForFood = 50,
            Rest = Full - 3 * 10 + ForAd + ForFood;
        // The second refill is refused by the device itself, as there is no line to ask the
        // server. Only one ad counts per day.
        Assert.Equal([true, false], [Fill(), Fill()]);
        Assert.True(
            ItemManager.Instance.TryAdjustPersistentCurrencyLocalFirst(
                "preservedFood",
                -1,
                "satiety_charge_popup_use",
                null
            ) && Purse.TryAddSatietyLocalFirst(ForFood, "item_preserved_food")
        );
        // 50 - 30 + 10 + 50 = 80, so refills may go beyond the maximum of 50 and mustn't be cut
        // down to it.
        Assert.Equal((Rest, 1), (Save.satiety, Purse.DailyAdChargeCount));
        // The new driver gets a new LastingServer whose line isn't cut, so what waited in the
        // files can go out during the start.
        Restart(isAsking: false);
        // The server has heard of everything before the game asks it for anything.
        Assert.Equal((Rest, 1, 0), (Save.satiety, Purse.DailyAdChargeCount, Waiting));
        Ask(Purse.InitializeCurrency());
        Assert.False(Purse.CanAdCharge());
        Settle();
        WalletSatietyResponse server = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        Assert.Equal(
            (Rest, Rest, 1, 3 * 10),
            (Save.satiety, server.satiety, server.dailyAdChargeCount, server.achievementLifetimeSatietySpent)
        );
        Assert.Equal(2, _driver.Ask(BackendClients.Wallet.GetPersistentStateAsync).preservedFood);

        bool Fill() => _driver.Ask(_ => Purse.TryAdChargeSatietyWithServerAsync(ForAd, showLoading: false));
    }

    /// <summary>He has played on a train, and closed the game before there was a line.</summary>
    [Theory]
    [InlineData(50, Full - 20)]
    [InlineData(600, Full)]
    public void What_has_grown_back_since_runs_without_a_line_is_his(int minutesLater, int left)
    {
        _driver.Server.IsCut = true;
        for (int run = 0; run < 3; run++)
            Spend(10);
        // Both clocks jump together, so this is real time passing. Three runs left 20: 50 minutes
        // are 3,000 seconds and bring 10 points, which makes 30, while 600 minutes would bring 120
        // and stop at 50.
        _wall.Begin += TimeSpan.FromMinutes(minutesLater);
        _ofDevice.Begin += TimeSpan.FromMinutes(minutesLater);
        Restart();
        Settle();
        Assert.Equal(left, Save.satiety);
    }

    [Theory]
    [InlineData(365)]
    [InlineData(-365)]
    public void A_wrong_clock_changes_neither_the_countdown_nor_memberships(int days)
    {
        Spend(10);
        Settle();
        Play(100);
        Assert.True(ShopManager.Instance.IsAdRemovalActive);
        // Fullness ends one day from now, in seconds. A device a year ahead would take it for over
        // if it went by its own clock.
        ShopManager.Instance.ApplyMembershipCache(null, DailyResetPolicy.NowUtcMs / 1000 + 86_400, null, null);
        // Only the clock of the device is wrong. The server has its own.
        _ofDevice.Begin += TimeSpan.FromDays(days);
        Play(1);
        _driver.Ask(_ => Purse.SyncBalancesAsync(silent: true));
        Play(1);
        Assert.True(ShopManager.Instance.IsFullnessActive && ShopManager.Instance.IsAdRemovalActive);
        Assert.InRange(Purse.RemainingRegenTime, 190, 300);

        Restart();
        Assert.True(ShopManager.Instance.IsAdRemovalActive);
        Assert.InRange(Purse.RemainingRegenTime, 1, 300);
        Assert.Equal(_wall.Begin.UtcDateTime, ServerTimeManager.Instance.CurrentUtcTime, TimeSpan.FromSeconds(5));
    }

    /// <param name="isAsking">Whether the game asks the server for its numbers, as at each real start.</param>
    GameDriver Start(bool isAsking = true)
    {
        GameDriver driver = GameDriver.Start(
            "dim",
            files: _files,
            server: new LastingServer(_server),
            wallClock: _ofDevice
        );
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        if (!isAsking)
            return driver;
        // Ask steps _driver, so the field has to hold the new game before the first question.
        // Without questions the caller's assignment is enough.
        _driver = driver;
        Ask(ShopManager.Instance.Initialize());
        Ask(Purse.InitializeCurrency());
        return driver;
    }

    void Restart(bool isAsking = true)
    {
        // Whatever isn't written before the driver is disposed would be missing from _files at the
        // next start.
        _driver.FinishSaving();
        _driver.Dispose();
        _driver = Start(isAsking);
    }

    /// <summary>
    /// A task that fails never counts as done here, so it shows up as a wait that runs out after 60
    /// seconds.
    /// </summary>
    void Ask(Task all) => _driver.StepUntil(() => all.IsCompletedSuccessfully, maxSeconds: 60);

    static void Spend(int amount) =>
        Assert.True(Purse.TrySpendSatietyLocalFirstForRun(amount, 0, "event_mode_entry", true, 1, 1));

    void Find(int food)
    {
        ItemManager.Instance.TryAdjustPersistentCurrencyLocalFirst("preservedFood", food, "found", null);
        Settle();
    }

    /// <summary>
    /// Moves the clocks by one step before each step of the game, so that time and frames stay
    /// together. Parts of a step are dropped.
    /// </summary>
    void Play(float seconds)
    {
        for (int steps = (int)(seconds * Clock.StepsPerSecond); steps > 0; steps--)
        {
            _wall.Begin += TimeSpan.FromSeconds(Clock.StepSeconds);
            _ofDevice.Begin += TimeSpan.FromSeconds(Clock.StepSeconds);
            _driver.Step();
        }
    }

    /// <summary>
    /// Takes as many seconds as the queue needs, which is why tests check countdowns by range.
    /// After 300 seconds it fails instead of running for ever.
    /// </summary>
    void Settle()
    {
        for (int seconds = 0; Waiting > 0; seconds++)
        {
            Assert.True(seconds < 300);
            _driver.FinishSaving();
            Play(1);
        }
        // Leaves a few steps for the last answer to take effect after the queue is empty.
        Play(0.1f);
    }
}
