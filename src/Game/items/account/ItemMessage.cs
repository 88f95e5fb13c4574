/*
 * Sends one queued change of the bag to the server and hands the answer to PersistentItemManager.
 * Undo counts all items anew by a forced read, instead of subtracting the amount.
 */
using OutGame.Backend;
using Payload = OutGame.Backend.DurableOutboundQueue.InventoryGrantPayload;

/// <summary>Tells the server of things that were found or used up.</summary>
sealed class ItemMessage : CountMessage<Payload, InventoryResponse>
{
    public override Task Undo(QueueItem item) => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);

    /// <summary>
    /// The item's enum name is used because PersistentItemManager looks up untold changes by it, so
    /// two spellings count as one item. An unknown name stays as it is.
    /// </summary>
    protected override (string What, int Amount) ChangeOf(QueueItem item, Payload said) =>
        (AccountItems.ItemOf(said.itemId)?.ToString() ?? said.itemId, said.amount);

    protected override Task<InventoryResponse> Ask(QueueItem item, Payload said, CancellationToken ct) =>
        BackendClients.Inventory.GrantItemsAsync(
            new()
            {
                grants = [new() { itemId = said.itemId, count = said.amount }],
                reason = said.reason,
                idempotencyKey = item.idempotencyKey,
            },
            ct
        );

    protected override bool TellsCount(InventoryResponse answer) => answer.entries is not null;

    protected override ExecuteResult Take(QueueItem item, InventoryResponse answer, ReadTicket asked)
    {
        // A doubtful answer starts a new count in there, so the message is done either way.
        PersistentItemManager.Instance.ApplyInventoryResponse(answer, asked);
        return ExecuteResult.Success;
    }
}
