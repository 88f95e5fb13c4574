using System.Collections.Frozen;
using System.Globalization;

namespace Server;

/// <summary>Tickets, boxes and whatever else the account keeps.</summary>
sealed class Inventory
{
    /// <summary>
    /// All names that things have. Whoever could invent things would fill his records with them, and all others wait
    /// while those are read.
    /// </summary>
    static readonly FrozenSet<string> _names = Enum.GetValues<ItemIDType>()
        .SelectMany(static item => new[] { Rewards.NameOf(item), $"{item}", $"{item:D}" })
        .ToFrozenSet(StringComparer.Ordinal);

    public Dictionary<string, int> items = [];

    public static Inventory Of(Account account)
    {
        Inventory own = account.Get<Inventory>();
        // Earlier versions kept pieces under any spelling, and two heaps of the same thing would hide one another.
        List<string> spellings = [.. own.items.Keys.Where(static name => HeroFragments.NameInBag(name) != name)];
        foreach (string spelling in spellings)
        {
            own.items.Remove(spelling, out int count);
            own.Add(HeroFragments.NameInBag(spelling), count);
        }
        return own;
    }

    /// <returns>How many there are now.</returns>
    public int Add(string item, long count)
    {
        int now = (int)Math.Clamp(items.GetValueOrDefault(item) + count, 0, int.MaxValue);
        if (now > 0)
            items[item] = now;
        else
            items.Remove(item);
        return now;
    }

    /// <inheritdoc cref="Add(string, long)"/>
    public int Add(ItemIDType item, long count) => Add(Rewards.NameOf(item), count);

    [Function("inventoryGetInventory")]
    static InventoryResponse Get(Account account) => Of(account).Tell(account);

    [Function("gameInventoryGrantItems", Again = nameof(Get))]
    static InventoryResponse Grant(Account account, InventoryGrantRequest asked)
    {
        Inventory own = Of(account);
        foreach (InventoryEntry entry in asked.grants)
        {
            string item = HeroFragments.NameInBag(entry.itemId);
            bool isItem = entry.count > 0 && (_names.Contains(item) || IsOfLaterGame(item));
            if (!isItem || !Gains.TryTake(account, item, entry.count, asked.reason))
                throw new RefusedException("INVALID_ARGUMENT", $"{entry.count} {entry.itemId} can't have been found.");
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
            string item = HeroFragments.NameInBag(entry.itemId);
            if (entry.count < 1 || own.items.GetValueOrDefault(item) < entry.count)
                throw new RefusedException("INVALID_ARGUMENT", $"There are no {entry.count} {entry.itemId}.");
            Gains.Spent(account, item, entry.count, asked.reason);
            own.Add(item, -entry.count);
        }
        return own.Tell(account);
    }

    /// <summary>
    /// Things that came after this catalog are called by their numbers. <see cref="Gains"/> keeps only so many of them.
    /// </summary>
    static bool IsOfLaterGame(string item)
    {
        const string Start = "common_item_";
        return item.StartsWith(Start, StringComparison.Ordinal)
            && item.Length <= Start.Length + 5
            && int.TryParse(item.AsSpan(Start.Length), NumberStyles.None, CultureInfo.InvariantCulture, out _);
    }

    InventoryResponse Tell(Account account) =>
        new()
        {
            entries = [.. items.Select(item => new InventoryEntry { itemId = item.Key, count = item.Value })],
            timedChocolateBatches = Chocolate.Timed(account),
            serverNowMs = account.NowMs,
            updatedAtUtc = account.NowText,
        };
}
