/*
 * Translates between the server's names of items and ItemIDType. Find tries the common reward
 * form, then the table of plain names, then a number, and last the exact enum name; the first that
 * fits wins. ServerKeyOf goes the other way and picks the spelling by the item's range: plain, as
 * a fragment key, or in snake case, so that StoneShard becomes "stone_shard". Plain strips
 * separators and case, both for the table's enum names and for the names looked up in it.
 */
using System.Collections.Frozen;
using System.Globalization;

/// <summary>The names by which the server calls items. It spells them in many ways: "stone_shard" and "stoneShard" are one.</summary>
public static class ItemNames
{
    /// <summary>
    /// Names added by hand must already be in the form that Plain returns, in lower case without
    /// "_", "-" or spaces, or Find can't reach them. "crystal_stones", for one, is looked up as
    /// "crystalstones".
    /// </summary>
    static readonly FrozenDictionary<string, ItemIDType> _items = Enum.GetValues<ItemIDType>().Where(HasPlainName).Select(item => (Name: Plain(item.ToString()), Item: item)).Concat(new (string Name, ItemIDType Item)[]
    {
        ("gold", ItemIDType.GoldCoin), ("keys", ItemIDType.Key), ("pickaxes", ItemIDType.PickAxe), ("crystalstones", ItemIDType.CrystalStone), ("shinestone", ItemIDType.CrystalStone), ("crystalfragments", ItemIDType.CrystalFragment),
        ("sc", ItemIDType.StarGem), ("shinecrystal", ItemIDType.StarGem), ("shinecrystals", ItemIDType.StarGem), ("costumeticket", ItemIDType.SkinTicket), ("heroskinticket", ItemIDType.SkinTicket),
        ("fashionticket", ItemIDType.SkinTicket), ("universalpiece", ItemIDType.UniversalFragment), ("dimensionalcatalyststone", ItemIDType.PickupCatalystStone), ("pickupcatalyst", ItemIDType.PickupCatalystStone), ("sweepticket", ItemIDType.AccelerationTicket),
        ("secretkey", ItemIDType.GoldenKey), ("grindstones", ItemIDType.Grindstone), ("phantasmstones", ItemIDType.PhantasmStone), ("fantasystone", ItemIDType.PhantasmStone), ("fantasystones", ItemIDType.PhantasmStone),
    }).ToFrozenDictionary(entry => entry.Name, entry => entry.Item);

    /// <summary>Null for a name that stands for no item.</summary>
    public static ItemIDType? Find(string? name)
    {
        if (string.IsNullOrWhiteSpace(name)) return null;
        if (CommonRewardDescriptor.TryParse(name, out CommonRewardDescriptor common)) return (ItemIDType)common.ItemId;
        if (_items.TryGetValue(Plain(name), out ItemIDType item)) return item;
        string number = name.Trim();
        if (number.StartsWith(CommonRewardDescriptor.ItemPrefix, StringComparison.OrdinalIgnoreCase)) number = number[CommonRewardDescriptor.ItemPrefix.Length..];
        // NumberStyles.None takes digits only, without sign or spaces. Zero gives null, but a
        // positive number is cast without a check that the enum has it, so callers may get an
        // undefined item.
        if (int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int id)) return id > 0 ? (ItemIDType)id : null;
        // Reached by names that the table leaves out, such as SilverCoin in any case; with an
        // underscore it isn't found here. IsDefined is needed because Enum.TryParse also accepts
        // numbers that no item has, such as negative ones.
        return Enum.TryParse(name, ignoreCase: true, out item) && Enum.IsDefined(item) ? item : null;
    }

    /// <summary>How the account's bag on the server calls it; null for what isn't kept there.</summary>
    public static string? ServerKeyOf(ItemIDType item) => item switch
    {
        >= ItemIDType.FragmentBronik and <= ItemIDType.FragmentSilvia or ItemIDType.FragmentShinobi or ItemIDType.FragmentShaman => Plain(item.ToString()),
        >= ItemIDType.FragmentChatri and <= ItemIDType.FragmentRumey => CommonRewardDescriptor.KeyOfFragment((int)item, "f" + item.ToString()[1..]),
        >= ItemIDType.EquipmentTicketNormal and <= ItemIDType.UnknownEquipmentLegend or ItemIDType.SkinTicket or ItemIDType.PickupCatalystStone or ItemIDType.TicketSunnyBeachBelpa
            or ItemIDType.StoneShard or ItemIDType.AccelerationTicket => string.Concat(item.ToString().Select((letter, at) => char.IsUpper(letter) && at > 0 ? $"_{char.ToLowerInvariant(letter)}" : $"{char.ToLowerInvariant(letter)}")),
        _ => null,
    };

    /// <summary>Silver and raid coins are known only by their exact names.</summary>
    static bool HasPlainName(ItemIDType item) =>
        item is >= ItemIDType.GoldCoin and <= ItemIDType.FragmentRumey or >= ItemIDType.PassExp and <= ItemIDType.PhantasmStone && item is not (ItemIDType.SilverCoin or ItemIDType.BorderBlockadeSeason1Coin);

    /// <summary>As it is compared, however it is spelled.</summary>
    public static string Plain(string name) => name.Trim().Replace("_", "").Replace("-", "").Replace(" ", "").ToLowerInvariant();
}
