public sealed class KarmaPositiveDoublePickaxeGainEffect : KarmaPositiveGiftEffect
{
    protected override void Give(Player hero)
    {
        ItemManager items = ItemManager.Instance;
        items.AddPickaxes(items.Pickaxes);
    }

    public override object[] GetDescriptionArguments() => [2];
}
