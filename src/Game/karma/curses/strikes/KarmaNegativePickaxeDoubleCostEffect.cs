/// <summary>It takes more pickaxes to break a wall.</summary>
public sealed class KarmaNegativePickaxeDoubleCostEffect : KarmaNegativeEffect
{
    public required int extraCost;

    public override void Apply(Player player)
    {
        ItemManager bag = ItemManager.Instance;
        bag.PickaxeExtraCost += extraCost;
        bag.OnExtraPickaxesAsked += Show;
    }

    public override void CleanUp(Player player)
    {
        ItemManager bag = ItemManager.Instance;
        bag.PickaxeExtraCost -= extraCost;
        bag.OnExtraPickaxesAsked -= Show;
        base.CleanUp(player);
    }

    void Show()
    {
        if (GameManager.Instance.ActivePlayer is { } hero)
            ShowNowAndThen(hero);
    }
}
