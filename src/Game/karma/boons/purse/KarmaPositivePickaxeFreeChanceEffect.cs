public sealed class KarmaPositivePickaxeFreeChanceEffect : KarmaPositiveEffect
{
    public required float freeChance;

    public override void Apply(Player player)
    {
        ItemManager.Instance.PickaxeFreeChance += freeChance;
    }

    public override void CleanUp(Player player)
    {
        ItemManager.Instance.PickaxeFreeChance -= freeChance;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(freeChance)];
}
