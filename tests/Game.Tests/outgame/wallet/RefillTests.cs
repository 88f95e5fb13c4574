/*
 * Plays the popup that refills satiety by clicking its buttons, then compares the player's own
 * numbers with those the server reports. The constructor brings each test to 5 satiety and 300
 * gems with both foods added, and Settle waits for the outbound queue to empty, so no earlier
 * message disturbs the test. From there a test calls Open, presses buttons, steps the game on and
 * reads _eaten, which only the popup's callback raises. Trouble on the server has to be set before
 * the press that should meet it.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>On the real server.</summary>
public sealed class RefillTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly ServerAuthorityData _save;
    readonly UserCurrencyManager _purse;
    int _eaten;

    public RefillTests()
    {
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        (_save, _purse) = (_driver.Find<SaveLoadDataManager>().Server, _driver.Find<UserCurrencyManager>());
        _driver.Ask(_ => Task.WhenAll(ShopManager.Instance.Initialize(), _purse.InitializeCurrency()));
        // Leaves 5 satiety, on which the expected results build: 5 + 10 = 15 for four of the
        // buttons, and 5 + 50 = 55 for the preserved food.
        _purse.TrySpendSatietyLocalFirstForRun(45, 0, "event_mode_entry", true, 1, 1);
        foreach (string food in (string[])["preservedFood", "chocolate"])
            ItemManager.Instance.TryAdjustPersistentCurrencyLocalFirst(food, 1, "found", null);
        Settle();
    }

    static SatietyChargePopupUI View => Popups.Get<SatietyChargePopupUI>();
    static bool IsToldAll => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("AdFreeChargeButton", 15, 300)]
    [InlineData("AdChargeButton", 15, 300)]
    [InlineData("GemChargeButton", 15, 270)]
    [InlineData("ChocolateUseButton", 15, 300)]
    [InlineData("PreservedFoodUseButton", 55, 300)]
    public void Each_food_fills_and_whoever_waited_hears_of_it_once(string button, int satiety, int gems)
    {
        SlowAds ads = SlowAds.For(_driver);
        if (button != "AdChargeButton")
            ShopManager.Instance.ApplyMembershipCache(ShopManager.PermanentMembershipExpiry, null, null, null);
        Open();
        Press(button);
        // Both callbacks are still null where the button has shown no ad, so the same steps serve
        // all the cases.
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        Assert.False(View.CloseButton.isPressable);
        _driver.StepUntil(() => _eaten > 0, maxSeconds: 5);
        Assert.False(View.Object.IsActive);
        Settle();
        // Compared only after Settle, so a callback that came a second time in the meantime would
        // show as 2.
        Assert.Equal((1, satiety, gems), (_eaten, _save.satiety, _save.starGem));
        WalletSatietyResponse told = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        Assert.Equal(
            (satiety, gems),
            (told.satiety, (int)_driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries[0].amount)
        );
    }

    [Fact]
    public void Whoever_eats_nothing_is_told_why_and_nobody_walks_on()
    {
        SlowAds ads = SlowAds.For(_driver);
        Open();
        Press("AdChargeButton");
        Press("GemChargeButton");
        Press("CloseButton");
        Assert.True(View.IsOpen);
        ads.Closed?.Invoke();
        Press("AdChargeButton");
        ads.Failed?.Invoke();
        Assert.Equal("The ad couldn't be loaded.", Said);
        _driver.Run(3);
        // One gem less than the price of 30, and only in the local save. The 300 are put back
        // before the line is cut, so the next refusal can't come from a lack of gems.
        _save.starGem = 29;
        Press("GemChargeButton");
        _driver.Run(0.5f);
        Assert.Equal("You don't have enough star gems.", Said);
        (_save.starGem, _driver.Server.IsCut) = (300, true);
        _driver.Run(3);
        Press("GemChargeButton");
        _driver.StepUntil(() => View.GemChargeButton.isPressable, maxSeconds: 60);
        Assert.Equal(
            ("Your food couldn't be refilled. Please try again.", 5, 300),
            (Said, _save.satiety, _save.starGem)
        );
        Press("CloseButton");
        _driver.Run(0.5f);
        Assert.Equal((false, 0), (View.Object.IsActive, _eaten));
    }

    /// <summary>The gems are gone, so he gets what he has paid for, and the server learns of it later.</summary>
    [Fact]
    public void Gems_that_were_taken_fill_also_when_the_second_answer_stays_away()
    {
        Open();
        // Only the call that adds the satiety loses its answer. The payment goes through, which is
        // why 270 gems are left.
        _driver.Server.Troubled = ["gameWalletAddSatiety"];
        _driver.Server.LostAnswers = 1;
        Press("GemChargeButton");
        _driver.StepUntil(() => _eaten > 0, maxSeconds: 60);
        Assert.Equal((15, 270), (_save.satiety, _save.starGem));
        Settle();
        WalletSatietyResponse told = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        // If the server had counted the repeated fill twice, it would tell 25 satiety instead of
        // 15.
        Assert.Equal(
            (15, 15, 1, false),
            (_save.satiety, told.satiety, told.dailyGemChargeCount, _purse.Refills.IsBegun)
        );
    }

    /// <summary>It may have been eaten.</summary>
    [Fact]
    public void A_chocolate_without_an_answer_goes_before_everything_else()
    {
        Open();
        _driver.Server.LostAnswers = 1;
        _driver.Server.Troubled = ["walletUseChocolate"];
        Press("ChocolateUseButton");
        _driver.StepUntil(() => View.CloseButton.isPressable, maxSeconds: 60);
        _driver.Run(0.5f);
        // It was asked for again, and is eaten by now.
        Assert.Equal((15, false), (_save.satiety, TimedChocolateService.HasPendingRequest));
    }

    static string Said => PopupCanvasManager.Instance.systemMessageUI.Object.GetInChildren<Text>()?.Value ?? "";

    void Open()
    {
        PopupCanvasManager.Instance.OpenSatietyChargePopup(() => _eaten++, 10);
        _driver.Run(0.5f);
    }

    /// <summary>
    /// Finds the button by the name of its public field. If a field is renamed, the strings in the
    /// tests must follow: the compiler doesn't notice, and the lookup gives null and throws here.
    /// </summary>
    void Press(string button) => _driver.Click((Button)typeof(SatietyChargePopupUI).GetField(button).GetValue(View));

    void Settle()
    {
        _driver.FinishSaving();
        _driver.StepUntil(() => IsToldAll, maxSeconds: 60);
        _driver.Run(0.5f);
    }
}
