/// <summary>
/// Adds extraCost to the bag's surcharge in Apply and subtracts it in CleanUp, so extraCost must
/// stay unchanged between the two.
/// </summary>
public sealed class KarmaNegativePickaxeDoubleCostEffect : KarmaNegativeEffect
{
    public int extraCost = 1;

    public override void Apply(Player player)
    {
        if (ItemManager.Instance is { } bag) bag.PickaxeExtraCost += extraCost;
    }

    public override void CleanUp(Player player)
    {
        if (ItemManager.TryGetInstance(out ItemManager? bag)) bag.PickaxeExtraCost -= extraCost;
        base.CleanUp(player);
    }
}
