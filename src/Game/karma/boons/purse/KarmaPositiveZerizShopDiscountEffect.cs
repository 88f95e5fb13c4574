public sealed class KarmaPositiveZerizShopDiscountEffect : KarmaPositiveEffect
{
    public required float additionalDiscountFraction;

    /// <summary>A discount that would make things free counts as none.</summary>
    float Factor => 1 - Math.Clamp(additionalDiscountFraction, 0, 1) is > 0 and var factor ? factor : 1;

    public override void Begin(WorkingCard card) => card.TuneRun(run => run.ZerizShopKarmaPriceMultiplier *= Factor);

    public override object[] GetDescriptionArguments() => [Percent(additionalDiscountFraction)];
}
