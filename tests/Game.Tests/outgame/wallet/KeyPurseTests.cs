/*
 * Checks that the count of keys shown in the game agrees with the server's: over midnight, for the
 * different kinds of keys, and when an old answer arrives after newer spending. Each test starts a
 * game of its own, reads or spends keys through the purse, and lets game time pass until the
 * answers are in. The last test holds one answer back, spends keys meanwhile, and compares the
 * purse with a fresh reading from the server.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class KeyPurseTests
{
    /// <summary>
    /// Names of server functions, constant so that they can stand in InlineData and in the switch
    /// of the last test.
    /// </summary>
    const string Entry = "gameRunBeginPaidEventEntry",
        Refund = "gameRunRefundPaidEventEntry",
        Sweep = "gameEventSweep",
        Fight = "gameBorderBlockadeBeginRun";

    /// <summary>The days begin at midnight in Korea.</summary>
    [Fact]
    public void Whoever_plays_over_midnight_sees_the_keys_of_the_new_day()
    {
        // 14:59 UTC is 23:59 in Korea, one minute before the keys of the next day.
        var clock = new WallClock(new(2026, 3, 2, 14, 59, 0, TimeSpan.Zero));
        using GameDriver driver = GameDriver.Start("ground", wallClock: clock);
        clock.Game = driver.Game;
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(_ => purse.RefreshKeysFromCloudAsync(showLoading: false));
        Assert.True(driver.Ask(_ => purse.TrySpendKeyWithServerAsync("golden_key", 2, showLoading: false)));
        driver.Run(3);
        Assert.Equal(1, purse.GoldenKey);
        // Nobody asks for the keys here, so the game must notice midnight by itself. Less than a
        // minute is left, and 65 seconds leave a little room.
        driver.StepUntil(() => purse.GoldenKey == UserCurrencyManager.Rules.dailyKeys["goldenKey"], 65);
    }

    /// <summary>Answers and the save have a field for each kind, so none may be forgotten or mixed up.</summary>
    [Fact]
    public void Each_kind_of_keys_is_told_spent_and_replaced_by_an_advertisement()
    {
        // Taken from the list of account items, so a new kind of key is tested without a change
        // here.
        AccountItem[] keys = [.. AccountItems.In(ItemPlace.Keys)];
        Content content = SteadyContent.Read();
        Economy rules = content.Get<Economy>(Economy.ResourceName);
        // Without daily keys nothing but this test changes the counts.
        rules.dailyKeys.Clear();
        // Each kind starts with another number, 2, 3, 4 and so on, so two fields that were mixed
        // up give a wrong count.
        for (int i = 0; i < keys.Length; i++)
            rules.newAccount[keys[i].Name] = i + 2;
        using GameDriver driver = GameDriver.Start("ground", server: new OwnServer(content: content));
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(_ => purse.Keys.Read());
        for (int i = 0; i < keys.Length; i++)
        {
            ItemIDType key = keys[i].Item;
            Assert.Equal((i + 2, 0), (Count(i), purse.AdEntries.CountOf(key)));
            Assert.True(driver.Ask(_ => purse.Keys.Spend(key, 1)));
            Assert.True(driver.Ask(_ => purse.AdEntries.Use(key, showLoading: false)));
            // Of i + 2 keys one is spent. The entry by advertisement raises its own count and
            // takes no key.
            Assert.Equal((i + 1, 1), (Count(i), purse.AdEntries.CountOf(key)));
        }
        // Answers about satiety tell them, too.
        foreach (AccountItem key in keys)
            key.Count!(SaveLoadDataManager.Instance.Server) = 0; // The save counts all keys.
        driver.Ask(_ => purse.Stamina.Read());
        // All counts were set to zero, so the numbers 1, 2, 3 and so on can only have come from
        // the answer about satiety.
        Assert.Equal(Enumerable.Range(1, keys.Length), Enumerable.Range(0, keys.Length).Select(Count));

        int Count(int key) => ItemManager.Instance.GetItemCount(keys[key].Item);
    }

    /// <summary>He would see keys that are gone, and be refused at the door.</summary>
    [Theory]
    [InlineData(Entry)]
    [InlineData(Refund)]
    [InlineData(Sweep)]
    [InlineData(Fight)]
    public void Keys_that_were_spent_do_not_come_back_with_a_late_answer(string function)
    {
        using var raid = new RaidGame();
        GameDriver driver = raid.Driver;
        EventAttemptPendingStore.PendingEventAttempt paid = EventAttemptPendingStore.GetOrCreateV2BeginIntent(
            $"{GameModeType.GoldenGhoul}",
            level: 1,
            rewardMultiplier: 1,
            "goldenKey",
            1,
            entryViaDailyAdSlot: false
        );
        // An entry can be refunded once it was begun, and that must be done before the line is
        // troubled.
        if (function == Refund)
            driver.Ask(_ => EventAttemptPendingStore.TryBeginV2Async(paid));
        // The sweep is answered with fixed counts of three, which are too old as soon as a key is
        // spent below.
        driver.Server.Instead = new Dictionary<string, string>
        {
            [Sweep] = """{"ok":true,"data":{"ok":true,"goldenKey":3,"dimensionKey":3}}""",
        };
        driver.Server.Troubled = [function];
        driver.Server.DelaySeconds = 3;
        // Started but not waited for, because the keys have to be spent while its answer is under
        // way.
        Task late = function switch
        {
            Entry => Game.Own<ModeEntryFlow>().Enter(new(new() { mode = GameModeType.GoldenGhoul }, Level: 1)),
            Refund => EventAttemptPendingStore.TryRefundV2Async(paid.attemptId, ""),
            Sweep => ModeSweep.Request(GameModeType.GoldenGhoul, 1, 1, CancellationToken.None),
            _ => RaidGame.Raid.PrepareRunAsync(
                RaidGame.Season.eventId,
                BorderBlockadeDifficulty.Easy,
                [PlayerType.Warrior],
                practice: false,
                CancellationToken.None
            ),
        };
        // One second of the delay of three has passed: the request is out and its answer is still
        // to come.
        driver.Run(1);
        foreach (ItemIDType key in (ItemIDType[])[ItemIDType.GoldenKey, ItemIDType.DimensionKey])
            Assert.True(driver.Ask(_ => ModeGame.Purse.Keys.Spend(key, 1)));
        driver.StepUntil(() => late.IsCompletedSuccessfully, 10);
        driver.Run(1);
        WalletKeyResponse left = driver.Ask(BackendClients.Wallet.GetKeysAsync);
        // The four functions take or return different numbers of keys, so the purse is compared
        // with the server instead of fixed numbers.
        Assert.Equal((left.goldenKey, left.dimensionKey), (ModeGame.Purse.GoldenKey, ModeGame.Purse.DimensionKey));
    }
}
