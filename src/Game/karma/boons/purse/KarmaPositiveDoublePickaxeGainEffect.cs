public sealed class KarmaPositiveDoublePickaxeGainEffect : KarmaPositiveEffect
{
    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        ItemManager items = ItemManager.Instance;
        if (items.Pickaxes > 0)
            items.AddPickaxes(items.Pickaxes);
    }

    public override object[] GetDescriptionArguments() => [2];
}
