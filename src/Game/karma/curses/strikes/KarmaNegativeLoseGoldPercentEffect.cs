public sealed class KarmaNegativeLoseGoldPercentEffect : KarmaNegativeLossEffect
{
    public required float lossPercent;

    public override object[] GetDescriptionArguments() => [Percent(lossPercent)];

    protected override void Take(Player player)
    {
        ItemManager bag = ItemManager.Instance;
        bag.AddGold(-(int)MathF.Round(bag.Gold * lossPercent));
    }
}
