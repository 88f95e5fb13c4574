using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>The popup that refills satiety, on the real server, half an hour before the day ends.</summary>
public sealed class RefillTests : IDisposable
{
    /// <summary>
    /// The satiety that is left to the player at first. Every food leads from there beyond the maximum.
    /// </summary>
    const int Left = 45;

    readonly WallClock _wall = new(new(2026, 1, 1, 14, 30, 0, TimeSpan.Zero));
    readonly GameDriver _driver;
    readonly ServerAuthorityData _save;
    readonly UserCurrencyManager _purse;
    readonly int _gems;

    /// <summary>How often the popup has told that the player has eaten and can go on.</summary>
    int _eaten;

    public RefillTests()
    {
        _driver = GameDriver.Start("ground", language: "en", server: new OwnServer(_wall), wallClock: _wall);
        _wall.Game = _driver.Game;
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _save = _driver.Find<SaveLoadDataManager>().Server;
        _purse = _driver.Find<UserCurrencyManager>();
        _driver.Ask(_ => Task.WhenAll(ShopManager.Instance.Initialize(), _purse.InitializeCurrency()));
        _gems = _save.starGem;
        _purse.TrySpendSatietyLocalFirstForRun(_save.satiety - Left, 0, "event_mode_entry", true, 1, 1);
        foreach (string food in (string[])["preservedFood", "chocolate"])
            ItemManager.Instance.TryAdjustPersistentCurrencyLocalFirst(food, 1, "found", null);
        Settle();
    }

    static SatietyChargePopupUI View => Popups.Get<SatietyChargePopupUI>();

    public void Dispose() => _driver.Dispose();

    /// <summary>Members watch no advertisement.</summary>
    public static TheoryData<string, bool> Foods =>
        [
            .. from type in typeof(RefillFood).Assembly.GetTypes()
            where !type.IsAbstract && type.IsAssignableTo(typeof(RefillFood))
            from isMember in new[] { false, true }
            select (type.Name, isMember),
        ];

    [Theory]
    [MemberData(nameof(Foods))]
    public void Each_food_fills_and_whoever_waited_hears_of_it_once(string name, bool isMember)
    {
        SlowAds ads = SlowAds.For(_driver);
        if (isMember)
            ShopManager.Instance.ApplyMembershipCache(ShopManager.PermanentMembershipExpiry, null, null, null);
        Open();
        List<RefillFood> foods = [];
        View.Object.GetAllInChildren(foods);
        RefillFood food = foods.Single(food => food.GetType().Name == name);
        int satiety = Left + food.Gives,
            gems = food is GemFood ? _gems - SatietyRefills.ForGems.price : _gems,
            stock = food.Left;
        List<int> seen = [];
        _purse.OnSatietyChanged += seen.Add;
        _driver.Click(food.Buttons.Single(static button => button.IsActive));
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        Assert.False(View.CloseButton.isPressable);
        _driver.StepUntil(() => _eaten > 0, maxSeconds: 5);
        Assert.False(View.Object.IsActive);
        Settle();
        Assert.Equal((1, satiety, gems, stock - 1), (_eaten, _save.satiety, _save.starGem, food.Left));
        // The maximum would only stop a food that `SatietyRefills.IsRefill` doesn't know.
        Assert.All(seen, points => Assert.True(points == Left || points == satiety, $"{points}"));
        WalletSatietyResponse told = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        Assert.Equal((satiety, gems), (told.satiety, _driver.Balance("StarGem")));
    }

    [Fact]
    public void The_time_until_the_pot_is_full_again_runs()
    {
        Assert.True(_purse.Refills.TryFillForAd(1));
        Settle();
        Open();
        string before = View.AdCountLabel.Value;
        Assert.StartsWith("Refills in 29 m", before);
        _driver.Run(2);
        Assert.NotEqual(before, View.AdCountLabel.Value);
    }

    /// <summary>A full player has no point that grows, so the game doesn't ask the server for the next one.</summary>
    [Fact]
    public void Whoever_is_full_at_midnight_finds_the_pot_full_again_too()
    {
        Assert.True(
            _purse.Refills.TryFillForAd(1) && SatietyRefills.TryEatPreservedFood(1, "satiety_charge_popup_use")
        );
        Settle();
        Open();
        Assert.False(View.AdChargeButton.isPressable);
        _wall.Begin += TimeSpan.FromMinutes(30);
        _driver.StepUntil(() => View.AdChargeButton.isPressable, maxSeconds: 65);
    }

    [Fact]
    public void A_pot_that_was_emptied_yesterday_without_a_line_is_full_today()
    {
        _driver.Server.IsCut = true;
        Assert.True(_purse.Refills.TryFillForAd(1));
        Settle(isTold: false);
        _wall.Begin += TimeSpan.FromMinutes(30);
        _driver.Server.IsCut = false;
        Settle();
        Assert.True(_driver.Ask(_ => _purse.Stamina.Read()));
        Assert.Equal(1, _purse.Refills.AdsLeft);
    }

    /// <summary>Gems seemed to be on their way, but there are none.</summary>
    [Fact]
    public void Whoever_waits_for_gems_that_never_come_is_led_to_the_shop()
    {
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(_gems - 1, "test")));
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["walletGetBalances"] = """{"ok":false,"error":{"code":"INTERNAL"}}""",
        };
        _driver.Ask(static _ => RewardSettlement.RequestRefresh(RewardSettlement.Domain.Wallet));
        Assert.True(RewardSettlement.HasPendingSettlement("StarGem"));
        _driver.Server.Instead = null;
        Open();
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 10);
        Assert.Equal(("You don't have enough star gems.", Left), (_driver.Message, _save.satiety));
    }

    [Fact]
    public void An_ad_that_isnt_watched_to_its_end_fills_nothing()
    {
        SlowAds ads = SlowAds.For(_driver);
        Open();
        _driver.Click(View.AdChargeButton);
        // Nothing else can be pressed while it runs.
        _driver.Click(View.GemChargeButton);
        _driver.Click(View.CloseButton);
        Assert.True(View.IsOpen);
        ads.Closed?.Invoke();
        _driver.Click(View.AdChargeButton);
        ads.Failed?.Invoke();
        Assert.Equal("The ad couldn't be loaded.", _driver.Message);
        _driver.Run(3);
        AssertNothingEaten();
    }

    [Fact]
    public void Too_few_gems_fill_nothing()
    {
        Open();
        _save.starGem = SatietyRefills.ForGems.price - 1;
        _driver.Click(View.GemChargeButton);
        _driver.Run(0.5f);
        Assert.Equal("You don't have enough star gems.", _driver.Message);
        _save.starGem = _gems;
        AssertNothingEaten();
    }

    [Fact]
    public void Without_a_line_gems_fill_nothing_and_stay()
    {
        Open();
        _driver.Server.IsCut = true;
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => View.GemChargeButton.isPressable, maxSeconds: 60);
        Assert.Equal("Your food couldn't be refilled. Please try again.", _driver.Message);
        AssertNothingEaten();
    }

    /// <summary>The gems are paid, so the player gets the food, and the server learns of it later.</summary>
    [Fact]
    public void Gems_that_were_taken_fill_also_when_the_second_answer_stays_away()
    {
        Open();
        _driver.Server.Troubled = ["gameWalletAddSatiety"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => _eaten > 0, maxSeconds: 60);
        int filled = Left + SatietyRefills.ForGems.gives;
        Assert.Equal((filled, _gems - SatietyRefills.ForGems.price), (_save.satiety, _save.starGem));
        Settle();
        WalletSatietyResponse told = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        Assert.Equal(
            (filled, filled, 1, false),
            (_save.satiety, told.satiety, told.dailyGemChargeCount, _purse.Refills.IsBegun)
        );
    }

    /// <summary>The server has taken the gems, and the player sees that he has fewer once he gets the food.</summary>
    [Fact]
    public void Gems_that_were_taken_without_an_answer_are_gone_when_the_next_press_fills()
    {
        Open();
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => View.GemChargeButton.isPressable, maxSeconds: 60);
        Assert.Equal((Left, 0), (_save.satiety, _eaten));
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => _eaten > 0, maxSeconds: 10);
        Settle();
        Assert.Equal(
            (Left + SatietyRefills.ForGems.gives, _gems - SatietyRefills.ForGems.price),
            (_save.satiety, _save.starGem)
        );
    }

    /// <summary>
    /// The answer to his payment was lost, and he has closed the game. Today he may buy as often as ever.
    /// </summary>
    [Fact]
    public void What_was_bought_yesterday_and_comes_today_uses_up_no_refill_of_today()
    {
        int most = _purse.Refills.GemsLeft;
        Open();
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => View.GemChargeButton.isPressable, maxSeconds: 60);
        Assert.True(_purse.Refills.IsBegun);
        _wall.Begin += TimeSpan.FromMinutes(30);
        _driver.Ask(_ => _purse.Stamina.Read());
        _driver.StepUntil(() => !_purse.Refills.IsBegun, maxSeconds: 10);
        Assert.Equal(most, _purse.Refills.GemsLeft);
    }

    /// <summary>The answer was lost, and another screen has read the purse since.</summary>
    [Fact]
    public void Whose_last_gems_are_paid_gets_his_meal_by_the_next_press()
    {
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(_gems - SatietyRefills.ForGems.price, "test")));
        Open();
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        _driver.Server.LostAnswers = 1;
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 20);
        _driver.Ask(_ => _purse.SyncBalancesAsync(silent: true));
        Assert.Equal(0, _save.starGem);
        _driver.Run(1);
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => _eaten > 0, maxSeconds: 5);
        Assert.Equal(Left + SatietyRefills.ForGems.gives, _save.satiety);
    }

    /// <summary>He had no line when he first pressed, so nothing was paid, and another try brings nothing.</summary>
    [Fact]
    public void Whoever_has_spent_his_gems_elsewhere_since_reads_that_he_has_too_few()
    {
        Open();
        _driver.Server.IsCut = true;
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 20);
        _driver.Server.IsCut = false;
        _driver.Run(5);
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(_gems - 1, "test")));
        _driver.Click(View.GemChargeButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 10);
        Assert.Equal("You don't have enough star gems.", _driver.Message);
    }

    /// <summary>The server had counted it as eaten, and says so when it is asked once more.</summary>
    [Fact]
    public void A_chocolate_whose_answer_was_lost_leads_on_all_the_same()
    {
        Open();
        _driver.Server.LostAnswers = 1;
        _driver.Server.Troubled = ["walletUseChocolate"];
        _driver.Click(View.ChocolateUseButton);
        _driver.StepUntil(() => _eaten > 0 || _driver.Message.Length > 0, maxSeconds: 60);
        Assert.Equal(
            ("", Left + UserCurrencyManager.Rules.stamina.ofChocolate, false),
            (_driver.Message, _save.satiety, TimedChocolateService.HasPendingRequest)
        );
    }

    /// <summary>Told that it had failed again, he would press once more and eat a second one.</summary>
    [Fact]
    public void Who_tries_again_for_a_chocolate_eats_one_and_reads_no_failure()
    {
        Open();
        int chocolates = _save.chocolate;
        _driver.Server.IsCut = true;
        _driver.Click(View.ChocolateUseButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 2);
        _driver.Run(5);
        _driver.Server.IsCut = false;
        _driver.Click(View.ChocolateUseButton);
        _driver.Run(1);
        Assert.Equal(
            ("", Left + UserCurrencyManager.Rules.stamina.ofChocolate, chocolates - 1),
            (_driver.Message, _save.satiety, _save.chocolate)
        );
    }

    /// <summary>It is asked for again by itself, and on a bad line that may take long.</summary>
    [Fact]
    public void A_chocolate_without_an_answer_locks_nobody_in()
    {
        Game.Of<KeyValueStore>()
            .SetText(
                $"TimedChocolate.Pending.{AuthRuntimeContext.Uid}",
                """{"count":1,"mode":"auto","batchId":"","idempotencyKey":"k"}"""
            );
        _driver.Server.Troubled = ["walletUseChocolate"];
        _driver.Server.DelaySeconds = 15;
        Open();
        Assert.Equal(
            (true, false, false),
            (TimedChocolateService.IsBusy, View.ChocolateUseButton?.isPressable, View.GemChargeButton.isPressable)
        );
        AssertNothingEaten();
    }

    /// <summary>The server tells what is left on a new day, and until then nobody knows when the pot is full.</summary>
    [Fact]
    public void Without_a_line_the_pot_promises_no_second_day_after_midnight()
    {
        Assert.True(_purse.Refills.TryFillForAd(1));
        Settle();
        Open();
        _driver.Server.IsCut = true;
        _wall.Begin += TimeSpan.FromMinutes(30);
        _driver.Run(2);
        Assert.Equal("Contacting the server...", View.AdCountLabel.Value);
    }

    void Open()
    {
        PopupCanvasManager.Instance.OpenSatietyChargePopup(() => _eaten++, 10);
        _driver.Run(0.5f);
    }

    /// <summary>The player closes the popup, and isn't led on to where he wanted to go.</summary>
    void AssertNothingEaten()
    {
        Assert.Equal((Left, _gems), (_save.satiety, _save.starGem));
        _driver.Click(View.CloseButton);
        _driver.Run(0.5f);
        Assert.Equal((false, 0), (View.Object.IsActive, _eaten));
    }

    void Settle(bool isTold = true)
    {
        _driver.FinishSaving();
        if (isTold)
            _driver.TellAll();
        _driver.Run(0.5f);
    }
}
