/*
 * Gives each cause of a refusal a fixed text, and lists them all in All. These are plain strings,
 * so the compiler doesn't notice when a text from another class, such as RtLockReason, is passed
 * instead.
 */
namespace OutGame.Analytics;

/// <summary>Why something that a player wanted was refused.</summary>
public static class RtReason
{
    public const string Insufficient = "insufficient";
    /// <summary>
    /// MaxLevel, Locked and DailyLimit have the same texts as in RtRestriction, but are separate
    /// constants: changing one here leaves the other as it was.
    /// </summary>
    public const string MaxLevel = "max_level";
    public const string Locked = "locked";
    public const string DailyLimit = "daily_limit";
    public const string Cooldown = "cooldown";
    public const string Busy = "busy";
    public const string NotReady = "not_ready";
    public const string NetworkError = "network_error";
    public const string NetworkTimeout = "network_timeout";
    public const string ServerRejected = "server_rejected";
    public const string ServerError = "server_error";
    public const string Cancelled = "cancelled";
    public const string Unknown = "unknown";

    public static IReadOnlyList<string> All { get; } =
    [
        Insufficient,
        MaxLevel,
        Locked,
        DailyLimit,
        Cooldown,
        Busy,
        NotReady,
        NetworkError,
        NetworkTimeout,
        ServerRejected,
        ServerError,
        Cancelled,
        Unknown,
    ];
}
