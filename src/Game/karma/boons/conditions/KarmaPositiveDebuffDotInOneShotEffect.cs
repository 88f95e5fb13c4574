/// <summary>Burns and wounds, which hurt again and again, may do all their damage at once.</summary>
public sealed class KarmaPositiveDebuffDotInOneShotEffect : KarmaPositiveTuningEffect
{
    public required float chance;

    protected override void Tune(AttributeSystem stats, int sign) =>
        stats.DebuffDotInOneShotChance = Math.Clamp(stats.DebuffDotInOneShotChance + sign * chance, 0, 1);
}
