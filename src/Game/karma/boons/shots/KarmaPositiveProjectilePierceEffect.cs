public sealed class KarmaPositiveProjectilePierceEffect : KarmaPositiveTuningEffect
{
    protected override void Tune(AttributeSystem stats, int sign) => stats.ProjectilePierceEnabled = sign > 0;
}
