using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>Tells the server of things that were found or used up.</summary>
sealed class ItemMessage : MessageWith<InventoryGrantPayload>
{
    public override (string What, int Amount)? ChangeOf(QueueItem item) =>
        item.Payload<InventoryGrantPayload>() is { } said
            ? (AccountItems.ItemOf(said.itemId)?.ToString() ?? said.itemId, said.amount)
            : null;

    public override Task Undo(QueueItem item) => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);

    protected override async Task<ExecuteResult> Send(QueueItem item, InventoryGrantPayload said, CancellationToken ct)
    {
        (InventoryResponse answer, RewardSettlement.ReadTicket asked) = await Hear(
            BackendClients.Inventory.GrantItemsAsync(
                new()
                {
                    grants = [new() { itemId = said.itemId, count = said.amount }],
                    reason = said.reason,
                    idempotencyKey = item.idempotencyKey,
                },
                ct
            )
        );
        if (answer.entries is null)
            return ExecuteResult.Retry;
        UntoldChanges.MarkTold(item);
        PersistentItemManager.Instance.ApplyInventoryResponse(answer, asked);
        return ExecuteResult.Success;
    }
}
