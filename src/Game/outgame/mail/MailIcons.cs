using Engine;

/// <summary>The pictures of what letters hold. What has none isn't shown.</summary>
public static class MailIcons
{
    /// <summary>Null for what no catalog knows.</summary>
    public static Picture? Find(string gift) => IdOf(gift) is { } id ? DataManager.Instance?.ItemDB?.GetItemByID(id)?.itemIcon : null;

    static int? IdOf(string gift)
    {
        if (string.IsNullOrWhiteSpace(gift)) return null;
        if (CommonRewardDescriptor.TryParse(gift, out CommonRewardDescriptor common)) return common.ItemId;
        string name = gift.Trim().Replace(" ", "").Replace("_", "").Replace("-", "").ToLowerInvariant() switch
        {
            "gold" or "coins" => nameof(ItemIDType.GoldCoin),
            "keys" => nameof(ItemIDType.Key),
            "pickaxes" => nameof(ItemIDType.PickAxe),
            "crystalstones" => nameof(ItemIDType.CrystalStone),
            "crystalfragments" => nameof(ItemIDType.CrystalFragment),
            "shinecrystal" or "shinecrystals" or "sc" => nameof(ItemIDType.StarGem),
            "universalpiece" => nameof(ItemIDType.UniversalFragment),
            "sunnybeachbelpaticket" => nameof(ItemIDType.TicketSunnyBeachBelpa),
            var other => other,
        };
        // Also a number.
        return Enum.TryParse(name, ignoreCase: true, out ItemIDType item) ? (int)item : null;
    }
}
