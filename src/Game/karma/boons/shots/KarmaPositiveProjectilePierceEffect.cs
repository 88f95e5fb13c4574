public sealed class KarmaPositiveProjectilePierceEffect : KarmaPositiveTuningEffect
{
    protected override void Tune(HeroTuning tuning) => tuning.ProjectilePierceEnabled = true;
}
