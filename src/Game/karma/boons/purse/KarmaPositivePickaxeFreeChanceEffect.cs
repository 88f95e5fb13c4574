public sealed class KarmaPositivePickaxeFreeChanceEffect : KarmaPositiveEffect
{
    public float freeChance = 0.3f;

    public override void Apply(Player player)
    {
        if (ItemManager.Instance is { } items)
            items.PickaxeFreeChance += freeChance;
    }

    public override void CleanUp(Player player)
    {
        if (ItemManager.InstanceOrNone is { } items)
            items.PickaxeFreeChance -= freeChance;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(freeChance)];
}
