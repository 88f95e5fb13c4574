/*
 * Buys the boost through its popup and follows the gems, the daily counts and the messages shown
 * to the player. The constructor signs in with a purse before it opens the popup, and notes the
 * gems at that moment, against which later balances are measured. Tests slow the server, lose its
 * answers or spend gems behind the client's back, then press a button and let time run until the
 * answer is in.
 */
using Xunit;

/// <summary>The popup that sells the boost, with the real server.</summary>
public sealed class BoostPopupTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly UserCurrencyManager _purse;
    readonly BoostPopup _popup;
    readonly int _gemsAtFirst;

    public BoostPopupTests()
    {
        _driver.SignInWithPurse();
        _purse = _driver.Find<UserCurrencyManager>();
        _gemsAtFirst = _purse.StarGem;
        PopupCanvasManager.Instance.OpenBoostPopup();
        _popup = Popups.Get<BoostPopup>();
        _driver.Run(0.5f);
    }

    static int Price => UserCurrencyManager.Rules.speedBoostPrice;
    static string BoughtToday => ActionSpeedBoostManager.GetGemDailyUseCountText();
    static string WatchedToday => ActionSpeedBoostManager.GetAdDailyUseCountText();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Two_quick_taps_pay_once()
    {
        // The delay keeps the first payment under way when the second tap comes.
        _driver.Server.DelaySeconds = 0.5;
        _popup.GemChargeButton.Press();
        // Both ways to buy are locked during a payment, the free one too.
        Assert.False(_popup.GemChargeButton.isPressable || _popup.AdFreeChargeButton.isPressable);
        _popup.GemChargeButton.Press();
        _driver.Run(3);
        Assert.Equal((_gemsAtFirst - Price, "1/4"), (_purse.StarGem, BoughtToday));
        Assert.True(ActionSpeedBoostManager.IsAtFullDuration());
        // The payment is over, but a boost at its full duration can't be lengthened, so the button
        // stays locked.
        Assert.False(_popup.GemChargeButton.isPressable);
        Assert.Equal("Boosted: 10:00 left", _popup.about.Value);
    }

    [Fact]
    public void What_was_paid_and_cannot_begin_begins_later()
    {
        _driver.Server.DelaySeconds = 0.5;
        _popup.GemChargeButton.Press();
        _driver.Run(0.1f);
        // Started while the gems are still being paid, so the boost is already full when the paid
        // one is due. The payment counts at once, but its boost is owed.
        Assert.True(ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Ad));
        _driver.Run(3);
        Assert.Equal((_gemsAtFirst - Price, "1/4"), (_purse.StarGem, BoughtToday));
        SaveLoadDataManager.Instance.ActiveRun.runInProgress = true;
        // The first boost lasts 600 seconds, so 700 are enough to see it run out. Finding nearly
        // 600 again two seconds later shows that the owed one has begun.
        _driver.StepUntil(() => ActionSpeedBoostManager.GetRemainingSeconds() < 1, maxSeconds: 700);
        _driver.Run(2);
        Assert.InRange(ActionSpeedBoostManager.GetRemainingSeconds(), 590, 600);
    }

    [Fact]
    public void A_member_gets_it_without_an_ad()
    {
        Assert.False(_popup.AdChargeButton.IsActive);
        Assert.True(_popup.AdFreeChargeButton.IsActive);
        _driver.Click(_popup.AdFreeChargeButton);
        // The button without an ad uses up one of the two daily turns for ads.
        Assert.Equal("1/2", WatchedToday);
        Assert.True(ActionSpeedBoostManager.IsBoostActive());
    }

    [Fact]
    public void Everybody_else_is_offered_an_ad_until_the_boost_is_full()
    {
        // Closed before the ads are swapped and opened again afterwards, so that the popup chooses
        // its buttons under the new conditions.
        _popup.Close();
        _driver.Run(0.5f);
        SlowAds.For(_driver);
        _popup.Open();
        _driver.Run(0.5f);
        Assert.False(_popup.AdFreeChargeButton.IsActive);
        Assert.True(_popup.AdChargeButton is { IsActive: true, isPressable: true });
        // Activated past the popup, whose button must lock at once, without any time running.
        Assert.True(ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Ad));
        Assert.False(_popup.AdChargeButton.isPressable);
    }

    [Fact]
    public void Somebody_with_too_few_gems_pays_nothing()
    {
        _driver.Find<SaveLoadDataManager>().Server.starGem = Price - 1;
        // Forces the button on, so that the press gets as far as the purchase and the refusal
        // doesn't rest on a locked button alone.
        _popup.GemChargeButton.isPressable = true;
        _popup.GemChargeButton.Press();
        _driver.Run(1);
        Assert.Equal((Price - 1, "0/4"), (_purse.StarGem, BoughtToday));
    }

    /// <summary>Another try would bring nothing.</summary>
    [Fact]
    public void Whoever_waits_for_gems_that_never_come_is_led_to_the_shop()
    {
        // Leaves a single gem, too few for the boost, before the client is made to forget its
        // balances.
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(_gemsAtFirst - 1, "test")));
        _driver.ForgetBalances();
        _driver.Click(_popup.GemChargeButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 10);
        Assert.Equal(("You don't have enough star gems.", "0/4"), (_driver.Message, BoughtToday));
    }

    /// <summary>
    /// His gems were spent on another device, or the answer was lost after the server had taken the last ones.
    /// </summary>
    [Theory]
    [InlineData(false, "You don't have enough star gems.")]
    [InlineData(true, "The server isn't answering. Press again: you'll only pay once.")]
    public void Whoever_pays_in_vain_reads_why(bool isLost, string told)
    {
        if (isLost)
        {
            // Leaves exactly one price. The server takes it with the next payment, whose answer is
            // then lost, so the client can't tell success from failure.
            Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(_gemsAtFirst - Price, "test")));
            _driver.Server.LostAnswers = 1;
        }
        else
            _driver.SpendElsewhere(_gemsAtFirst);
        _driver.Click(_popup.GemChargeButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 20);
        Assert.Equal(told, _driver.Message);
        _driver.Run(1);
        // Pressed again after a lost answer, it completes the payment already made: the purse
        // stays at 0 and one use is counted. With the gems spent elsewhere it is refused once
        // more.
        _driver.Click(_popup.GemChargeButton);
        _driver.Run(1);
        Assert.Equal((0, isLost ? "1/4" : "0/4"), (_purse.StarGem, BoughtToday));
    }
}
