using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.RunBeginEventAttemptPayload;

/// <summary>Tells the server that a special mode was entered for which it takes no price.</summary>
sealed class FreeEntryMessage : MessageWith<Payload>
{
    /// <summary>
    /// The server is told once more when the reward is claimed: <see cref="EventAttemptPendingStore"/>.
    /// </summary>
    public override Task Undo(QueueItem item) => Task.CompletedTask;

    public static Task<RunBeginEventAttemptResponse> Ask(Payload said, CancellationToken ct) =>
        BackendClients.Save.BeginEventAttemptAsync(
            new()
            {
                attemptId = said.attemptId,
                mode = said.mode,
                level = said.level,
                rewardMultiplier = said.rewardMultiplier,
                entryCostType = said.entryCostType,
                entryCostAmount = said.entryCostAmount,
            },
            ct
        );

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        RunBeginEventAttemptResponse answer = await Ask(said, ct);
        return answer.ok ? ExecuteResult.Success : item.TryLater(answer.error);
    }
}
