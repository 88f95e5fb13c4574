/*
 * Gives the words for the "action.phase" field, which RtAllowlist takes from All; no order of
 * phases is enforced here.
 */
namespace OutGame.Analytics;

/// <summary>How far something that a player wants has come.</summary>
public static class RtActionPhase
{
    public const string Attempt = "attempt";
    public const string LocalBlocked = "local_blocked";
    public const string LocalApplied = "local_applied";
    public const string Pending = "pending";
    public const string Confirmed = "confirmed";
    public const string Rejected = "rejected";
    public const string Cancelled = "cancelled";
    public const string Timeout = "timeout";

    /// <summary>
    /// A phase left out of this list would be coerced to "unknown", even though its constant
    /// compiles.
    /// </summary>
    public static IReadOnlyList<string> All { get; } =
    [Attempt, LocalBlocked, LocalApplied, Pending, Confirmed, Rejected, Cancelled, Timeout];
}
