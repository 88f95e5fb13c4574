public sealed class KarmaPositiveDoubleKeyGainEffect : KarmaPositiveGiftEffect
{
    protected override void Give(Player hero)
    {
        ItemManager items = ItemManager.Instance;
        items.AddKeys(items.Keys);
    }

    public override object[] GetDescriptionArguments() => [2];
}
