/*
 * Names the turns that a visit can take as fixed texts, gathered in All. Two of them, OwnerBound
 * and OwnerCleared, concern the account rather than what is on the screen.
 */
namespace OutGame.Analytics;

/// <summary>What happens to a visit.</summary>
public static class RtVisitPhase
{
    public const string ColdStart = "cold_start";
    public const string Foreground = "foreground";
    public const string Background = "background";
    public const string Camp = "camp";
    public const string Play = "play";
    public const string OwnerBound = "owner_bound";
    public const string OwnerCleared = "owner_cleared";

    public static IReadOnlyList<string> All { get; } =
    [ColdStart, Foreground, Background, Camp, Play, OwnerBound, OwnerCleared];
}
