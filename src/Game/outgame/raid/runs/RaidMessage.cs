using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.BorderBlockadeResultPayload;

/// <summary>
/// Tells the result of a raid. It is never thrown away: if the server refuses it, it is kept so that somebody can look
/// into it.
/// </summary>
sealed class RaidMessage : Message
{
    public override bool IsNeverGivenUp => true;
    public override bool IsOnlyCopy => true;

    /// <summary>
    /// Adds a raid's result. It stays in the queue even if the answer is false: it isn't on the disk yet.
    /// </summary>
    public static async Task<bool> Leave(
        string uid,
        string eventId,
        string releaseChannel,
        BorderBlockadeSubmitRunRequest request
    ) =>
        !string.IsNullOrWhiteSpace(request.attemptId)
        && !string.IsNullOrWhiteSpace(eventId)
        && await DurableOutboundQueue.TryEnqueuePersisted(
            QueueItem.Of(
                uid,
                QueueItemType.BorderBlockadeSubmitRun,
                request.idempotencyKey,
                new Payload
                {
                    eventId = eventId,
                    releaseChannel = releaseChannel,
                    request = request,
                }
            )
        );

    public override async Task<ExecuteResult> Send(QueueItem item, CancellationToken ct)
    {
        if (
            item.Payload<Payload>() is not { eventId.Length: > 0, request: { attemptId.Length: > 0 } request } said
            || !RaidEnds.IsKnown(request.result)
            || request.idempotencyKey != item.idempotencyKey
        )
            return Keep(item, "INVALID_SAVED_RESULT", ExecuteResult.RetainedRejection);
        // A raid counts only in the channel in which it was played.
        if (!IsSameChannel())
            return ExecuteResult.Retry;
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        bool isKept = await DurableOutboundQueue.PersistAsync();
        if (!isKept)
            return ExecuteResult.NotSent;
        BorderBlockadeSubmitRunResponse answer = await BackendClients.BorderBlockade.SubmitRunAsync(request, ct);
        if (!IsSameChannel())
            return ExecuteResult.Retry;
        // The server repeats what it has said of the true result, if this one was noted before the fight had ended.
        bool isConfirmed = answer.result == request.result || answer.idempotent;
        if (answer.attemptId != request.attemptId || answer.eventId != said.eventId || !isConfirmed)
            return Keep(item, "UNCONFIRMED_RESULT_RESPONSE", ExecuteResult.Retry);
        BorderBlockadeService.Instance.Runs.Complete(answer, asked);
        Game.Own<QueueListeners>().RaidSubmitted.Tell(item.uid, answer, "queue");
        return ExecuteResult.Success;

        bool IsSameChannel() =>
            ReleaseChannelContext.IsResolved && said.releaseChannel == ReleaseChannelContext.Channel;
    }

    public override ExecuteResult Judge(QueueItem item, BackendApiException refusal) =>
        Keep(
            item,
            $"{refusal.Code}:{refusal.DetailCode}",
            refusal.IsForGood || refusal.Code is "FAILED_PRECONDITION" or "PERMISSION_DENIED" or "ACCOUNT_BLOCKED"
                ? ExecuteResult.RetainedRejection
                : ExecuteResult.Retry
        );

    /// <summary>Never given up.</summary>
    public override Task Undo(QueueItem item) => Task.CompletedTask;

    static ExecuteResult Keep(QueueItem item, string error, ExecuteResult result)
    {
        item.lastError = error;
        return result;
    }
}
