using System.Collections.Frozen;
using System.Globalization;

namespace Server;

/// <summary>The items that have no other place in the account, such as tickets and boxes.</summary>
sealed class Inventory
{
    /// <summary>
    /// All valid names of items. If a request could invent names, it could fill the account's records with them, and
    /// reading those holds up everybody else.
    /// </summary>
    static readonly FrozenSet<string> _names = Enum.GetValues<ItemIDType>()
        .SelectMany(static item => new[] { Rewards.NameOf(item), $"{item}", $"{item:D}" })
        .ToFrozenSet(StringComparer.Ordinal);

    public Dictionary<string, int> items = [];

    public static Inventory Of(Account account)
    {
        Inventory own = account.Get<Inventory>();
        // Earlier versions stored fragments of heroes under any spelling. They are added up here, or some of them would
        // be hidden.
        List<string> spellings = [.. own.items.Keys.Where(static name => HeroFragments.NameInBag(name) != name)];
        foreach (string spelling in spellings)
        {
            own.items.Remove(spelling, out int count);
            own.Add(HeroFragments.NameInBag(spelling), count);
        }
        return own;
    }

    /// <param name="count">Below zero to take some, which must be there.</param>
    /// <returns>How many of the item the account has now.</returns>
    public int Add(string item, long count)
    {
        int now = (int)Math.Min(items.GetValueOrDefault(item) + count, int.MaxValue);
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
    /// Whether this is an item of a newer version of the game, which is named by its number. <see cref="Gains"/> limits
    /// how many different ones are stored.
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
