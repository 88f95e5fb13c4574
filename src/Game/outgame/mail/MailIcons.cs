using System.Collections.Frozen;
using System.Globalization;
using Engine;

/// <summary>The pictures of what letters hold. What has none isn't shown.</summary>
public static class MailIcons
{
    static readonly FrozenDictionary<string, ItemIDType> _items = new (string Name, ItemIDType Item)[]
    {
        ("gold", ItemIDType.GoldCoin), ("coins", ItemIDType.GoldCoin), ("keys", ItemIDType.Key), ("pickaxes", ItemIDType.PickAxe), ("crystalstones", ItemIDType.CrystalStone), ("crystalfragments", ItemIDType.CrystalFragment),
        ("shinecrystal", ItemIDType.StarGem), ("shinecrystals", ItemIDType.StarGem), ("sc", ItemIDType.StarGem), ("universalpiece", ItemIDType.UniversalFragment), ("sunnybeachbelpaticket", ItemIDType.TicketSunnyBeachBelpa),
    }.Concat(Enum.GetValues<ItemIDType>().Select(static item => (Plain($"{item}"), item))).ToFrozenDictionary(static one => one.Item1, static one => one.Item2);

    /// <summary>Null for what no catalog knows.</summary>
    public static Picture? Find(string gift) => IdOf(gift) is { } id ? DataManager.Instance?.ItemDB?.GetItemByID(id)?.itemIcon : null;

    static int? IdOf(string gift) =>
        string.IsNullOrWhiteSpace(gift) ? null
        : CommonRewardDescriptor.TryParse(gift, out CommonRewardDescriptor common) ? common.ItemId
        : int.TryParse(gift, NumberStyles.Integer, CultureInfo.InvariantCulture, out int id) ? id
        : _items.TryGetValue(Plain(gift), out ItemIDType item) ? (int)item : null;

    static string Plain(string name) => name.Trim().Replace(" ", "").Replace("_", "").Replace("-", "").ToLowerInvariant();
}
