using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>Tells the server of things that were found or used up.</summary>
sealed class ItemMessage : CountMessage<InventoryGrantPayload, InventoryResponse>
{
    public override Task Undo(QueueItem item) => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);

    protected override (string What, int Amount) ChangeOf(QueueItem item, InventoryGrantPayload said) =>
        (AccountItems.ItemOf(said.itemId)?.ToString() ?? said.itemId, said.amount);

    protected override Task<InventoryResponse> Ask(QueueItem item, InventoryGrantPayload said, CancellationToken ct) =>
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

    protected override ExecuteResult Take(QueueItem item, InventoryResponse answer, RewardSettlement.ReadTicket asked)
    {
        PersistentItemManager.Instance.ApplyInventoryResponse(answer, asked);
        return ExecuteResult.Success;
    }
}
