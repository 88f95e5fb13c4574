namespace Server;

/// <summary>What the server gives by itself, in mails, for a day or in exchange.</summary>
static class Rewards
{
    const string Bag = "inventory";

    /// <summary>Puts a gift where the account keeps such things.</summary>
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

    /// <summary>Gives all gifts. Each thing is told once, with how many there are in the end.</summary>
    public static List<MailGrantedRewardDto> GiveAll(Account account, IEnumerable<Gift> gifts) =>
        [
            .. gifts
                .GroupBy(static gift => gift.item, static gift => gift.count)
                .Select(sum => Give(account, new Gift { item = sum.Key, count = sum.Sum() })),
        ];

    /// <summary>Takes so many things. False, and nothing is taken, when there are too few.</summary>
    /// <param name="count">Above zero.</param>
    /// <param name="reason">What they pay for, as <see cref="GainRule.paidFor"/> may name it.</param>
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

    /// <summary>Tells a change, with how many there are now.</summary>
    /// <param name="change">Below zero for what was taken.</param>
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

    /// <summary>The name and place of an item. Whatever has no place of its own lies in the bag.</summary>
    static (string Name, string Channel) PlaceOf(ItemIDType item) =>
        AccountItems.Of(item) is { } known ? (known.Name, known.Channel) : (AccountItems.Underlined(item), Bag);
}
