using System.Collections.Frozen;
using System.Globalization;

/// <summary>The names by which letters, prices and answers call items. They spell them in many ways: "stone_shard" and "stoneShard" are one.</summary>
public static class ItemNames
{
    /// <summary>Coins of events are known by their numbers and exact names.</summary>
    static readonly FrozenDictionary<string, ItemIDType> _items = AccountItems.All.Where(static known => !char.IsAsciiDigit(known.Name[0]))
        .SelectMany(static known => known.Others.Append(known.Name).Append($"{known.Item}").Select(Plain).Distinct(), static (known, name) => (name, known.Item))
        .ToFrozenDictionary(static entry => entry.name, static entry => entry.Item);

    /// <summary>Null for a name that stands for no item.</summary>
    public static ItemIDType? Find(string? name)
    {
        if (string.IsNullOrWhiteSpace(name)) return null;
        if (CommonRewardDescriptor.TryParse(name, out CommonRewardDescriptor common)) return (ItemIDType)common.ItemId;
        if (_items.TryGetValue(Plain(name), out ItemIDType item)) return item;
        string number = name.Trim();
        if (number.StartsWith(CommonRewardDescriptor.ItemPrefix, StringComparison.OrdinalIgnoreCase)) number = number[CommonRewardDescriptor.ItemPrefix.Length..];
        if (int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int id)) return id > 0 ? (ItemIDType)id : null;
        return Enum.TryParse(name, ignoreCase: true, out item) && Enum.IsDefined(item) ? item : null;
    }

    /// <summary>How the account's bag on the server calls it; null for what isn't kept there.</summary>
    public static string? ServerKeyOf(ItemIDType item) => AccountItems.Of(item) is { Place: ItemPlace.Bag or ItemPlace.Heroes } known ? known.Name : null;

    /// <summary>In small letters, with a line between the words: "skin_ticket".</summary>
    public static string Underlined(ItemIDType item) => string.Concat($"{item}".Select(static (letter, at) => char.IsUpper(letter) && at > 0 ? $"_{char.ToLowerInvariant(letter)}" : $"{char.ToLowerInvariant(letter)}"));

    /// <summary>As it is compared, however it is spelled.</summary>
    public static string Plain(string name) => name.Trim().Replace("_", "").Replace("-", "").Replace(" ", "").ToLowerInvariant();
}
