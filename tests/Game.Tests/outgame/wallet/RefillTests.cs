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
        Task entry = GuestEntry.SignInAsync();
        _driver.StepUntil(() => entry.IsCompleted, maxSeconds: 5);
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        (_save, _purse) = (_driver.Find<SaveLoadDataManager>().Server, _driver.Find<UserCurrencyManager>());
        _driver.Ask(async _ => { await _purse.InitializeCurrency(); return true; });
        _purse.TrySpendSatietyLocalFirstForRun(45, 0, "event_mode_entry", true, 1, 1);
        foreach (string food in (string[])["preservedFood", "chocolate"]) ItemManager.Instance!.TryAdjustPersistentCurrencyLocalFirst(food, 1, "found", null); // Every scene has one.
        Settle();
    }

    static SatietyChargePopupUI View => Popups.Get<SatietyChargePopupUI>();
    static bool IsToldAll => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count == 0;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("AdFreeChargeButton", 15, 300)]
    [InlineData("AdChargeButton", 15, 300)]
    [InlineData("GemChargeButton", 15, 270)]
    [InlineData("ChocolateUseButton", 15, 300)]
    [InlineData("PreservedFoodUseButton", 55, 300)]
    public void Each_food_fills_and_whoever_waited_hears_of_it_once(string button, int satiety, int gems)
    {
        var ads = new SlowAds();
        if (button == "AdChargeButton") Game.Current.Add<IRewardedAds>(ads);
        Open();
        Press(button);
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        Assert.False(View.CloseButton!.isPressable); // The layout has it.
        _driver.StepUntil(() => _eaten > 0, maxSeconds: 5);
        Assert.False(View.Object.IsActive);
        Settle();
        Assert.Equal((1, satiety, gems), (_eaten, _save.satiety, _save.starGem));
        WalletSatietyResponse told = _driver.Ask(BackendClients.Wallet.GetSatietyAsync);
        Assert.Equal((satiety, gems), (told.satiety, (int)_driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries![0].amount)); // It tells all.
    }

    void Open()
    {
        PopupCanvasManager.Instance!.OpenSatietyChargePopup(() => _eaten++, 10); // The scene has one.
        _driver.Run(0.5f);
    }

    void Press(string button) => _driver.Click((Button)typeof(SatietyChargePopupUI).GetField(button)!.GetValue(View)!); // Named above.

    void Settle()
    {
        _driver.FinishSaving();
        _driver.StepUntil(() => IsToldAll, maxSeconds: 60);
        _driver.Run(0.5f);
    }
}
