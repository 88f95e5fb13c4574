/// <summary>Burns and wounds, which hurt again and again, may do all their damage at once.</summary>
public sealed class KarmaPositiveDebuffDotInOneShotEffect : KarmaPositiveTuningEffect
{
    public required float chance;

    protected override BlessSourceTag Strengthens => BlessSourceTag.Status;

    protected override void Tune(HeroTuning tuning) => tuning.DebuffDotInOneShotChance += chance;
}
