using OutGame.Auth;
using OutGame.Backend;

/// <summary>Tickets, boxes and pieces of heroes, as <see cref="PersistentItemManager"/> counts them.</summary>
public sealed class AccountBag(PersistentItemManager items) : IThingPlace
{
    public bool TryChangeAtOnce(ItemIDType thing, int amount, string reason, string? key)
    {
        // Only the server can say whether something may be used up.
        if (amount < 1 || !ItemManager.LiesInBag(thing))
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        items.KeepInBag(save, thing);
        ItemManager.Instance.AddItem(thing, amount);
        save.SaveAccountSoon();
        // Whoever is new gets his account before he can play. So only tools come here without one.
        if (AuthRuntimeContext.Uid.Length > 0)
            DurableOutboundQueue.Leave(
                QueueItemType.InventoryGrantItems,
                FoundThings.KeyOf(key),
                new DurableOutboundQueue.InventoryGrantPayload
                {
                    itemId = NameOf(thing),
                    amount = amount,
                    reason = reason,
                }
            );
        return true;
    }

    public async Task<bool> Change(ItemIDType thing, int amount, string reason, string? key) =>
        amount switch
        {
            0 => false,
            > 0 => await Add(NameOf(thing), amount, reason, key),
            _ => await Use(thing, NameOf(thing), -amount, reason, key),
        };

    async Task<bool> Add(string name, int count, string reason, string? key)
    {
        var request = new InventoryGrantRequest
        {
            grants = [new() { itemId = name, count = count }],
            reason = reason,
            idempotencyKey = FoundThings.KeyOf(key),
        };
        ServerAnswer<InventoryResponse> answer = await BackendClient.Ask(
            BackendClients.Inventory.GrantItemsAsync(request, CancellationToken.None)
        );
        if (answer.Said is not { entries: not null } granted)
            return false;
        items.ApplyInventoryResponse(granted, answer.Asked);
        SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        return true;
    }

    async Task<bool> Use(ItemIDType thing, string name, int count, string reason, string? key)
    {
        var request = new InventoryConsumeRequest
        {
            consumes = [new() { itemId = name, count = count }],
            reason = reason,
        };
        ServerAnswer<InventoryResponse> answer = await BackendClient.Pay(
            request,
            BackendClients.Inventory.ConsumeItemsAsync,
            wish: $"use:{name}:{count}:{reason}:{key}",
            newKey: FoundThings.KeyOf(key)
        );
        if (answer.Granted is not { entries: { } entries } granted)
        {
            // The server has refused, so the count here must be wrong.
            if (answer.Refused is not null)
                await items.CountAnew();
            return false;
        }
        // The server's list leaves out an item when none is left.
        if (!entries.Exists(entry => AccountItems.ItemOf(entry.itemId) == thing))
            entries.Add(new() { itemId = name });
        items.ApplyInventoryResponse(granted, answer.Asked);
        return true;
    }

    /// <summary>A thing of a newer version is called as the server last called it.</summary>
    string NameOf(ItemIDType thing) =>
        AccountItems.Of(thing)?.Name ?? items.SpellingOf(thing) ?? $"{CommonRewardDescriptor.ItemPrefix}{thing:D}";
}
