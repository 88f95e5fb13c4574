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
        if (!Quests.CanClaimQuest(questId))
            return Task.CompletedTask;
        List<QuestRewardEntryFb> preview = Quests.GetQuestRewardPreviewEntries(questId);
        List<QuestProgressSyncEntryFb> progress = Quests.BuildClaimProgressSyncSnapshot(questId);
        return Make(
            preview,
            QuestMessage.Of(AuthRuntimeContext.Uid, Quests.CurrentDailyId, questId, preview, progress),
            [questId],
            withChest: false,
            reportedAs: $"{Quests.CurrentDailyId}:{questId}"
        );
    }

    public Task OpenChest()
    {
        if (!Quests.CanClaimMilestone())
            return Task.CompletedTask;
        List<QuestRewardEntryFb> preview = Quests.GetMilestoneRewardPreviewEntries();
        return Make(
            preview,
            QuestChestMessage.Of(AuthRuntimeContext.Uid, Quests.CurrentDailyId, preview, []),
            [],
            withChest: true,
            reportedAs: null
        );
    }

    /// <summary>Claims all quests that are done, and opens the chest if it can be opened then.</summary>
    public Task ClaimAll()
    {
        List<string> claimable = Quests.GetClaimableQuests();
        if (claimable.Count == 0 && !Quests.CanClaimMilestone())
            return Task.CompletedTask;
        List<QuestRewardEntryFb> preview = Quests.GetClaimAllRewardPreviewEntries();
        List<QuestProgressSyncEntryFb> progress = Quests.BuildClaimAllProgressSyncSnapshot(claimable);
        return Make(
            preview,
            AllQuestsMessage.Of(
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

    /// <param name="questIds">The claimed quests. None if the claim is for the chest alone.</param>
    /// <param name="withChest">Whether the claim also opens the chest, if these quests are enough for it.</param>
    /// <param name="reportedAs">
    /// The name of the claim in the statistics. Null for the chest alone, which isn't counted before it is paid.
    /// </param>
    async Task Make(
        List<QuestRewardEntryFb> preview,
        QueueItem claim,
        List<string> questIds,
        bool withChest,
        string? reportedAs
    )
    {
        await RewardClaim.AtOnce(
            [claim],
            GrantedThings.Of(RewardSettlement.From(preview)),
            Take,
            () => WasPaid(questIds),
            // The rewards would cover the row that folds and the hero who hops on.
            afterSeconds
        );

        void Take()
        {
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
                    AuthRuntimeContext.Uid
                );
            Quests.Promise(questIds, withChest);
        }
    }

    /// <summary>
    /// Whether the server's quests say that these rewards were already paid, for a claim from another device.
    /// </summary>
    static async Task<bool> WasPaid(List<string> questIds) =>
        await GetDailyQuestStatusAsync(forceRefresh: true) is { } status
        && (questIds.Count > 0 ? questIds.TrueForAll(status.claimedQuests.Contains) : status.milestoneClaimed);
}
