/// <summary>Time runs faster for blessings: they help sooner, and what they give ends sooner.</summary>
public sealed class KarmaPositiveCosmicClockEffect : KarmaPositiveEffect
{
    public required float timeAccelerationPercent;

    public override void Begin(WorkingCard card)
    {
        // Only the newest scale counts, so it contains the clocks that run already.
        float all = KarmaManager
            .Instance.Cards.Working<KarmaPositiveCosmicClockEffect>()
            .Sum(clock => clock.timeAccelerationPercent);
        card.Listen(
            () => BlessingTimeHelper.SetTimeScale(card, 1 + all),
            () => BlessingTimeHelper.ReleaseTimeScale(card)
        );
    }

    public override object[] GetDescriptionArguments() => [Percent(timeAccelerationPercent)];

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        check.That(timeAccelerationPercent >= 0, timeAccelerationPercent);
    }
}
