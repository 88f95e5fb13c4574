/*
 * Checks the rules for entering special modes: whether a key, an advertisement or nothing is left,
 * which level a run gets, and what multiplied rewards cost. The static methods under test read the
 * shared state of the running game, namely the server data, the memberships cached in the shop and
 * the progress of the active run. The constructor loads the local data, takes away the keys and
 * dates the advertisement counts today. Each test then sets the values it needs before it asks.
 */
using Xunit;

public sealed class EventModeDataTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly ShopManager _shop;

    public EventModeDataTests()
    {
        // Comes first, so that the values below are written into the loaded data.
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _shop = _driver.Find<ShopManager>();
        Server.goldenKey = 0;
        Server.dimensionKey = 0;
        Server.rootKey = 0;
        // The daily counts hold only for the day named here. With today's date, a count that a
        // test sets is taken as used up today.
        Server.lastEventModeAdEntryDate = DailyResetPolicy.DayKey();
    }

    ServerAuthorityData Server => _driver.Find<SaveLoadDataManager>().Server;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Keys go before advertisements: GoldenGhoul with one key is a key entry even when its
    /// advertisement is used up. Without keys, Stardust falls back to the advertisement and is
    /// exhausted after one. BorderBlockade has none to fall back to, and Classic is a key entry
    /// even with zero keys.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Classic, 0, 0, EventModeData.SpecialDungeonEntryPhase.KeyEntry)]
    [InlineData(GameModeType.BorderBlockade, 0, 0, EventModeData.SpecialDungeonEntryPhase.Exhausted)]
    [InlineData(GameModeType.BorderBlockade, 1, 0, EventModeData.SpecialDungeonEntryPhase.KeyEntry)]
    [InlineData(GameModeType.Stardust, 0, 0, EventModeData.SpecialDungeonEntryPhase.AdEntry)]
    [InlineData(GameModeType.Stardust, 0, 1, EventModeData.SpecialDungeonEntryPhase.Exhausted)]
    [InlineData(GameModeType.GoldenGhoul, 1, 1, EventModeData.SpecialDungeonEntryPhase.KeyEntry)]
    public void Keys_open_a_mode_and_then_one_advertisement(
        GameModeType mode,
        int keys,
        int adEntries,
        EventModeData.SpecialDungeonEntryPhase phase
    )
    {
        // All kinds of keys get the same number, so a case needn't say which kind its mode takes.
        Server.goldenKey = keys;
        Server.dimensionKey = keys;
        Server.rootKey = keys;
        Server.dailyEventModeAdGoldenKeyCount = adEntries;
        Server.dailyEventModeAdRootKeyCount = adEntries;
        Assert.Equal(phase, EventModeData.GetEntryPhaseForMode(mode));
        // With an old date the used advertisements no longer count. Stardust with one used up has
        // an entry again, while BorderBlockade without a key still has none.
        Server.lastEventModeAdEntryDate = "2000-01-01";
        Assert.Equal(
            phase == EventModeData.SpecialDungeonEntryPhase.KeyEntry || mode != GameModeType.BorderBlockade,
            EventModeData.HasRemainingEntryForMode(mode)
        );
    }

    /// <summary>Else the player would watch one for an entry that is refused.</summary>
    [Fact]
    public void An_advertisement_is_offered_only_where_the_server_takes_one() =>
        Assert.All(UserCurrencyManager.Rules.modeEntries, static entry =>
            Assert.Equal(
                entry.hasAdvertisement
                    ? EventModeData.SpecialDungeonEntryPhase.AdEntry
                    : EventModeData.SpecialDungeonEntryPhase.Exhausted,
                EventModeData.GetEntryPhaseForMode(entry.mode)
            )
        );

    [Fact]
    public void Members_need_no_advertisement()
    {
        // There are no keys and today's advertisement is unused, so an entry to Stardust costs an
        // advertisement until the membership makes it free.
        Assert.False(EventModeData.IsAdRemovalFreeEntryPhase(GameModeType.Stardust));
        Assert.True(EventModeData.IsZeroKeyAdOnlyEntryPhase(GameModeType.Stardust));
        _shop.ApplyMembershipCache(ShopManager.PermanentMembershipExpiry, null, null, null);
        Assert.True(EventModeData.IsAdRemovalFreeEntryPhase(GameModeType.Stardust));
        Assert.False(EventModeData.IsZeroKeyAdOnlyEntryPhase(GameModeType.Stardust));
        Assert.Equal("dimensionKey", EventModeData.GetFirebaseKeyTypeForMode(GameModeType.Classic));
        Assert.Equal("", EventModeData.GetCanonicalEntryKeyTypeForMode(GameModeType.Classic));
    }

    /// <summary>
    /// Zero means that no level is chosen and gives the one after the highest cleared: 3 gives 4
    /// for Classic, 6 gives 7 for GoldenGhoul. A chosen level is limited by the mode's maximum and
    /// not by what is open: Classic 20 becomes 15, though only 4 is open.
    /// </summary>
    [Theory]
    [InlineData(GameModeType.Classic, 20, 15)]
    [InlineData(GameModeType.Classic, 0, 4)]
    [InlineData(GameModeType.GoldenGhoul, 0, 7)]
    [InlineData(GameModeType.Stardust, 99, 99)]
    [InlineData(GameModeType.Stardust, 0, 1)]
    [InlineData(GameModeType.BorderBlockade, 6, 5)]
    [InlineData(GameModeType.BorderBlockade, 0, 2)]
    public void A_run_has_the_chosen_level_or_the_highest_open_one(GameModeType mode, int selected, int level)
    {
        Server.highestClassicChallengeCleared = 3;
        Server.highestGoldenGhoulCleared = 6;
        ProgressSave progress = _driver.Find<SaveLoadDataManager>().ActiveRun.progress;
        progress.gameMode = mode;
        progress.selectedEventModeLevel = selected;
        Assert.Equal(level, EventModeData.GetModeLevel(mode));
        // The chosen level belongs to the mode of the active run. Once that is another mode, the
        // choice is ignored and the highest open level counts.
        progress.gameMode = GameModeType.Normal;
        Assert.Equal(EventModeData.GetUnlockedModeLevel(mode), EventModeData.GetModeLevel(mode));
    }

    [Fact]
    public void A_victory_opens_the_next_level_also_when_the_server_tells_of_nothing_else()
    {
        // The assertion also returns the mode as a LevelMode, on which the victory at level 3 is
        // then reported.
        Assert.IsAssignableFrom<LevelMode>(SpecialMode.Of(GameModeType.Classic)).Take(new(3), static (_, told) => told);
        Assert.Equal((3, 4), (Server.highestClassicChallengeCleared, Server.classicChallengeLevel));
    }

    [Fact]
    public void Later_seasons_of_the_raid_have_one_level_more()
    {
        // The maximum follows the configuration of the pending run: 6 for season 2, and 5 again as
        // soon as no run is pending.
        BorderBlockadeService.Instance.PendingRun = new() { config = new() { configId = "border_blockade_season_2" } };
        Assert.Equal(6, EventModeData.GetMaxLevelForMode(GameModeType.BorderBlockade));
        BorderBlockadeService.Instance.PendingRun = null;
        Assert.Equal(5, EventModeData.GetMaxLevelForMode(GameModeType.BorderBlockade));
    }

    /// <summary>
    /// A factor below one costs one key, like a single entry. Four times costs 3 keys while today's
    /// advertisement is unused and 4 afterwards. For BorderBlockade it stays at 3 even with a count
    /// of 1.
    /// </summary>
    [Theory]
    [InlineData(-1, GameModeType.Stardust, 0, 1)]
    [InlineData(2, GameModeType.Classic, 0, 2)]
    [InlineData(4, GameModeType.Stardust, 0, 3)]
    [InlineData(4, GameModeType.Stardust, 1, 4)]
    [InlineData(4, GameModeType.BorderBlockade, 1, 3)]
    public void Rewards_many_times_over_cost_more_keys(int times, GameModeType mode, int adEntries, int keys)
    {
        Server.dailyEventModeAdRootKeyCount = adEntries;
        Server.dailyEventModeAdDimensionKeyCount = adEntries;
        Assert.Equal(keys, SpecialDungeonEntryMultiplier.GetKeyCostForRewardMultiplier(times, mode));
    }

    /// <summary>
    /// Twice needs the boost, four times needs the boost and the ad removal together, and no number
    /// of keys replaces them. The unit multiplies the price: twice at unit 2 costs 4 keys, so 3 are
    /// too few.
    /// </summary>
    [Theory]
    [InlineData(1, false, false, 1, 1, true)]
    [InlineData(2, false, true, 99, 1, false)]
    [InlineData(2, true, false, 3, 2, false)]
    [InlineData(2, true, false, 4, 2, true)]
    [InlineData(4, true, false, 99, 1, false)]
    [InlineData(4, true, true, 3, 0, true)]
    [InlineData(5, true, true, 99, 1, false)] // Four times is the most.
    public void Rewards_many_times_over_need_memberships(
        int times,
        bool hasBoost,
        bool hasAdRemoval,
        int keys,
        int unit,
        bool canEnter
    )
    {
        // The first value is the expiry of the ad removal and the third that of the boost. Zero
        // stands for no membership, long.MaxValue for one that doesn't run out.
        _shop.ApplyMembershipCache(hasAdRemoval ? long.MaxValue : 0, null, hasBoost ? long.MaxValue : 0, null);
        Assert.Equal(
            canEnter,
            SpecialDungeonEntryMultiplier.CanEnterWithMultiplier(times, keys, GameModeType.Stardust, unit)
        );
    }

    /// <summary>
    /// Only four times the rewards for 3 keys uses up the advertisement; 4 keys were the full
    /// price. The mode is read from its exact name or its number, so "2" works like "GoldenGhoul",
    /// but "goldenGhoul" in lower case doesn't.
    /// </summary>
    [Theory]
    [InlineData("GoldenGhoul", 4, 3, true)]
    [InlineData("2", 4, 3, true)]
    [InlineData("GoldenGhoul", 4, 4, false)]
    [InlineData("GoldenGhoul", 3, 3, false)]
    [InlineData("goldenGhoul", 4, 3, false)]
    [InlineData("BorderBlockade", 4, 3, false)]
    public void The_cheaper_price_uses_up_todays_advertisement(string mode, int times, int paid, bool uses)
    {
        var attempt = new EventAttemptPendingStore.PendingEventAttempt
        {
            mode = mode,
            rewardMultiplier = times,
            entryCostAmount = paid,
        };
        Assert.Equal(uses, SpecialDungeonEntryMultiplier.ShouldConsumeDailyAdSlotOnEventClear(attempt));
        // Once today's advertisement is used up, no attempt can use it again, whatever it paid.
        Server.dailyEventModeAdGoldenKeyCount = 1;
        Assert.False(SpecialDungeonEntryMultiplier.ShouldConsumeDailyAdSlotOnEventClear(attempt));
    }

    [Fact]
    public void The_log_says_what_four_times_the_rewards_cost_today()
    {
        List<string> told = [];
        _driver.Log.Told = told.Add;
        // Only the count for root keys is raised, so the two lines differ: GoldenGhoul still costs
        // 3, Stardust already 4.
        Server.dailyEventModeAdRootKeyCount = 1;
        SpecialDungeonEntryMultiplier.LogDailyAdSlotStateForAllSupportedModes();
        Assert.Equal(
            [
                "[SpecialDungeon][X4] mode=GoldenGhoul keyType=goldenKey todayAdCount=0 x4KeyCost=3 slotConsumed=False",
                "[SpecialDungeon][X4] mode=Stardust keyType=rootKey todayAdCount=1 x4KeyCost=4 slotConsumed=True",
            ],
            told
        );
    }
}
