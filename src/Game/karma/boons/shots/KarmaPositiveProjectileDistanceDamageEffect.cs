public sealed class KarmaPositiveProjectileDistanceDamageEffect : KarmaPositiveTuningEffect
{
    public required float damageBonusPerCell;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.ProjectileDistanceDamageBonusPerCell += sign * damageBonusPerCell;

    public override object[] GetDescriptionArguments() => [Percent(damageBonusPerCell)];
}
