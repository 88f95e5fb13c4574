public sealed class KarmaPositiveGrantGoldMultiplierEffect : KarmaPositiveEffect
{
    public required float multiplier;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        ItemManager items = ItemManager.Instance;
        int extra = (int)MathF.Round((multiplier - 1) * items.Gold);
        if (extra > 0)
            items.AddGold(extra);
    }

    public override object[] GetDescriptionArguments() => [Percent(multiplier - 1)];
}
