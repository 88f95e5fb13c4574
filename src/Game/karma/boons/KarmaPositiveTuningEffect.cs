/// <summary>Changes numbers that attacks, charges, conditions and summons read.</summary>
public abstract class KarmaPositiveTuningEffect : KarmaPositiveEffect
{
    public sealed override void Begin(WorkingCard card) => card.TuneHero(Tune);

    /// <summary>Called again whenever another source changes its part, so it must do nothing else.</summary>
    protected abstract void Tune(HeroTuning tuning);
}
