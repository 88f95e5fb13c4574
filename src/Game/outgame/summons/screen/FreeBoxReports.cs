/*
 * Turns each stage of a free box, from being seen to the outcome of its draw, into reward
 * telemetry through one shared call that fixes the source.
 */
using OutGame.Analytics;

/// <summary>Reports what players do with the free box.</summary>
static class FreeBoxReports
{
    /// <summary>
    /// Called again whenever the shown state changes while boxes are left, so only these reports
    /// pass RtDedup.Visit.
    /// </summary>
    public static void TellSeen(int left)
    {
        foreach (string phase in new[] { RtRewardPhase.Available, RtRewardPhase.Viewed })
            Tell("daily_supply", phase, RtAuthority.ServerSnapshot, RtDedup.Visit, left);
    }

    /// <summary>
    /// The caller reads the uid before it awaits the draw and hands the same one to TellDrawn, so
    /// both reports name one player.
    /// </summary>
    public static void TellBegun(string what, string uid) =>
        Tell(what, RtRewardPhase.ClaimStarted, RtAuthority.ClientObserved, RtDedup.None, uid: uid);

    /// <param name="rewards">What came; nothing when the draw was refused.</param>
    public static void TellDrawn(string what, List<RewardPopup.RewardItemData> rewards, string uid)
    {
        // Three rewards give a count of 3, but only the first one's type and amount are sent.
        if (rewards.Count > 0)
            Tell(
                what,
                RtRewardPhase.Confirmed,
                RtAuthority.ServerSnapshot,
                RtDedup.None,
                rewards.Count,
                rewards[0],
                uid
            );
        else
            Tell(what, RtRewardPhase.Rejected, RtAuthority.ServerSnapshot, RtDedup.None, uid: uid);
    }

    static void Tell(
        string what,
        string phase,
        string authority,
        RtDedup dedup,
        int? count = null,
        RewardPopup.RewardItemData? reward = null,
        string? uid = null
    ) =>
        RetentionTelemetry.ReportReward(
            RtRewardSource.FreeShop,
            what,
            phase,
            count,
            reward?.itemType.ToString(),
            reward?.amount,
            nextResetAtMs: null,
            authority,
            dedup,
            uid
        );
}
