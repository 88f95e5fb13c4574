using System.Globalization;
using System.Text.RegularExpressions;

namespace Server;

/// <summary>Tickets, boxes and whatever else the account keeps.</summary>
sealed partial class Inventory
{
    /// <summary>Far more than the game has. A liar invents them.</summary>
    const int MostKinds = 500;

    public Dictionary<string, int> items = [];

    public static Inventory Of(Account account)
    {
        Inventory own = account.Get<Inventory>();
        // Two heaps of the same would hide one another.
        foreach ((string spelling, string name) in HeroFragments.Spellings)
            if (own.items.Remove(spelling, out int count)) own.Add(name, count);
        return own;
    }

    /// <returns>How many there are now.</returns>
    public int Add(string item, long count)
    {
        int now = (int)Math.Clamp(items.GetValueOrDefault(item) + count, 0, int.MaxValue);
        if (now > 0) items[item] = now;
        else items.Remove(item);
        return now;
    }

    [Function("inventoryGetInventory")]
    static InventoryResponse Get(Account account) => Of(account).Tell(account);

    [Function("gameInventoryGrantItems", Again = nameof(Get))]
    static InventoryResponse Grant(Account account, InventoryGrantRequest asked)
    {
        Inventory own = Of(account);
        foreach (InventoryEntry entry in asked.grants)
        {
            string item = HeroFragments.Spellings.GetValueOrDefault(entry.itemId, entry.itemId);
            bool isItem = entry.count > 0 && ItemName().IsMatch(item) && (own.items.ContainsKey(item) || own.items.Count < MostKinds);
            if (!isItem || !Gains.TryTake(account, item, entry.count, asked.reason)) throw new RefusedException("INVALID_ARGUMENT", $"{entry.count} {entry.itemId} can't have been found.");
            own.Add(item, entry.count);
        }
        return own.Tell(account);
    }

    [Function("inventoryConsumeItems", Again = nameof(Get))]
    static InventoryResponse Consume(Account account, InventoryConsumeRequest asked)
    {
        Inventory own = Of(account);
        foreach (InventoryEntry entry in asked.consumes)
        {
            string item = HeroFragments.Spellings.GetValueOrDefault(entry.itemId, entry.itemId);
            if (entry.count < 1 || own.items.GetValueOrDefault(item) < entry.count) throw new RefusedException("INVALID_ARGUMENT", $"There are no {entry.count} {entry.itemId}.");
            Gains.Spent(account, item, entry.count, asked.reason);
            own.Add(item, -entry.count);
        }
        return own.Tell(account);
    }

    InventoryResponse Tell(Account account) => new()
    {
        entries = [.. items.Select(item => new InventoryEntry { itemId = item.Key, count = item.Value })], timedChocolateBatches = Chocolate.Timed(account),
        serverNowMs = account.NowMs, updatedAtUtc = account.Now.UtcDateTime.ToString("O", CultureInfo.InvariantCulture),
    };

    [GeneratedRegex("^[A-Za-z0-9_|:-]{1,100}$")]
    private static partial Regex ItemName();
}
