using OutGame.Backend;
using Xunit;

/// <summary>The popup that sells the boost, with the real server.</summary>
public sealed class BoostPopupTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly UserCurrencyManager _purse;
    readonly BoostPopup _popup;

    public BoostPopupTests()
    {
        _driver.SignInWithPurse();
        _purse = _driver.Find<UserCurrencyManager>();
        PopupCanvasManager.Instance.OpenBoostPopup();
        _popup = Popups.Get<BoostPopup>();
        _driver.Run(0.5f);
    }

    static string Gems => ActionSpeedBoostManager.GetGemDailyUseCountText();
    static string Ads => ActionSpeedBoostManager.GetAdDailyUseCountText();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Two_quick_taps_pay_once()
    {
        _driver.Server.DelaySeconds = 0.5;
        _popup.GemChargeButton.Press();
        Assert.False(_popup.GemChargeButton.isPressable || _popup.AdFreeChargeButton.isPressable);
        _popup.GemChargeButton.Press();
        _driver.Run(3);
        Assert.Equal(
            (210, "1/4", true, false),
            (_purse.StarGem, Gems, ActionSpeedBoostManager.IsAtFullDuration(), _popup.GemChargeButton.isPressable)
        );
        Assert.Equal("Boosted: 10:00 left", _popup.about.Value);
    }

    [Fact]
    public void What_was_paid_and_cannot_begin_begins_later()
    {
        _driver.Server.DelaySeconds = 0.5;
        _popup.GemChargeButton.Press();
        _driver.Run(0.1f);
        Assert.True(ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Ad));
        _driver.Run(3);
        Assert.Equal((210, "1/4"), (_purse.StarGem, Gems));
        SaveLoadDataManager.Instance.ActiveRun.runInProgress = true;
        _driver.StepUntil(() => ActionSpeedBoostManager.GetRemainingSeconds() < 1, maxSeconds: 700);
        _driver.Run(2);
        Assert.InRange(ActionSpeedBoostManager.GetRemainingSeconds(), 590, 600);
    }

    [Fact]
    public void Whoever_is_a_member_watches_nothing_and_whoever_is_poor_pays_nothing()
    {
        Assert.Equal((false, true), (_popup.AdChargeButton.IsActive, _popup.AdFreeChargeButton.IsActive));
        _driver.Click(_popup.AdFreeChargeButton);
        Assert.Equal(("1/2", true), (Ads, ActionSpeedBoostManager.IsBoostActive()));
        _popup.Close();
        _driver.Run(0.5f);
        SlowAds.For(_driver);
        _popup.Open();
        _driver.Run(0.5f);
        Assert.Equal(
            (true, false, false),
            (_popup.AdChargeButton.IsActive, _popup.AdFreeChargeButton.IsActive, _popup.AdChargeButton.isPressable)
        );
        _driver.Find<SaveLoadDataManager>().Server.starGem = 89;
        _popup.GemChargeButton.isPressable = true;
        _popup.GemChargeButton.Press();
        _driver.Run(1);
        Assert.Equal((89, "0/4"), (_purse.StarGem, Gems));
    }

    /// <summary>Another try would bring nothing.</summary>
    [Fact]
    public void Whoever_waits_for_gems_that_never_come_is_led_to_the_shop()
    {
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(299, "test")));
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["walletGetBalances"] = """{"ok":false,"error":{"code":"INTERNAL"}}""",
        };
        _driver.Ask(static _ => RewardSettlement.RequestRefresh(RewardSettlement.Domain.Wallet));
        Assert.True(RewardSettlement.HasPendingSettlement("StarGem"));
        _driver.Server.Instead = null;
        _driver.Click(_popup.GemChargeButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 10);
        Assert.Equal(("You don't have enough star gems.", "0/4"), (_driver.Message, Gems));
    }
}
