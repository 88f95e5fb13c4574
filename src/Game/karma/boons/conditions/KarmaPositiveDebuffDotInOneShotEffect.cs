/// <summary>What burns or bleeds may hurt all at once.</summary>
public sealed class KarmaPositiveDebuffDotInOneShotEffect : KarmaPositiveTuningEffect
{
    public float chance = 1;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.DebuffDotInOneShotChance = Math.Clamp(stats.DebuffDotInOneShotChance + sign * chance, 0, 1);

    public override object[] GetDescriptionArguments() => [];
}
