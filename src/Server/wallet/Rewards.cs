namespace Server;

/// <summary>Gives rewards, and puts each item into the right place of the account.</summary>
static class Rewards
{
    const string Bag = "inventory";

    /// <summary>Adds a gift to the account.</summary>
    public static MailGrantedRewardDto Give(Account account, Gift gift, int times = 1)
    {
        (string name, string channel) = PlaceOf(gift.item);
        int count = (int)Math.Min((long)gift.count * times, int.MaxValue);
        int now = gift.item switch
        {
            ItemIDType.TimedChocolate => Chocolate.Add(account, count),
            ItemIDType.PassExp => PassPoints.Add(account, count),
            _ when channel == Bag => Inventory.Of(account).Add(name, count),
            _ => Purse.Of(account).Add(name, count),
        };
        return new()
        {
            itemId = name,
            count = count,
            channel = channel,
            finalCount = now,
        };
    }

    /// <summary>Gives several gifts. Each kind of item appears only once in the result, with its new total.</summary>
    public static List<MailGrantedRewardDto> GiveAll(Account account, IEnumerable<Gift> gifts) =>
        [
            .. gifts
                .GroupBy(static gift => gift.item, static gift => gift.count)
                .Select(sum => Give(account, new Gift { item = sum.Key, count = sum.Sum() })),
        ];

    /// <summary>
    /// Takes this many items from the account. If there are too few, it takes none and returns false.
    /// </summary>
    /// <param name="count">How many to take; must be above zero.</param>
    /// <param name="reason">The reason, which <see cref="GainRule.paidFor"/> may refer to.</param>
    public static bool TryTake(Account account, ItemIDType item, int count, string reason)
    {
        (string name, string channel) = PlaceOf(item);
        if (channel != Bag)
            return Purse.TryChange(account, name, -count, reason);
        Inventory bag = Inventory.Of(account);
        if (bag.items.GetValueOrDefault(name) < count)
            return false;
        bag.Add(name, -count);
        return true;
    }

    public static int CountOf(Account account, ItemIDType item)
    {
        (string name, string channel) = PlaceOf(item);
        return channel == Bag ? Inventory.Of(account).items.GetValueOrDefault(name) : Purse.Of(account)[name];
    }

    /// <summary>Describes a change for an answer, with the new total.</summary>
    /// <param name="change">The amount; below zero if it was taken.</param>
    public static RoutedRewardEntryDto Tell(Account account, ItemIDType item, int change)
    {
        (string name, string channel) = PlaceOf(item);
        return new()
        {
            itemId = name,
            count = change,
            channel = channel,
            finalCount = CountOf(account, item),
        };
    }

    public static string NameOf(ItemIDType item) => PlaceOf(item).Name;

    /// <summary>The name and place of an item. Items without a place of their own are in the inventory.</summary>
    static (string Name, string Channel) PlaceOf(ItemIDType item) =>
        AccountItems.Of(item) is { } known ? (known.Name, known.Channel) : (AccountItems.Underlined(item), Bag);
}
