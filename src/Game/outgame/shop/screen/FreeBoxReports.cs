/*
 * Turns the steps of a free box, from being seen through the start of a claim to its outcome, into
 * reward reports of one source, where sightings carry the count left and claims carry the caller's
 * uid.
 */
using OutGame.Analytics;

/// <summary>Reports what players do with the free box.</summary>
static class FreeBoxReports
{
    public static void TellSeen(int left)
    {
        // One sighting sends two reports, Available before Viewed, with the same count.
        TellSeen(RtRewardPhase.Available, left);
        TellSeen(RtRewardPhase.Viewed, left);
    }

    /// <summary>
    /// Only sightings are deduplicated by visit; the reports of a claim pass None.
    /// </summary>
    static void TellSeen(string phase, int left) =>
        RetentionTelemetry.ReportReward(
            RtRewardSource.FreeShop,
            "daily_supply",
            phase,
            claimableCount: left,
            resourceId: null,
            amount: null,
            nextResetAtMs: null,
            RtAuthority.ServerSnapshot,
            RtDedup.Visit
        );

    public static void TellBegun(string what, string uid) =>
        RetentionTelemetry.ReportReward(
            RtRewardSource.FreeShop,
            what,
            RtRewardPhase.ClaimStarted,
            claimableCount: null,
            resourceId: null,
            amount: null,
            nextResetAtMs: null,
            RtAuthority.ClientObserved,
            RtDedup.None,
            uid
        );

    /// <param name="rewards">What came; nothing when the draw was refused.</param>
    public static void TellDrawn(string what, List<RewardPopup.RewardItemData> rewards, string uid)
    {
        bool isDrawn = rewards.Count > 0;
        // Two rewards are counted as 2, but only the first one's type and amount are sent; after a
        // refusal all three stay null.
        RetentionTelemetry.ReportReward(
            RtRewardSource.FreeShop,
            what,
            isDrawn ? RtRewardPhase.Confirmed : RtRewardPhase.Rejected,
            claimableCount: isDrawn ? rewards.Count : null,
            resourceId: isDrawn ? $"{rewards[0].itemType}" : null,
            amount: isDrawn ? rewards[0].amount : null,
            nextResetAtMs: null,
            RtAuthority.ServerSnapshot,
            RtDedup.None,
            uid
        );
    }
}
