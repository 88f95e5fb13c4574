/// <summary>
/// Adds to both the chance of a duplicate summon and its performance, so cards sum in both. The
/// description tells only the chance.
/// </summary>
public sealed class KarmaPositiveSummonDuplicateEffect : KarmaPositiveTuningEffect
{
    public required float duplicateChance,
        duplicatePerformance;

    public override object[] GetDescriptionArguments() => [Percent(duplicateChance)];

    protected override BlessSourceTag Strengthens => BlessSourceTag.Summon;

    protected override void Tune(HeroTuning tuning)
    {
        tuning.SummonDuplicateChance += duplicateChance;
        tuning.SummonDuplicatePerformance += duplicatePerformance;
    }
}
