/// <summary>Time runs faster for blessings: they help sooner, and what they give ends sooner.</summary>
public sealed class KarmaPositiveCosmicClockEffect : KarmaPositiveEffect
{
    public required float timeAccelerationPercent;

    /// <summary>Adds to the clocks that run already, or a weaker one would slow them down.</summary>
    public override void Apply(Player player)
    {
        float others = KarmaManager
            .Instance.Cards.Working<KarmaPositiveCosmicClockEffect>()
            .Where(clock => clock != this)
            .Sum(clock => clock.timeAccelerationPercent);
        BlessingTimeHelper.SetTimeScale(this, 1 + others + timeAccelerationPercent);
    }

    public override void CleanUp(Player player)
    {
        BlessingTimeHelper.ReleaseTimeScale(this);
        base.CleanUp(player);
    }

    public override object[] GetDescriptionArguments() => [Percent(timeAccelerationPercent)];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(timeAccelerationPercent >= 0, timeAccelerationPercent);
    }
}
