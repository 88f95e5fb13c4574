using OutGame.Analytics;
using static OutGame.Backend.ClaimPendingOverlay;

namespace OutGame.Backend;

/// <summary>
/// Claims a reward that the player usually sees as paid already. Each kind has two methods: Leave puts the claim into
/// the queue, and Settle replaces what the player was shown by the server's answer, with the help of
/// <see cref="ClaimEnds"/>.
/// </summary>
public abstract class ClaimMessage<T> : MessageWith<T>
    where T : class
{
    public sealed override bool IsClaim => true;

    public override IEnumerable<ItemIDType> ShownOf(QueueItem item) => ClaimPendingOverlay.ShownOf(item);

    /// <summary>The player doesn't get the reward that he was shown.</summary>
    public sealed override Task Undo(QueueItem item)
    {
        bool isUnanswered = End(item, isPaid: false);
        if (ClaimEnds.IsOfWhoPlays(item))
        {
            // The reward may have been paid all the same, and counts that the server has told meanwhile were ignored.
            if (isUnanswered)
                RewardSettlement.RecoverAuthority(ClaimEnds.UntoldOf(item, []));
            Reread(item);
        }
        NotifyChanged();
        return Task.CompletedTask;
    }

    /// <summary>
    /// Finds out whether the reward can be taken again, since it is still shown as taken. Its counts are no concern
    /// here.
    /// </summary>
    protected abstract void Reread(QueueItem item);

    protected static ExecuteResult ResultOf(ReconcileOutcome outcome) =>
        outcome switch
        {
            ReconcileOutcome.Rejected => ExecuteResult.DeadLetter,
            ReconcileOutcome.Retry => ExecuteResult.Retry,
            _ => ExecuteResult.Success,
        };

    /// <summary>
    /// Like <see cref="ResultOf"/>, and reports the reward to the telemetry, unless the claim is repeated.
    /// </summary>
    /// <param name="claimable">How many things were claimed. By default, the number of different rewards.</param>
    /// <param name="resource">What was gained. By default, the main reward.</param>
    protected static ExecuteResult Report(
        ReconcileOutcome outcome,
        QueueItem item,
        string source,
        string rewardId,
        IEnumerable<(string Id, int Count)> rewards,
        long? claimable = null,
        string? resource = null
    )
    {
        bool isGranted = outcome == ReconcileOutcome.Committed;
        if (!isGranted && outcome != ReconcileOutcome.Rejected)
            return ResultOf(outcome);
        // A refused claim has no rewards.
        RetentionTelemetry.TryPickPrimaryReward(
            isGranted ? rewards.Select(static reward => ((string?)reward.Id, reward.Count)) : null,
            out string? main,
            out int amount,
            out int kinds
        );
        resource ??= main;
        RetentionTelemetry.ReportReward(
            source,
            rewardId,
            isGranted ? RtRewardPhase.Confirmed : RtRewardPhase.Rejected,
            claimable ?? (kinds > 0 ? kinds : null),
            resource,
            amount > 0 ? amount : null,
            nextResetAtMs: null,
            RtAuthority.ServerSnapshot,
            RtDedup.Session,
            item.uid
        );
        return ResultOf(outcome);
    }
}
