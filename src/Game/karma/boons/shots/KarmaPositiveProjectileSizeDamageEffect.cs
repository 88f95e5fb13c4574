/// <summary>
/// Raises two tuning values for the hero's shots, their scale and the damage bonus tied to it,
/// adding to whatever other sources put there.
/// </summary>
public sealed class KarmaPositiveProjectileSizeDamageEffect : KarmaPositiveTuningEffect
{
    public required float scaleBonus,
        damageBonus;

    public override object[] GetDescriptionArguments() => [Percent(scaleBonus), Percent(damageBonus)];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Bullet;

    protected override void Tune(HeroTuning tuning)
    {
        tuning.ProjectileScaleBonus += scaleBonus;
        tuning.ProjectileScaleDamageBonus += damageBonus;
    }
}
