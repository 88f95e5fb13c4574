/// <summary>It takes more pickaxes to break a wall.</summary>
public sealed class KarmaNegativePickaxeDoubleCostEffect : KarmaNegativeEffect
{
    public required int extraCost;

    public override void Begin(WorkingCard card)
    {
        // Adds to the run's value instead of setting it, so that other additions to it are kept.
        card.TuneRun(run => run.PickaxeExtraCost += extraCost);
        ItemManager bag = ItemManager.Instance;
        // This listener only shows the card; the price itself rises through the tuned value above.
        card.Listen(() => bag.OnExtraPickaxesAsked += Show, () => bag.OnExtraPickaxesAsked -= Show);

        void Show() => card.ShowNowAndThen(card.Hero);
    }
}
