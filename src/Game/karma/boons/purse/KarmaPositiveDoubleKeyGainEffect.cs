public sealed class KarmaPositiveDoubleKeyGainEffect : KarmaPositiveEffect
{
    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        ItemManager items = ItemManager.Instance;
        items.AddKeys(items.Keys);
    }

    public override object[] GetDescriptionArguments() => [2];
}
