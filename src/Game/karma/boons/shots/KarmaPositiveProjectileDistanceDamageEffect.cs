public sealed class KarmaPositiveProjectileDistanceDamageEffect : KarmaPositiveTuningEffect
{
    public float damageBonusPerCell = 0.1f;

    protected override void Tune(AttributeSystem stats, int way) =>
        stats.ProjectileDistanceDamageBonusPerCell += way * damageBonusPerCell;

    public override object[] GetDescriptionArguments() => [Percent(damageBonusPerCell)];
}
