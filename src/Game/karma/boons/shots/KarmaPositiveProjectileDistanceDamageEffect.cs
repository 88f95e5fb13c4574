public sealed class KarmaPositiveProjectileDistanceDamageEffect : KarmaPositiveTuningEffect
{
    public required float damageBonusPerCell;

    protected override void Tune(HeroTuning tuning) =>
        tuning.ProjectileDistanceDamageBonusPerCell += damageBonusPerCell;

    public override object[] GetDescriptionArguments() => [Percent(damageBonusPerCell)];
}
