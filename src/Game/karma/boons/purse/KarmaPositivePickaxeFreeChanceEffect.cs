public sealed class KarmaPositivePickaxeFreeChanceEffect : KarmaPositiveEffect
{
    public float freeChance = 0.3f;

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
