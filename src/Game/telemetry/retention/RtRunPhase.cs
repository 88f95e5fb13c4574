/*
 * Names the steps of a run as fixed texts. Death, Abandon and Clear are written just as in
 * RtRunResult.
 */
namespace OutGame.Analytics;

/// <summary>What happens to a run.</summary>
public static class RtRunPhase
{
    public const string Start = "start";
    public const string Resume = "resume";
    public const string Death = "death";
    public const string Abandon = "abandon";
    public const string Clear = "clear";

    public static IReadOnlyList<string> All { get; } = [Start, Resume, Death, Abandon, Clear];
}
