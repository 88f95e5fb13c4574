/// <summary>
/// Lets projectiles gain damage with each cell of distance. Cards sum: two of 0.05 give 0.1 more a
/// cell.
/// </summary>
public sealed class KarmaPositiveProjectileDistanceDamageEffect : KarmaPositiveTuningEffect
{
    public required float damageBonusPerCell;

    public override object[] GetDescriptionArguments() => [Percent(damageBonusPerCell)];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Bullet;

    protected override void Tune(HeroTuning tuning) =>
        tuning.ProjectileDistanceDamageBonusPerCell += damageBonusPerCell;
}
