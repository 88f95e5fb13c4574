using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.StoneAddPayload;

/// <summary>Asks the server for a stone that was found. It is in the bag only once the server has added it.</summary>
sealed class StoneMessage : MessageWith<Payload>
{
    const string Full = "ERR_INVENTORY_FULL";

    public override bool IsClaim => true;

    /// <summary>It waits until there is room.</summary>
    public override bool IsNeverGivenUp => true;

    /// <summary>Whether a stone waits until the player has made room for it.</summary>
    public static bool IsWaitingForRoom(QueueItem item) => item is { type: QueueItemType.StoneAdd, lastError: Full };

    /// <summary>Nobody has shown the stone as owned.</summary>
    public override Task Undo(QueueItem item) => Task.CompletedTask;

    protected override async Task<ExecuteResult> Send(QueueItem item, Payload said, CancellationToken ct)
    {
        if (said.itemId < 1)
            return ExecuteResult.DeadLetter;
        StoneManager stones = StoneManager.Instance;
        StoneMutationResponse answer = await stones.InTurn(async () =>
        {
            StoneMutationResponse told = await BackendClients.Stone.AddAsync(
                new()
                {
                    itemId = said.itemId,
                    rarity = said.rarity,
                    subOptions = said.subOptions,
                    idempotencyKey = item.idempotencyKey,
                },
                ct
            );
            if (told is { ok: true, items: { } items })
                stones.ApplyServerList(StoneService.MapFirebaseEntries(items), save: true, markNewInventoryPin: true);
            return told;
        });
        if (answer is { ok: true, items: not null })
            return ExecuteResult.Success;
        item.NoteRefusal(answer.error);
        return answer.ok || answer.error == Full ? ExecuteResult.Retry : ExecuteResult.DeadLetter;
    }
}
