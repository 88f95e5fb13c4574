public sealed class KarmaPositiveGrantGoldMultiplierEffect : KarmaPositiveGiftEffect
{
    public required float multiplier;

    public override object[] GetDescriptionArguments() => [Percent(multiplier - 1)];

    protected override void Give(Player hero)
    {
        ItemManager items = ItemManager.Instance;
        int extra = (int)MathF.Round((multiplier - 1) * items.Gold);
        if (extra > 0)
            items.AddGold(extra);
    }
}
