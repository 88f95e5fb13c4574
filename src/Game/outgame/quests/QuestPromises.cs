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
sealed class QuestPromises(float afterSeconds)
{
    static DailyQuestManager Quests => DailyQuestManager.Instance;

    /// <summary>The task ends when the claim is stored, or when that has failed.</summary>
    public Task ClaimQuest(string questId)
    {
        if (ClaimUiGate.IsBusy || !Quests.CanClaimQuest(questId))
            return Task.CompletedTask;
        List<QuestRewardEntryFb> preview = Quests.GetQuestRewardPreviewEntries(questId);
        List<QuestProgressSyncEntryFb> progress = Quests.BuildClaimProgressSyncSnapshot(questId);
        return Make(
            preview,
            enqueue: () =>
                QuestMessage.Leave(AuthRuntimeContext.Uid, Quests.CurrentDailyId, questId, preview, progress),
            [questId],
            withChest: false,
            reportedAs: $"{Quests.CurrentDailyId}:{questId}"
        );
    }

    public Task OpenChest()
    {
        if (ClaimUiGate.IsBusy || !Quests.CanClaimMilestone())
            return Task.CompletedTask;
        List<QuestRewardEntryFb> preview = Quests.GetMilestoneRewardPreviewEntries();
        return Make(
            preview,
            enqueue: () => QuestChestMessage.Leave(AuthRuntimeContext.Uid, Quests.CurrentDailyId, preview, []),
            [],
            withChest: true,
            reportedAs: null
        );
    }

    /// <summary>Claims all quests that are done, and opens the chest if it can be opened then.</summary>
    public Task ClaimAll()
    {
        List<string> claimable = Quests.GetClaimableQuests();
        if (ClaimUiGate.IsBusy || claimable.Count == 0 && !Quests.CanClaimMilestone())
            return Task.CompletedTask;
        List<QuestRewardEntryFb> preview = Quests.GetClaimAllRewardPreviewEntries();
        List<QuestProgressSyncEntryFb> progress = Quests.BuildClaimAllProgressSyncSnapshot(claimable);
        return Make(
            preview,
            enqueue: () =>
                AllQuestsMessage.Leave(
                    AuthRuntimeContext.Uid,
                    Quests.CurrentDailyId,
                    ClaimKeys.SignatureOf(claimable, preview),
                    preview,
                    progress
                ),
            claimable,
            withChest: true,
            reportedAs: $"all:{Quests.CurrentDailyId}"
        );
    }

    /// <summary>
    /// Puts a claim into the queue and shows its rewards. The server hears of it when there is a connection.
    /// </summary>
    /// <param name="enqueue">Puts the claim into the queue. The task tells whether it could be stored.</param>
    /// <param name="questIds">The claimed quests. None if the claim is for the chest alone.</param>
    /// <param name="withChest">Whether the claim also opens the chest, if these quests are enough for it.</param>
    /// <param name="reportedAs">
    /// The name of the claim in the statistics. Null for the chest alone, which isn't counted before it is paid.
    /// </param>
    async Task Make(
        List<QuestRewardEntryFb> preview,
        Func<Task<bool>> enqueue,
        List<string> questIds,
        bool withChest,
        string? reportedAs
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
                questIds.Count,
                resourceId: null,
                amount: null,
                nextResetAtMs: null,
                RtAuthority.ClientObserved,
                RtDedup.Session,
                uid
            );
        Quests.Promise(questIds, withChest);
        // The rewards appear only after the row has folded and the hero has hopped on, since they would cover both.
        List<RewardPopup.RewardItemData> shown = RewardGrantDictionaryMapper.ToMergedRewardPopupList(
            preview.ToDictionary(static reward => reward.itemId, static reward => reward.count)
        );
        PopupCanvasManager.Instance.rewards.Show(shown, afterSeconds);
        ClaimPendingOverlay.Send(uid, shown, WasPaid(questIds)).Watch("sending claims");
        if (await isKept)
            return;
        // The claim couldn't be stored, so nothing was sent. The rewards can be claimed again.
        PopupCanvasManager.Instance.rewards.Withdraw(shown);
        PopupCanvasManager.Instance.ShowSystemMessageType2("dq_claim_failed", SystemMessages.UsualSeconds);
        QuestAnswers.Reread();
    }

    /// <summary>
    /// Whether the server's quests say that these rewards were already paid, for a claim from another device.
    /// </summary>
    static async Task<bool> WasPaid(List<string> questIds) =>
        await GetDailyQuestStatusAsync(forceRefresh: true) is { } status
        && (questIds.Count > 0 ? questIds.TrueForAll(status.claimedQuests.Contains) : status.milestoneClaimed);
}
