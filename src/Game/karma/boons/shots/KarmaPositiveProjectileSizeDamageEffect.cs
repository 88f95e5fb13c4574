public sealed class KarmaPositiveProjectileSizeDamageEffect : KarmaPositiveTuningEffect
{
    public float scaleBonus = 0.3f,
        damageBonus = 0.2f;

    protected override void Tune(AttributeSystem stats, int sign)
    {
        stats.ProjectileScaleBonus += sign * scaleBonus;
        stats.ProjectileScaleDamageBonus += sign * damageBonus;
    }

    public override object[] GetDescriptionArguments() => [Percent(scaleBonus), Percent(damageBonus)];
}
