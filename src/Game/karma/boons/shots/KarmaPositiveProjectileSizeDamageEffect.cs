public sealed class KarmaPositiveProjectileSizeDamageEffect : KarmaPositiveTuningEffect
{
    public float scaleBonus = 0.3f,
        damageBonus = 0.2f;

    protected override void Tune(AttributeSystem stats, int way)
    {
        stats.ProjectileScaleBonus += way * scaleBonus;
        stats.ProjectileScaleDamageBonus += way * damageBonus;
    }

    public override object[] GetDescriptionArguments() => [Percent(scaleBonus), Percent(damageBonus)];
}
