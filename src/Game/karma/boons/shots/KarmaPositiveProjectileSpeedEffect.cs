/// <summary>
/// Multiplies the run's projectile speed by 1 plus the bonus, which is held between 0 and 1: 0.25
/// gives 1.25, and nothing gives more than double.
/// </summary>
public sealed class KarmaPositiveProjectileSpeedEffect : KarmaPositiveEffect
{
    public required float bonusPercent;

    public override bool IncludeInTutorialKarmaOfferPool() => true;

    public override void Begin(WorkingCard card) =>
        card.TuneRun(run => run.PlayerProjectileSpeedMultiplier *= 1 + Math.Clamp(bonusPercent, 0, 1));

    public override object[] GetDescriptionArguments() => [Percent(bonusPercent)];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Bullet;
}
