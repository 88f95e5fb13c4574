/// <summary>Takes all pickaxes at once, and gives something else for them.</summary>
public abstract class KarmaPositiveConvertPickaxesEffectBase : KarmaPositiveGiftEffect
{
    protected abstract int LeastPickaxes { get; }

    protected override bool IsWorthIt => ItemManager.Instance.Pickaxes >= LeastPickaxes;

    protected override void Give(Player hero)
    {
        ItemManager items = ItemManager.Instance;
        int pickaxes = items.Pickaxes;
        // A damaged save may hold less than none, and the player would pay for those.
        if (pickaxes < 1)
            return;
        items.AddPickaxes(-pickaxes);
        Pay(items, pickaxes);
    }

    protected abstract void Pay(ItemManager items, int pickaxes);
}
