/// <summary>What the hero throws flies more slowly.</summary>
public sealed class KarmaNegativeProjectileSpeedEffect : KarmaNegativeStatEffect
{
    const float Slowest = 0.1f;

    public required float reductionPercent;

    float Factor => Math.Clamp(1 - reductionPercent, 0, 1) is > 0 and var left ? left : Slowest;

    /// <summary>Who throws nothing wouldn't know what he pays, and pay nothing.</summary>
    public override bool IsAvailableForPlayerType(PlayerType playerType) =>
        BlessingOffers.Has(playerType, BlessSourceTag.Bullet);

    public override void Begin(WorkingCard card) => card.TuneRun(run => run.PlayerProjectileSpeedMultiplier *= Factor);

    public override object[] GetDescriptionArguments() => [Percent(reductionPercent)];
}
