/// <summary>Gives gold, keys and pickaxes for this run, and karma points for Hazel's shop.</summary>
public sealed class RunCurrencyPage : CheatPage
{
    public override CheatCategory Category => CheatCategory.RunCurrency;

    /// <summary>In a run, and in the karma shop between two of them.</summary>
    static bool IsKarmaPointsCheatAvailable =>
        CheatManager.IsRunActiveForCheat() || GameManager.Instance.CurrentRoom?.Type == RoomType.KarmaShop;

    public override void Write(CheatPanel panel)
    {
        bool isInRun = CheatManager.IsRunActiveForCheat();
        panel.Note("cheat.run_currency.about");
        if (!isInRun)
            panel.Note("cheat.run_currency.needs_run");
        // Locks the three run items outside a run; their buttons are still drawn.
        panel.IsLocked = !isInRun;
        Give(panel.Grants("cheat.gold", CheatManager.CurrencyGrantSteps), static (bag, amount) => bag.AddGold(amount));
        Give(panel.Grants("cheat.keys", CheatManager.CurrencyGrantSteps), static (bag, amount) => bag.AddKeys(amount));
        Give(panel.Grants("cheat.pickaxes", CheatManager.CurrencyGrantSteps), static (bag, amount) =>
            bag.AddPickaxes(amount)
        );
        // Replaces the lock set above instead of adding to it, because karma points may also be
        // given in the karma shop, where no run needs to be active.
        panel.IsLocked = !IsKarmaPointsCheatAvailable;
        if (panel.Grants("cheat.karma_points", CheatManager.CurrencyGrantSteps) is > 0 and var points)
            KarmaManager.Instance.AddKarmaShopPointsDirect(points, save: true, emitEvent: true);
    }

    static void Give(int amount, Action<ItemManager, int> into)
    {
        // Give is called on each pass, also when nothing was pressed. Leaving here at zero keeps
        // those passes from writing a save.
        if (amount <= 0)
            return;
        // The amount is added first, so that the immediate checkpoint after it contains the gift.
        into(ItemManager.Instance, amount);
        SaveLoadDataManager.Instance.SaveRuntimeCheckpointAtGateway(immediate: true);
    }
}
