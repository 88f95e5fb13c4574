namespace OutGame.Analytics;

/// <summary>What stands in a player's way besides the price.</summary>
public static class RtRestriction
{
    public const string None = "none";
    public const string MaxLevel = "max_level";
    public const string Locked = "locked";
    public const string DailyLimit = "daily_limit";
    public const string ResetWait = "reset_wait";

    public static IReadOnlyList<string> All { get; } = [None, MaxLevel, Locked, DailyLimit, ResetWait];
}
