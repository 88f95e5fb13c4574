using System.Globalization;

/// <summary>How letters spell what they hold. Each thing has one name here, and an unknown one has none.</summary>
public static partial class MailService
{
    const string Gold = "gold", Key = "key", Pickaxe = "pickaxe", Satiety = "satiety", TimedChocolate = "timed_chocolate", Fragment = "fragment";

    /// <summary>With what each is called besides its own name.</summary>
    static readonly IReadOnlyList<(string Type, ItemIDType? Item, string[] Others)> _named =
    [
        (Gold, ItemIDType.GoldCoin, []), (Key, ItemIDType.Key, ["keys"]), (Pickaxe, ItemIDType.PickAxe, ["pickaxes"]), (Satiety, null, ["stamina"]),
        ("crystal_stone", ItemIDType.CrystalStone, ["crystalstones"]), ("crystal_fragment", ItemIDType.CrystalFragment, ["crystalfragments"]), ("star_gem", ItemIDType.StarGem, ["stargems", "shinecrystal", "shinecrystals", "sc"]),
        ("golden_key", ItemIDType.GoldenKey, ["secretkey"]), ("dimension_key", ItemIDType.DimensionKey, []), ("root_key", ItemIDType.RootKey, []),
        ("star_seed", ItemIDType.StarSeed, ["starseeds"]), ("grindstone", ItemIDType.Grindstone, ["grindstones"]), ("phantasm_stone", ItemIDType.PhantasmStone, ["phantasmstones", "fantasystone", "fantasystones"]),
        ("preserved_food", ItemIDType.PreservedFood, []), ("chocolate", ItemIDType.Chocolate, []), (TimedChocolate, ItemIDType.TimedChocolate, []),
        ("universal_fragment", ItemIDType.UniversalFragment, ["universalpiece"]), ("event_coin", ItemIDType.EventCoin, []), ("pickup_catalyst_stone", ItemIDType.PickupCatalystStone, ["dimensionalcatalyststone"]),
        ("stone_shard", ItemIDType.StoneShard, []), ("skin_ticket", ItemIDType.SkinTicket, ["heroskinticket", "costumeticket"]),
        ("ticket_sunny_beach_belpa", ItemIDType.TicketSunnyBeachBelpa, []), ("acceleration_ticket", ItemIDType.AccelerationTicket, ["sweepticket"]),
        ("equipment_ticket_normal", ItemIDType.EquipmentTicketNormal, []), ("equipment_ticket_advanced", ItemIDType.EquipmentTicketAdvanced, []),
        ("equipment_ticket_rare", ItemIDType.EquipmentTicketRare, []), ("equipment_ticket_epic", ItemIDType.EquipmentTicketEpic, []),
        ("unknown_equipment_normal", ItemIDType.UnknownEquipmentNormal, []), ("unknown_equipment_advanced", ItemIDType.UnknownEquipmentAdvanced, []),
        ("unknown_equipment_rare", ItemIDType.UnknownEquipmentRare, []), ("unknown_equipment_epic", ItemIDType.UnknownEquipmentEpic, []), ("unknown_equipment_legend", ItemIDType.UnknownEquipmentLegend, []),
        ("equipment_fragment_normal", ItemIDType.EquipmentFragmentNormal, []), ("equipment_fragment_advanced", ItemIDType.EquipmentFragmentAdvanced, []),
        ("equipment_fragment_rare", ItemIDType.EquipmentFragmentRare, []), ("equipment_fragment_epic", ItemIDType.EquipmentFragmentEpic, []), ("equipment_fragment_legend", ItemIDType.EquipmentFragmentLegend, []),
    ];

    /// <summary>The one name of a thing, however it is spelled; empty for what is unknown.</summary>
    public static string ToCanonicalRewardType(string? raw)
    {
        if (string.IsNullOrWhiteSpace(raw)) return "";
        string trimmed = raw.Trim();
        if (CommonRewardDescriptor.TryParse(raw, out _)) return trimmed;
        if (int.TryParse(trimmed, NumberStyles.Integer, CultureInfo.InvariantCulture, out int id) && NameOf((ItemIDType)id) is { } numbered) return numbered;
        string name = NormalizeRewardType(raw);
        foreach ((string type, _, string[] others) in _named)
            if (NormalizeRewardType(type) == name || others.Contains(name)) return type;
        return name.StartsWith(Fragment, StringComparison.Ordinal) ? name : "";
    }

    /// <summary>Null for what is no item, such as satiety.</summary>
    internal static ItemIDType? ItemOf(string canonical)
    {
        foreach ((string type, ItemIDType? item, _) in _named)
            if (type == canonical) return item;
        return canonical.StartsWith(Fragment, StringComparison.Ordinal) && Enum.TryParse(canonical, ignoreCase: true, out ItemIDType hero) ? hero : null;
    }

    /// <summary>Null for an item that letters know by its names only, or not at all.</summary>
    static string? NameOf(ItemIDType item)
    {
        if (item is ItemIDType.PreservedFood or ItemIDType.Chocolate) return null;
        foreach ((string type, ItemIDType? known, _) in _named)
            if (known == item) return type;
        return Enum.GetName(item) is { } name && name.StartsWith(Fragment, StringComparison.OrdinalIgnoreCase) ? name.ToLowerInvariant() : null;
    }

    static string NormalizeRewardType(string raw) => raw.Trim().Replace(" ", "").Replace("_", "").Replace("-", "").ToLowerInvariant();

    /// <summary>The server counts it. The others lie in the bag of a run.</summary>
    static bool IsServerManagedRewardCanonical(string? canonical) =>
        !string.IsNullOrWhiteSpace(canonical) && canonical is not (Gold or Key or Pickaxe)
        && (canonical.StartsWith(Fragment, StringComparison.Ordinal) || CommonRewardDescriptor.TryParse(canonical, out _) || _named.Any(one => one.Type == canonical));
}
