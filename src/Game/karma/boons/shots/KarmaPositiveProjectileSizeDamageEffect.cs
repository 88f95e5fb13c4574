public sealed class KarmaPositiveProjectileSizeDamageEffect : KarmaPositiveTuningEffect
{
    public required float scaleBonus,
        damageBonus;

    protected override void Tune(AttributeSystem stats, int sign)
    {
        stats.ProjectileScaleBonus += sign * scaleBonus;
        stats.ProjectileScaleDamageBonus += sign * damageBonus;
    }

    public override object[] GetDescriptionArguments() => [Percent(scaleBonus), Percent(damageBonus)];
}
