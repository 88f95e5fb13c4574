/// <summary>
/// Switches on piercing for projectiles; a second card would change nothing more.
/// </summary>
public sealed class KarmaPositiveProjectilePierceEffect : KarmaPositiveTuningEffect
{
    protected override BlessSourceTag Strengthens => BlessSourceTag.Bullet;

    protected override void Tune(HeroTuning tuning) => tuning.ProjectilePierceEnabled = true;
}
