using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using static DailyQuestService;

/// <summary>A reward is the player's from the tap on, and the claim waits in the queue for the server.</summary>
/// <param name="afterSeconds">When the rewards are seen.</param>
/// <param name="changed">Called when something looks taken.</param>
sealed class QuestPromises(float afterSeconds, Action changed)
{
    /// <summary>Shows the rewards at once. The server hears of the claim when there is a line.</summary>
    /// <param name="leave">Puts the claim into the queue.</param>
    /// <param name="rewardId">For the statistics; the chest alone isn't counted there before it is paid.</param>
    /// <param name="wasHad">Whether the rewards were taken on another device, as the server says.</param>
    public async Task Make(
        List<QuestRewardEntryFb> preview,
        Func<Task<bool>> leave,
        string? rewardId,
        int claimable,
        Action mark,
        Predicate<DailyQuestStatus> wasHad
    )
    {
        string uid = AuthRuntimeContext.Uid;
        Task<bool> isKept = leave();
        // The queue has the same claim already.
        if (isKept.IsCompleted && !await isKept)
            return;
        if (rewardId is not null)
            RetentionTelemetry.ReportReward(
                RtRewardSource.DailyQuest,
                rewardId,
                RtRewardPhase.ClaimStarted,
                claimable,
                resourceId: null,
                amount: null,
                nextResetAtMs: null,
                RtAuthority.ClientObserved,
                RtDedup.Session,
                uid
            );
        mark();
        // The rewards appear only after the row has folded and the hero has hopped on, since they would cover both.
        List<RewardPopup.RewardItemData> shown = RewardGrantDictionaryMapper.ToMergedRewardPopupList(
            preview.ToDictionary(static reward => reward.itemId, static reward => reward.count)
        );
        PopupCanvasManager.Instance.rewards.Show(shown, afterSeconds);
        changed();
        ClaimPendingOverlay.Send(uid, shown, Ask(wasHad)).Watch("sending claims");
        if (await isKept)
            return;
        // The disk is full, and nothing was sent. So the rewards can be taken again.
        PopupCanvasManager.Instance.ShowSystemMessageType2("dq_claim_failed", SystemMessages.UsualSeconds);
        ClaimResyncs.Quests();
    }

    static async Task<bool> Ask(Predicate<DailyQuestStatus> wasHad) =>
        await GetDailyQuestStatusAsync(forceRefresh: true) is { } status && wasHad(status);
}
