public sealed class KarmaNegativeLoseGoldPercentEffect : KarmaNegativeLossEffect
{
    public float lossPercent = 0.5f;

    public override object[] GetDescriptionArguments() => [Percent(lossPercent)];

    protected override void Take(Player player)
    {
        if (ItemManager.Instance is { } bag)
            bag.AddGold(-Math.Max(0, (int)MathF.Round(bag.Gold * lossPercent)));
    }
}
