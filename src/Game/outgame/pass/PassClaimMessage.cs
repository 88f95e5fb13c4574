using System.Globalization;
using OutGame.Backend;
using static OutGame.Backend.ClaimEnds;
using static OutGame.Backend.ClaimPendingOverlay;
using static OutGame.Backend.DurableOutboundQueue;
using static OutGame.Backend.RewardSettlement;

/// <summary>Claims all rewards of a pass that the player has reached.</summary>
sealed class PassClaimMessage : ClaimMessage<PassClaimAllPayload>
{
    /// <param name="signature">Identifies the set of claimed rewards.</param>
    public static string KeyOf(string passId, int reachedLevel, int signature) =>
        string.Create(CultureInfo.InvariantCulture, $"claim:passAll:{passId}:{reachedLevel}:{signature}");

    /// <inheritdoc cref="PendingClaims.Take"/>
    public static Task<bool> Leave(
        string? uid,
        string passId,
        int reachedLevel,
        int signature,
        List<QuestRewardEntryFb>? rewards
    ) =>
        passId.Length == 0
            ? Refused
            : Claims.Take(
                uid,
                QueueItemType.PassClaimAll,
                KeyOf(passId, reachedLevel, signature),
                rewards,
                new PassClaimAllPayload { passId = passId, previewRewards = rewards ?? [] }
            );

    public static ReconcileOutcome Settle(QueueItem item, PassClaimAllResponse answer, ReadTicket asked)
    {
        string passId = PassOf(item);
        ReconcileOutcome outcome = OutcomeOf(answer.ok, answer.idempotent);
        if (outcome == ReconcileOutcome.Committed && answer.claimedLevels.Count == 0)
        {
            if (
                PassKind.Of(progressionMode: null, passId).HasStages
                || PassService.ShouldRetryPassClaimAllEmptyResponse(passId, answer)
            )
                return WaitForProgress(item);
            outcome = ReconcileOutcome.AlreadyDone;
        }
        Action pay = Payment(item, outcome, From(answer.rewards), asked);
        return Finish(item, outcome, Write);

        void Write()
        {
            PassService.ApplyPassClaimAllReconcile(passId, answer, rejected: outcome == ReconcileOutcome.Rejected);
            if (outcome == ReconcileOutcome.Committed)
                pay();
            Read(item, isPaid: outcome == ReconcileOutcome.Committed);
        }
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, PassClaimAllPayload said, CancellationToken ct)
    {
        await PassKind.Of(progressionMode: null, said.passId).SyncBeforeClaim();
        (PassClaimAllResponse answer, ReadTicket asked) = await Hear(
            FirebasePassBackendClient.Instance.ClaimAllAsync(
                new() { passId = said.passId, idempotencyKey = item.idempotencyKey },
                ct
            )
        );
        PassService.LogCommittedPassClaimAllAnalytics(said.passId, answer);
        return ResultOf(Settle(item, answer, asked));
    }

    protected override void Reread(QueueItem item)
    {
        PassService.RollbackPendingPassClaim(item.uid, PassOf(item));
        Read(item, isPaid: false);
    }

    static string PassOf(QueueItem item) => item.Payload<PassClaimAllPayload>()?.passId ?? "";

    /// <param name="isPaid">If so, the answer has told the new counts, and only the pass itself is read.</param>
    static void Read(QueueItem item, bool isPaid) =>
        Try(async () =>
        {
            if (!isPaid)
                await RewardSettlement.Reread(ReplayRecoveryDomains | Domain.Stone);
            if (PassOf(item) is { Length: > 0 } pass)
                await PassService.GetBattlePassDetailAsync(pass, forceRefresh: true);
        });
}
