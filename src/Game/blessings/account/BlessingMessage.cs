using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.BlessSetUnlockPayload;

/// <summary>Tells the server of a blessing that was unlocked.</summary>
sealed class BlessingMessage : MessageWith<Payload>
{
    /// <summary>
    /// The blessing stays unlocked: the player may have paid for it, and runs are played with what this device knows.
    /// </summary>
    public override Task Undo(QueueItem item) => Task.CompletedTask;

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        BlessUnlockResponseFb answer = await BackendClients.Bless.SetUnlockAsync(
            new()
            {
                blessItemId = said.blessItemId,
                unlocked = true,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );
        if (!answer.ok)
            return item.TryLater(answer.error);
        RewardSettlement.MarkExact(RewardSettlement.BlessingsBarrierKey);
        SaveLoadDataManager.Instance.ApplyBlessUnlockSnapshot(
            answer.unlockedBlessItemIds,
            discoveredIds: null,
            save: true
        );
        return ExecuteResult.Success;
    }
}
