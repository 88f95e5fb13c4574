/// <summary>Each wall takes more pickaxes than it should.</summary>
public sealed class KarmaNegativePickaxeDoubleCostEffect : KarmaNegativeEffect
{
    public int extraCost = 1;

    public override void Apply(Player player)
    {
        if (ItemManager.Instance is not { } bag)
            return;
        bag.PickaxeExtraCost += extraCost;
        bag.OnExtraPickaxesAsked += Show;
    }

    public override void CleanUp(Player player)
    {
        if (ItemManager.TryGetInstance(out ItemManager? bag))
        {
            bag.PickaxeExtraCost -= extraCost;
            bag.OnExtraPickaxesAsked -= Show;
        }
        base.CleanUp(player);
    }

    void Show()
    {
        if (GameManager.InstanceOrNone?.ActivePlayer is { } hero)
            ShowNowAndThen(hero);
    }
}
