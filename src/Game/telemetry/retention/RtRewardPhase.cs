namespace OutGame.Analytics;

/// <summary>How far a player has come with a reward.</summary>
public static class RtRewardPhase
{
    public const string Available = "available";
    public const string Viewed = "viewed";
    public const string ClaimStarted = "claim_started";
    public const string Confirmed = "confirmed";
    public const string Rejected = "rejected";

    public static IReadOnlyList<string> All { get; } = [Available, Viewed, ClaimStarted, Confirmed, Rejected];
}
