public sealed class KarmaPositiveDoublePickaxeGainEffect : KarmaPositiveEffect
{
    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        ItemManager items = ItemManager.Instance;
        items.AddPickaxes(items.Pickaxes);
    }

    public override object[] GetDescriptionArguments() => [2];
}
