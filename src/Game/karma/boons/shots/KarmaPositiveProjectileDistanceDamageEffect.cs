public sealed class KarmaPositiveProjectileDistanceDamageEffect : KarmaPositiveTuningEffect
{
    public float damageBonusPerCell = 0.1f;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.ProjectileDistanceDamageBonusPerCell += sign * damageBonusPerCell;

    public override object[] GetDescriptionArguments() => [Percent(damageBonusPerCell)];
}
