namespace OutGame.Analytics;

/// <summary>How far its taking has come.</summary>
public static class RtRewardPhase
{
    public const string Available = "available";
    public const string Viewed = "viewed";
    public const string ClaimStarted = "claim_started";
    public const string Confirmed = "confirmed";
    public const string Rejected = "rejected";

    public static IReadOnlyList<string> All { get; } = [Available, Viewed, ClaimStarted, Confirmed, Rejected];
}
