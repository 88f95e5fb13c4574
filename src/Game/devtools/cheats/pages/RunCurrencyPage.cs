/// <summary>Gold, keys and pickaxes of this run, and what Hazel's counter takes.</summary>
public sealed class RunCurrencyPage : CheatPage
{
    public override CheatCategory Category => CheatCategory.RunCurrency;

    /// <summary>In a run, and in the karma shop between two of them.</summary>
    static bool IsKarmaPointsCheatAvailable =>
        CheatManager.IsRunActiveForCheat() || SaveLoadDataManager.InstanceOrNone is { IsInitialized: true } && GameManager.InstanceOrNone?.CurrentRoom?.roomData?.roomType == RoomType.KarmaShop;

    public override void Write(CheatPanel panel)
    {
        bool isInRun = CheatManager.IsRunActiveForCheat();
        panel.Note("cheat.run_currency.about");
        if (!isInRun) panel.Note("cheat.run_currency.needs_run");
        panel.IsLocked = !isInRun;
        Add(panel.Grants("cheat.gold", CheatManager.CurrencyGrantSteps), static (bag, amount) => bag.gold = Sum(bag.gold, amount));
        Add(panel.Grants("cheat.keys", CheatManager.CurrencyGrantSteps), static (bag, amount) => bag.keys = Sum(bag.keys, amount));
        Add(panel.Grants("cheat.pickaxes", CheatManager.CurrencyGrantSteps), static (bag, amount) => bag.pickaxes = Sum(bag.pickaxes, amount));
        panel.IsLocked = !IsKarmaPointsCheatAvailable;
        if (panel.Grants("cheat.karma_points", CheatManager.CurrencyGrantSteps) is > 0 and var points) KarmaManager.InstanceOrNone?.AddKarmaShopPointsDirect(points, save: true, emitEvent: true);
    }

    static void Add(int amount, Action<SaveLoadDataManager.InventoryRuntime, int> into)
    {
        if (amount <= 0 || SaveLoadDataManager.InstanceOrNone is not { } save) return;
        into(save.Runtime.inventory, amount);
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    static int Sum(int had, int more) => (int)Math.Clamp((long)had + more, 0, int.MaxValue);
}
