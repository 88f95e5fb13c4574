using Engine;

/// <summary>
/// In the camp of the real game: H makes the player hungry and puts a little food into his bag, B leads home from any
/// run, and M switches advertisements on or off.
/// </summary>
public sealed class HungryTryout : Tryout
{
    const int SatietyLeft = 4;
    const string FoodReason = "found";

    bool _hasAds;

    protected override void Created()
    {
        On("hungry", Key.H, GrowHungry);
        On("home", Key.B, static () =>
            GameManager.Instance.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true)
        );
        On("ads", Key.M, ToggleAds);
    }

    static void GrowHungry()
    {
        UserCurrencyManager purse = UserCurrencyManager.Instance;
        // Spent as if on a special mode, so that the server counts the same.
        purse.Runs.TryPay(Math.Max(0, purse.Satiety - SatietyLeft), hero: 0, "event_mode_entry", isSpecialMode: true);
        foreach (ItemIDType food in (ItemIDType[])[ItemIDType.Chocolate, ItemIDType.PreservedFood])
            Game.Own<FoundThings>().Give(food, 1, FoodReason, name: null);
    }

    void ToggleAds()
    {
        _hasAds = !_hasAds;
        PurseScreen.SetAds(_hasAds);
    }
}
