using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using static DailyQuestService;

/// <summary>
/// Claims rewards of daily quests. The player sees a reward as soon as he taps, while the claim waits in the queue for
/// the server.
/// </summary>
/// <param name="afterSeconds">How long after the tap the rewards appear.</param>
/// <param name="changed">Called when a quest or the chest has been marked as claimed.</param>
sealed class QuestPromises(float afterSeconds, Action changed)
{
    /// <summary>
    /// Puts a claim into the queue and shows its rewards. The server hears of it when there is a connection.
    /// </summary>
    /// <param name="enqueue">Puts the claim into the queue. The task tells whether it could be stored.</param>
    /// <param name="reportedAs">
    /// The name of the claim in the statistics. Null for the chest alone, which isn't counted before it is paid.
    /// </param>
    /// <param name="wasPaid">
    /// Whether the server's quests say that these rewards were already paid, for a claim from another device.
    /// </param>
    public async Task Make(
        List<QuestRewardEntryFb> preview,
        Func<Task<bool>> enqueue,
        string? reportedAs,
        int claimable,
        Action markAsClaimed,
        Predicate<DailyQuestStatus> wasPaid
    )
    {
        string uid = AuthRuntimeContext.Uid;
        Task<bool> isKept = enqueue();
        // The queue has the same claim already.
        if (isKept.IsCompleted && !await isKept)
            return;
        if (reportedAs is not null)
            RetentionTelemetry.ReportReward(
                RtRewardSource.DailyQuest,
                reportedAs,
                RtRewardPhase.ClaimStarted,
                claimable,
                resourceId: null,
                amount: null,
                nextResetAtMs: null,
                RtAuthority.ClientObserved,
                RtDedup.Session,
                uid
            );
        markAsClaimed();
        // The rewards appear only after the row has folded and the hero has hopped on, since they would cover both.
        List<RewardPopup.RewardItemData> shown = RewardGrantDictionaryMapper.ToMergedRewardPopupList(
            preview.ToDictionary(static reward => reward.itemId, static reward => reward.count)
        );
        PopupCanvasManager.Instance.rewards.Show(shown, afterSeconds);
        changed();
        ClaimPendingOverlay.Send(uid, shown, WasPaid(wasPaid)).Watch("sending claims");
        if (await isKept)
            return;
        // The claim couldn't be stored, so nothing was sent. The rewards can be claimed again.
        PopupCanvasManager.Instance.ShowSystemMessageType2("dq_claim_failed", SystemMessages.UsualSeconds);
        ClaimResyncs.Quests();
    }

    static async Task<bool> WasPaid(Predicate<DailyQuestStatus> wasPaid) =>
        await GetDailyQuestStatusAsync(forceRefresh: true) is { } status && wasPaid(status);
}
