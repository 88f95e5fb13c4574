/*
 * Try gives both contents ample stocks, starts a server of its own and lets one device live kills
 * + 1 lives. Each life but the last presses at random until it ends, with a power cut set for a
 * random moment, and the last one waits for what is still owed and compares. The three counters,
 * indexed by the kind of payment, go on from life to life and bound what the server may have
 * taken. Try has to set them and the device before the first life begins.
 */
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody eats, and pays for satiety, for keys and for shards on a line that loses, delays and doubles, and the power
/// goes at random moments. He presses until he is told that he has it. In the end he must have what he paid for, no
/// more and no less, and both sides must count the same.
/// </summary>
sealed class FoodKills(int kills, int seed)
{
    /// <summary>
    /// Plenty is both the stock he starts with and what Compare subtracts a balance from to learn
    /// what was spent. Full is the satiety Compare takes as his start. Kinds has to match the cases
    /// in Press and the indices in Compare.
    /// </summary>
    const int Plenty = 1_000_000,
        Full = 50,
        LongestLife = 40,
        Kinds = 5;

    readonly Findings _wrong = new();
    /// <summary>
    /// The device draws from it too, so one more draw anywhere changes all that follows for the
    /// same seed.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    Device _device;
    /// <summary>
    /// A press is counted when it begins, and as told when it ended with true while he had power.
    /// It is unsure when it succeeded without power, or when it is a purchase still under way at
    /// the end of a life. One that failed stays in _pressed alone.
    /// </summary>
    int[] _pressed,
        _told,
        _unsure;

    [Trial(
        "--food-kills",
        "cuts the power while somebody eats, and pays for satiety, keys and shards over a bad line, and looks "
            + "whether he has what he paid for"
    )]
    public static int Run(int kills = 5, int seed = 1) => new FoodKills(kills, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        // The server reads its own content and the game the shared one, so both need the same
        // stocks, or the two sides would start from different numbers.
        foreach (
            Economy economy in (Economy[])
                [
                    content.Get<Economy>(Economy.ResourceName),
                    GameDriver.SharedContent.Get<Economy>(Economy.ResourceName),
                ]
        )
        {
            foreach (string what in (string[])["StarGem", "goldenKey", "preservedFood", "chocolate"])
                economy.newAccount[what] = Plenty;
            economy.gains.Find(static rule => rule.reasons.Contains("gem")).aDay = Plenty;
        }
        using var server = new OwnServer(_wall, content);
        _device = new Device(_chance, _wall, server);
        _pressed = new int[Kinds];
        _told = new int[Kinds];
        _unsure = new int[Kinds];
        // With 5 kills, lives 0 to 4 have their power cut and life 5 settles and compares.
        for (int life = 0; life <= kills; life++)
            _device.Live("dim", life + 1, driver => Live(driver, life));
        Trials.Tell(
            new
            {
                kills,
                pressed = _pressed,
                told = _told,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count == 0 ? 0 : 1;
    }

    void Live(GameDriver driver, int life)
    {
        _device.Enter();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        // The purse is ready before the cut is set, so the cut falls among the presses and not
        // into the start.
        _device.Finish(purse.InitializeCurrency());
        if (life == kills)
        {
            Settle(driver, purse);
            Compare(driver, purse);
            return;
        }
        _device.CutAt(_chance.Next(1, 60));
        Task<bool>? press = null;
        int kind = 0;
        _device.Use(LongestLife, () =>
        {
            if (press is { IsCompleted: false })
                return;
            // The result of the last press goes to its own kind, so this has to come before the
            // next kind is drawn.
            if (press is { IsCompletedSuccessfully: true, Result: true })
                _told[kind]++;
            kind = _chance.Next(Kinds);
            _pressed[kind]++;
            BadLine.Trouble(driver.Server, _chance, lost: 3, cut: 10);
            press = Press(purse, kind);
        });
        // Without power he doesn't see it any more.
        if (press is { IsCompletedSuccessfully: true, Result: true })
            (_device.HasPower ? _told : _unsure)[kind]++;
        // What he has bought is counted before he is told.
        else if (kind == 2 && press is { IsCompleted: false })
            _unsure[kind]++;
    }

    /// <summary>
    /// By Compare's sums a refill takes 30 gems for 10 satiety, a purchase takes 7 gems for 7
    /// shards, and a chocolate gives 10 satiety. The last kind is decided on the device: satiety is
    /// added only if the food could be taken, and the task is complete at once.
    /// </summary>
    static Task<bool> Press(UserCurrencyManager purse, int kind) =>
        kind switch
        {
            0 => purse.TryGemChargeSatietyWithServerAsync(30, 10, showLoading: false),
            1 => purse.TrySpendKeyWithServerAsync("golden_key", 1, showLoading: false),
            2 => purse.PurchaseShopItemSecureAsync("StoneShard", 7),
            3 => TimedChocolateService.UseAsync(1, null, discard: false),
            _ => Task.FromResult(
                ItemManager.Instance.TryAdjustPersistentCurrencyLocalFirst(
                    "preservedFood",
                    -1,
                    "satiety_charge_popup_use",
                    null
                ) && purse.TryAddSatietyLocalFirst(50, SatietyRefills.PreservedFood)
            ),
        };

    /// <summary>A payment is waited for that long.</summary>
    void Settle(GameDriver driver, UserCurrencyManager purse)
    {
        // Each pass saves, asks the server and then moves the wall clock on by a minute while the
        // game runs for one second, so waits measured on that clock pass in a few steps.
        const int Minutes = 12;
        for (int minute = 0; minute < Minutes; minute++)
        {
            driver.FinishSaving();
            driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
            _wall.Begin += TimeSpan.FromMinutes(1);
            driver.Run(1);
        }
        _wrong.Expect(!purse.Refills.IsBegun && Device.HasToldAll, "something still waits for the server");
    }

    /// <summary>
    /// The server's numbers are checked against each other, then against the device, then against
    /// the presses. With 4 keys told and 1 unsure, it may have taken 4 to 6.
    /// </summary>
    void Compare(GameDriver driver, UserCurrencyManager purse)
    {
        // The device takes over the server's balances first, as they must be equal below.
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
        int gems = _device.Balance("StarGem");
        WalletSatietyResponse satiety = driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        // Without an entry for the shards he has none.
        int shards = driver
            .Ask(ct => FirebaseHttpClient.Instance.GetAsync<InventoryResponse>("inventoryGetInventory", ct))
            .entries.Find(entry => entry.itemId == "stone_shard")
            ?.count
            ?? 0;
        WalletPersistentStateResponse food = driver.Ask(ct =>
            FirebaseHttpClient.Instance.GetAsync<WalletPersistentStateResponse>("walletGetPersistentState", ct)
        );
        // Refills aren't counted anywhere and follow from satiety. After 2 preserved foods, 3
        // chocolates and 1 refill he has 50 + 100 + 30 + 10 = 190, and (190 - 50 - 100) / 10 - 3
        // gives 1.
        int chocolates = Plenty - food.chocolate,
            preserved = Plenty - food.preservedFood,
            refills = (satiety.satiety - Full - 50 * preserved) / 10 - chocolates,
            keys = Plenty - satiety.goldenKey;
        // One refill and 14 shards must have taken 44 gems. Satiety that was paid for and never
        // came shows here too, as too few refills for the gems.
        _wrong.Expect(
            gems == Plenty - refills * 30 - shards,
            $"{Plenty - gems} gems were paid for {refills} refills and {shards} shards"
        );
        _wrong.Expect(
            (purse.StarGem, purse.Satiety, purse.GoldenKey) == (gems, satiety.satiety, satiety.goldenKey),
            $"the device has {purse.StarGem} gems, {purse.Satiety} satiety and {purse.GoldenKey} keys, and the "
                + $"server {gems}, {satiety.satiety} and {satiety.goldenKey}"
        );
        // What is asked for again before it was answered is the same wish. Only satiety may have come meanwhile.
        foreach (
            (string what, int kind, int got, int most) in (ReadOnlySpan<(string, int, int, int)>)
                [
                    ("refills", 0, refills, _pressed[0]),
                    ("keys", 1, keys, _told[1] + _unsure[1] + 1),
                    ("purchases", 2, shards / 7, _told[2] + _unsure[2] + 1),
                    ("chocolates", 3, chocolates, _pressed[3]),
                ]
        )
            _wrong.Expect(
                got >= _told[kind] && got <= most,
                $"{_told[kind]} {what} were told, {_unsure[kind]} more may have been, and {got} are paid"
            );
        // Eaten at once, it may not have been on the disk when the power went.
        _wrong.Expect(
            preserved > 0 && preserved <= _pressed[4],
            $"{preserved} preserved foods are gone after {_pressed[4]} presses"
        );
    }
}
