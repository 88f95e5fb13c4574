using System.Collections.Frozen;

namespace OutGame.Platform;

public static class PlatformEngagementDiagnostics
{
    static readonly FrozenSet<string> _known = FrozenSet.Create(
        "signed_out",
        "no_activity",
        "report_failed",
        "player_changed",
        "unavailable",
        "player_unavailable"
    );

    /// <summary>
    /// Leaves only known words in the log. Other errors may contain names, and players send their logs to strangers.
    /// </summary>
    public static string SafeError(string? error) =>
        string.IsNullOrEmpty(error) ? "none"
        : _known.Contains(error) ? error
        : "other";
}
