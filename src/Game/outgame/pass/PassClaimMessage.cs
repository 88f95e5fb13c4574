using System.Globalization;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;
using Payload = OutGame.Backend.DurableOutboundQueue.PassClaimAllPayload;

/// <summary>Claims all rewards of a pass that the player has reached.</summary>
sealed class PassClaimMessage : ClaimMessage<Payload, PassClaimAllResponse>
{
    /// <param name="signature">Identifies the set of claimed rewards.</param>
    public static string KeyOf(string passId, int reachedLevel, int signature) =>
        string.Create(CultureInfo.InvariantCulture, $"claim:passAll:{passId}:{reachedLevel}:{signature}");

    public static QueueItem Of(
        string? uid,
        string passId,
        int reachedLevel,
        int signature,
        List<QuestRewardEntryFb>? rewards
    ) =>
        QueueItem.Of(
            uid,
            QueueItemType.PassClaimAll,
            KeyOf(passId, reachedLevel, signature),
            new Payload { passId = passId, previewRewards = rewards ?? [] }
        );

    public override ClaimVerdict Settle(QueueItem item, PassClaimAllResponse answer, ReadTicket asked)
    {
        string passId = PassOf(item);
        ClaimVerdict verdict = VerdictOf(answer.ok, answer.idempotent);
        if (verdict == ClaimVerdict.Committed && answer.claimedLevels.Count == 0)
        {
            if (
                PassKind.Of(progressionMode: null, passId).HasStages
                || PassService.ShouldRetryPassClaimAllEmptyResponse(passId, answer)
            )
                return WaitForProgress(item);
            verdict = ClaimVerdict.AlreadyDone;
        }
        Action pay = Payment(item, verdict, From(answer.rewards), asked);
        return Finish(item, verdict, Write);

        void Write()
        {
            PassService.ApplyPassClaimAllReconcile(passId, answer, rejected: verdict == ClaimVerdict.Rejected);
            if (verdict == ClaimVerdict.Committed)
                pay();
            Read(item, isPaid: verdict == ClaimVerdict.Committed);
        }
    }

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        await PassKind.Of(progressionMode: null, said.passId).SyncBeforeClaim();
        return await base.Send(item, said, ct);
    }

    protected override async Task<PassClaimAllResponse> Ask(QueueItem item, Payload said, CancellationToken ct)
    {
        PassClaimAllResponse answer = await BackendClients.Pass.ClaimAllAsync(
            new() { passId = said.passId, idempotencyKey = item.idempotencyKey },
            ct
        );
        PassService.LogCommittedPassClaimAllAnalytics(said.passId, answer);
        return answer;
    }

    protected override void Reread(QueueItem item)
    {
        PassService.RollbackPendingPassClaim(item.uid, PassOf(item));
        Read(item, isPaid: false);
    }

    static string PassOf(QueueItem item) => item.Payload<Payload>()?.passId ?? "";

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
