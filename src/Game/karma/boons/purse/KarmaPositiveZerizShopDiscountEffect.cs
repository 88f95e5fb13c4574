public sealed class KarmaPositiveZerizShopDiscountEffect : KarmaPositiveEffect
{
    public required float additionalDiscountFraction;

    /// <summary>A discount that would make things free counts as none.</summary>
    float Factor => 1 - Math.Clamp(additionalDiscountFraction, 0, 1) is > 0 and var factor ? factor : 1;

    public override void Apply(Player player)
    {
        KarmaManager.Instance.ZerizShopKarmaPriceMultiplier *= Factor;
    }

    public override void CleanUp(Player player)
    {
        KarmaManager.Instance.ZerizShopKarmaPriceMultiplier /= Factor;
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(additionalDiscountFraction)];
}
