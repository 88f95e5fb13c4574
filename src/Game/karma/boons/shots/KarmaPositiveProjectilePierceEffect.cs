public sealed class KarmaPositiveProjectilePierceEffect : KarmaPositiveTuningEffect
{
    protected override void Tune(AttributeSystem stats, int way) => stats.ProjectilePierceEnabled = way > 0;

    public override object[] GetDescriptionArguments() => [];
}
