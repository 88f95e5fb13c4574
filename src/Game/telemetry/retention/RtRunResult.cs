/*
 * Names the ends of a run as fixed texts, listed together in All.
 */
namespace OutGame.Analytics;

/// <summary>How a run ended.</summary>
public static class RtRunResult
{
    public const string Death = "death";
    public const string Abandon = "abandon";
    public const string Clear = "clear";
    /// <summary>
    /// Has no counterpart among the phases in RtRunPhase.
    /// </summary>
    public const string Unobserved = "unobserved";

    public static IReadOnlyList<string> All { get; } = [Death, Abandon, Clear, Unobserved];
}
