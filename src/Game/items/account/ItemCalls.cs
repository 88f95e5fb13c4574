using System.Security.Cryptography;
using System.Text;
using OutGame.Backend;

/// <summary>Changes of the account's items that the server decides on first.</summary>
public sealed class ItemCalls(PersistentItemManager items)
{
    /// <summary>
    /// The key under which the server knows the gift of that name. A name that the server would refuse is replaced by
    /// its hash. Without a name each gift gets a key of its own.
    /// </summary>
    public static string KeyOf(string? name)
    {
        const string Start = "igl:";
        const int Longest = 128,
            Bytes = 16;
        string key = name?.Trim() ?? "";
        if (key.Length == 0)
            return Start + PurseCalls.NewKey;
        bool isPlain = key.All(static letter => char.IsLetterOrDigit(letter) || letter is '-' or '.' or ':' or '_');
        if (isPlain && key.Length <= Longest)
            return key;
        return Start + Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key)).AsSpan(0, Bytes));
    }

    /// <summary>
    /// False when the server refuses or its answer is lost. The counts on this device change only with an answer.
    /// </summary>
    /// <param name="amount">Below zero to use some of the items.</param>
    public async Task<bool> Change(string? itemId, int amount, string? reason, string? key)
    {
        if (itemId is null || AccountItems.ItemOf(itemId) is not { } item || amount == 0)
            return false;
        string name = AccountItems.NameInBag(item) ?? items.SpellingOf(item) ?? itemId.Trim(),
            why = string.IsNullOrWhiteSpace(reason) ? "client_grant" : reason.Trim();
        return amount < 0 ? await Use(item, name, -amount, why, key) : await Add(name, amount, why, key);
    }

    async Task<bool> Add(string name, int count, string reason, string? key)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        var request = new InventoryGrantRequest
        {
            grants = [new() { itemId = name, count = count }],
            reason = reason,
            idempotencyKey = KeyOf(key),
        };
        ServerAnswer<InventoryResponse> answer = await BackendClient.Ask(
            BackendClients.Inventory.GrantItemsAsync(request, CancellationToken.None)
        );
        if (answer.Said is not { entries: not null } granted)
            return false;
        items.ApplyInventoryResponse(granted, asked);
        SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        return true;
    }

    async Task<bool> Use(ItemIDType item, string name, int count, string reason, string? key)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        var request = new InventoryConsumeRequest
        {
            consumes = [new() { itemId = name, count = count }],
            reason = reason,
        };
        ServerAnswer<InventoryResponse> answer = await BackendClient.Pay(
            request,
            BackendClients.Inventory.ConsumeItemsAsync,
            wish: $"use:{name}:{count}:{reason}:{key}",
            newKey: KeyOf(key)
        );
        if (answer.Granted is not { entries: { } entries } granted)
        {
            // The server has refused, so the count here must be wrong.
            if (answer.Refused is not null)
                await items.CountAnew();
            return false;
        }
        // The server's list leaves out an item when none is left.
        if (!entries.Exists(entry => AccountItems.ItemOf(entry.itemId) == item))
            entries.Add(new() { itemId = name });
        items.ApplyInventoryResponse(granted, asked);
        return true;
    }
}
