/*
 * Lets a player press one random wish after another and checks, by working back from the server's
 * balances, how often each was paid. Play keeps a tally for each wish in _answers over all lives,
 * and Compare turns the missing gems, keys and food and the gained satiety and shards into numbers
 * of purchases. ExpectPaid then holds each number between what the player was told and what he can
 * have caused. Settle must run before the balances are read, since a payment that is still being
 * repeated would change them.
 */
using OutGame.Backend;

/// <summary>
/// A player eats, and buys satiety, keys and shards over a bad line, and the power fails at random moments. He presses
/// until he is told that he got it. In the end he must have exactly what he has paid for, and device and server must
/// count the same.
/// </summary>
sealed class FoodKills(int kills, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Compare takes Plenty as the starting balance and divides the shards in the bag by
    /// ShardsAtOnce: 21 shards are 3 purchases.
    /// </summary>
    const int Plenty = 1_000_000,
        ShardsAtOnce = 7,
        LongestLifeSeconds = 40;

    /// <summary>
    /// Holds an entry for each wish, so Play can index it without a check and can use its Count as
    /// the bound for drawing a wish.
    /// </summary>
    readonly Dictionary<Wish, Answers> _answers = Enum.GetValues<Wish>()
        .ToDictionary(static wish => wish, static _ => new Answers());

    [Trial(
        "--food-kills",
        "cuts the power while a player eats, and buys satiety, keys and shards over a bad line, and checks "
            + "that he has what he paid for"
    )]
    public static int Run(int kills = 5, int seed = 1) => new FoodKills(kills, seed).Try();

    protected override object Figures => new { answers = _answers };

    protected override void Prepare(Content content)
    {
        foreach (Economy economy in EconomiesOf(content))
        {
            foreach (string what in (string[])["StarGem", "goldenKey", "preservedFood", "chocolate"])
                economy.newAccount[what] = Plenty;
            // The refill for gems has a daily amount of its own, which would stop the player long
            // before his gems ran out. Find must meet a rule with the reason "gem", or this line
            // throws.
            economy.gains.Find(static rule => rule.reasons.Contains("gem")).aDay = Plenty;
        }
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        Device.Finish(driver.Find<UserCurrencyManager>().InitializeCurrency());
    }

    protected override void Play(GameDriver driver)
    {
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        Device.CutAt(Chance.Next(1, 60));
        // Declared outside the callback, because a press lasts over many steps and the last one is
        // judged after Use has returned.
        Task<bool>? press = null;
        // This first value isn't counted anywhere: press is null until the callback has drawn a
        // wish.
        Wish wish = Wish.Refill;
        Device.Use(LongestLifeSeconds, () =>
        {
            if (press is { IsCompleted: false })
                return;
            // Has to come before the next wish is drawn, or the success would be booked on the
            // wrong one.
            if (press is { IsCompletedSuccessfully: true, Result: true })
                _answers[wish].Told++;
            // The cast relies on the enum's values running from 0 without a gap.
            wish = (Wish)Chance.Next(_answers.Count);
            _answers[wish].Pressed++;
            BadLine.Trouble(driver.Server, Chance, lost: 3, cut: 10);
            press = Press(purse, wish);
        });
        // The callback looks at a press in the step after it has ended, so one that ended last is
        // still unjudged here. End also learns whether the power is on.
        if (press is { IsCompletedSuccessfully: true, Result: true })
            _answers[wish].End(Device.HasPower);
        // The server may have sold the shards already, though he wasn't told yet.
        else if (wish == Wish.Shards && press is { IsCompleted: false })
            _answers[wish].Unsure++;
    }

    protected override void Compare(GameDriver driver)
    {
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        Settle(driver, purse);
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
        int gems = Device.Balance("StarGem");
        WalletSatietyResponse satiety = driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        int shards = Device.InBag("stone_shard");
        WalletPersistentStateResponse food = driver.Ask(ct =>
            FirebaseHttpClient.Instance.GetAsync<WalletPersistentStateResponse>("walletGetPersistentState", ct)
        );
        StaminaRules rules = UserCurrencyManager.Rules.stamina;
        GainRule refill = SatietyRefills.ForGems;
        // Nothing here spends satiety, so what exceeds the first amount was eaten or bought. With
        // 100 at first, 50 eaten and refills of 60, a satiety of 270 means (270 - 100 - 50) / 60 =
        // 2 refills.
        int chocolates = Plenty - food.chocolate,
            preserved = Plenty - food.preservedFood,
            eaten = SatietyRefills.ForPreservedFood.gives * preserved + rules.ofChocolate * chocolates,
            refills = (satiety.satiety - rules.atFirst - eaten) / refill.gives,
            keys = Plenty - satiety.goldenKey;
        // A shard costs one gem, so shards are subtracted as they are. Two refills at 30 gems and
        // 14 shards must leave 74 gems less than Plenty.
        Wrong.Expect(
            gems == Plenty - refills * refill.price - shards,
            $"{Plenty - gems} gems were paid for {refills} refills and {shards} shards"
        );
        Wrong.Expect(
            (purse.StarGem, purse.Satiety, purse.GoldenKey) == (gems, satiety.satiety, satiety.goldenKey),
            $"the device has {purse.StarGem} gems, {purse.Satiety} satiety and {purse.GoldenKey} keys, and the "
                + $"server {gems}, {satiety.satiety} and {satiety.goldenKey}"
        );
        // A request that is repeated before its answer has come counts as the same one. Only refills and chocolate may
        // count for each press.
        ExpectPaid(Wish.Refill, refills, _answers[Wish.Refill].Pressed);
        ExpectPaid(Wish.Key, keys, _answers[Wish.Key].Most);
        ExpectPaid(Wish.Shards, shards / ShardsAtOnce, _answers[Wish.Shards].Most);
        ExpectPaid(Wish.Chocolate, chocolates, _answers[Wish.Chocolate].Pressed);
        // Preserved food is eaten at once, but that may not have reached the disk when the power failed.
        Wrong.Expect(
            preserved > 0 && preserved <= _answers[Wish.PreservedFood].Pressed,
            $"{preserved} preserved foods are gone after {_answers[Wish.PreservedFood].Pressed} presses"
        );
    }

    /// <summary>
    /// Starts the wish and gives true when the player is told that he got it. Preserved food is the
    /// last arm: it is taken and eaten on the device within the call, so its task is already
    /// complete, and satiety is added only if the food could be taken.
    /// </summary>
    static Task<bool> Press(UserCurrencyManager purse, Wish wish) =>
        wish switch
        {
            Wish.Refill => purse.TryGemChargeSatietyWithServerAsync(
                SatietyRefills.ForGems.price,
                SatietyRefills.ForGems.gives,
                showLoading: false
            ),
            Wish.Key => purse.TrySpendKeyWithServerAsync("golden_key", 1, showLoading: false),
            Wish.Shards => purse.PurchaseShopItemSecureAsync("StoneShard", ShardsAtOnce),
            Wish.Chocolate => TimedChocolateService.UseAsync(1, null, discard: false),
            _ => Task.FromResult(
                ItemManager.Instance.TryAdjustPersistentCurrencyLocalFirst(
                    "preservedFood",
                    -1,
                    "satiety_charge_popup_use",
                    null
                ) && purse.TryAddSatietyLocalFirst(SatietyRefills.ForPreservedFood.gives, SatietyRefills.PreservedFood)
            ),
        };

    /// <summary>Waits as long as a game repeats a payment.</summary>
    void Settle(GameDriver driver, UserCurrencyManager purse)
    {
        // Each round saves, asks for the satiety and moves the wall clock on by a minute, so that
        // repeats which wait for a later time come due without playing twelve minutes step by
        // step.
        const int Minutes = 12;
        for (int minute = 0; minute < Minutes; minute++)
        {
            driver.FinishSaving();
            driver.Ask(_ => purse.RefreshSatietyFromCloudAsync(showLoading: false));
            Wall.Begin += TimeSpan.FromMinutes(1);
            driver.Run(1);
        }
        // If a refill were still open or the server didn't know everything, the sums in Compare
        // could change while they are read.
        Wrong.Expect(!purse.Refills.IsBegun && ServerView.KnowsAll, "something still waits for the server");
    }

    /// <summary>
    /// With 3 told and at most 5 possible, 3, 4 or 5 payments pass. Fewer means that a confirmed
    /// purchase was lost, more that one was paid again. Unsure appears in the message and doesn't
    /// widen the range.
    /// </summary>
    void ExpectPaid(Wish wish, int paid, int most) =>
        Wrong.Expect(
            paid >= _answers[wish].Told && paid <= most,
            $"{wish}: {_answers[wish].Told} were told, {_answers[wish].Unsure} more may have been, and {paid} are paid"
        );

    /// <summary>
    /// The values are drawn as numbers, and each needs an arm in Press; one without an arm would be
    /// taken for preserved food.
    /// </summary>
    enum Wish
    {
        Refill,
        Key,
        Shards,
        Chocolate,
        PreservedFood,
    }
}
