public sealed class KarmaPositiveDoubleKeyGainEffect : KarmaPositiveGiftEffect
{
    public override object[] GetDescriptionArguments() => [2];

    protected override void Give(Player hero)
    {
        ItemManager items = ItemManager.Instance;
        items.AddKeys(items.Keys);
    }
}
