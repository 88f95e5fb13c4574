using System.Collections.Frozen;
using System.Globalization;

/// <summary>
/// What each item is called, and where it lies, for the game and its server. A new ticket is one line here. Bags show
/// them in this order.
/// </summary>
public static class AccountItems
{
    public static IReadOnlyList<AccountItem> All { get; } =
    [
        new(
            ItemIDType.CrystalStone,
            ItemPlace.Wallet,
            "CrystalStone",
            static own => ref own.crystalStones,
            "crystalstones",
            "shinestone"
        ),
        new(ItemIDType.CrystalFragment, ItemPlace.Collection, "crystalFragments", static own =>
            ref own.crystalFragments
        ),
        new(
            ItemIDType.StarGem,
            ItemPlace.Wallet,
            "StarGem",
            static own => ref own.starGem,
            "stargems",
            "sc",
            "shinecrystal",
            "shinecrystals",
            "hard"
        ),
        new(ItemIDType.StarSeed, ItemPlace.Wallet, "StarSeed", static own => ref own.starSeed, "starseeds"),
        new(ItemIDType.GoldenKey, ItemPlace.Keys, "goldenKey", static own => ref own.goldenKey, "goldkey", "secretkey"),
        new(ItemIDType.DimensionKey, ItemPlace.Keys, "dimensionKey", static own => ref own.dimensionKey),
        new(ItemIDType.RootKey, ItemPlace.Keys, "rootKey", static own => ref own.rootKey),
        new(ItemIDType.Grindstone, ItemPlace.Wallet, "Grindstone", static own => ref own.grindstone, "grindstones"),
        new(
            ItemIDType.PhantasmStone,
            ItemPlace.Wallet,
            "PhantasmStone",
            static own => ref own.phantasmStone,
            "phantasmstones",
            "fantasystone",
            "fantasystones"
        ),
        new(ItemIDType.FragmentBronik, ItemPlace.Heroes, "fragmentbronik", static own => ref own.fragmentBronik)
        {
            Hero = PlayerType.Warrior,
        },
        new(ItemIDType.FragmentBelfa, ItemPlace.Heroes, "fragmentbelfa", static own => ref own.fragmentBelfa)
        {
            Hero = PlayerType.Mage,
        },
        new(ItemIDType.FragmentLuen, ItemPlace.Heroes, "fragmentluen", static own => ref own.fragmentLuen)
        {
            Hero = PlayerType.Archer,
        },
        new(ItemIDType.FragmentBrogan, ItemPlace.Heroes, "fragmentbrogan", static own => ref own.fragmentBrogan)
        {
            Hero = PlayerType.Dwarf,
        },
        new(ItemIDType.FragmentMukhyeon, ItemPlace.Heroes, "fragmentmukhyeon", static own => ref own.fragmentMukhyeon)
        {
            Hero = PlayerType.Dudi,
        },
        new(ItemIDType.FragmentE100, ItemPlace.Heroes, "fragmente100", static own => ref own.fragmentE100)
        {
            Hero = PlayerType.E100,
        },
        new(ItemIDType.FragmentKaen, ItemPlace.Heroes, "fragmentkaen", static own => ref own.fragmentKaen)
        {
            Hero = PlayerType.Kaen,
        },
        new(ItemIDType.FragmentKaron, ItemPlace.Heroes, "fragmentkaron", static own => ref own.fragmentKaron)
        {
            Hero = PlayerType.Karon,
        },
        new(ItemIDType.FragmentTsubaki, ItemPlace.Heroes, "fragmenttsubaki", static own => ref own.fragmentTsubaki)
        {
            Hero = PlayerType.Tsubaki,
        },
        new(
            ItemIDType.FragmentSilvia,
            ItemPlace.Heroes,
            "fragmentsilvia",
            static own => ref own.fragmentSilvia,
            "fragmentsylvia"
        )
        {
            Hero = PlayerType.Silvia,
        },
        new(ItemIDType.FragmentShaman, ItemPlace.Heroes, "fragmentshaman", static own => ref own.fragmentShaman)
        {
            Hero = PlayerType.Shaman,
        },
        new(ItemIDType.FragmentShinobi, ItemPlace.Heroes, "fragmentshinobi", static own => ref own.fragmentShinobi)
        {
            Hero = PlayerType.Shinobi,
        },
        new(
            ItemIDType.FragmentChatri,
            ItemPlace.Heroes,
            "common_reward_v2|character|2044|fragmentChatri||",
            static own => ref own.fragmentChatri
        ),
        new(ItemIDType.FragmentNiv, ItemPlace.Heroes, "common_reward_v2|character|2045|fragmentNiv||", static own =>
            ref own.fragmentNiv
        )
        {
            Hero = PlayerType.Niv,
        },
        new(
            ItemIDType.FragmentLyncia,
            ItemPlace.Heroes,
            "common_reward_v2|character|2046|fragmentLyncia||",
            static own => ref own.fragmentLyncia
        ),
        new(ItemIDType.FragmentZin, ItemPlace.Heroes, "common_reward_v2|character|2047|fragmentZin||", static own =>
            ref own.fragmentZin
        ),
        new(ItemIDType.FragmentRumey, ItemPlace.Heroes, "common_reward_v2|character|2048|fragmentRumey||", static own =>
            ref own.fragmentRumey
        ),
        new(ItemIDType.PreservedFood, ItemPlace.Collection, "preservedFood", static own => ref own.preservedFood),
        new(ItemIDType.Chocolate, ItemPlace.Collection, "chocolate", static own => ref own.chocolate),
        new(
            ItemIDType.UniversalFragment,
            ItemPlace.Collection,
            "universalFragment",
            static own => ref own.universalFragment,
            "universalpiece"
        ),
        new(ItemIDType.EventCoin, ItemPlace.Collection, "eventCoin", static own => ref own.eventCoin),
        new(ItemIDType.BorderBlockadeSeason1Coin, ItemPlace.Bag, "2039"),
        new(
            ItemIDType.SkinTicket,
            ItemPlace.Bag,
            "skin_ticket",
            static own => ref own.skinTicket,
            "costumeticket",
            "heroskinticket",
            "fashionticket"
        ),
        new(
            ItemIDType.PickupCatalystStone,
            ItemPlace.Bag,
            "pickup_catalyst_stone",
            static own => ref own.pickupCatalystStone,
            "dimensionalcatalyststone",
            "pickupcatalyst"
        ),
        new(
            ItemIDType.AccelerationTicket,
            ItemPlace.Bag,
            "acceleration_ticket",
            static own => ref own.accelerationTicket,
            "sweepticket"
        ),
        new(
            ItemIDType.TicketSunnyBeachBelpa,
            ItemPlace.Bag,
            "ticket_sunny_beach_belpa",
            static own => ref own.ticketSunnyBeachBelpa,
            "sunnybeachbelpaticket"
        ),
        new(ItemIDType.StoneShard, ItemPlace.Bag, "stone_shard", static own => ref own.stoneShard),
        new(ItemIDType.EquipmentTicketNormal, ItemPlace.Bag, "equipment_ticket_normal", static own =>
            ref own.equipmentTicketNormal
        ),
        new(ItemIDType.EquipmentFragmentNormal, ItemPlace.Collection, "equipmentFragmentNormal", static own =>
            ref own.equipmentFragmentNormal
        ),
        new(ItemIDType.EquipmentFragmentAdvanced, ItemPlace.Collection, "equipmentFragmentAdvanced", static own =>
            ref own.equipmentFragmentAdvanced
        ),
        new(ItemIDType.EquipmentFragmentRare, ItemPlace.Collection, "equipmentFragmentRare", static own =>
            ref own.equipmentFragmentRare
        ),
        new(ItemIDType.EquipmentFragmentEpic, ItemPlace.Collection, "equipmentFragmentEpic", static own =>
            ref own.equipmentFragmentEpic
        ),
        new(ItemIDType.EquipmentFragmentLegend, ItemPlace.Collection, "equipmentFragmentLegend", static own =>
            ref own.equipmentFragmentLegend
        ),
        new(ItemIDType.EquipmentTicketAdvanced, ItemPlace.Bag, "equipment_ticket_advanced", static own =>
            ref own.equipmentTicketAdvanced
        ),
        new(ItemIDType.EquipmentTicketRare, ItemPlace.Bag, "equipment_ticket_rare", static own =>
            ref own.equipmentTicketRare
        ),
        new(ItemIDType.EquipmentTicketEpic, ItemPlace.Bag, "equipment_ticket_epic", static own =>
            ref own.equipmentTicketEpic
        ),
        new(ItemIDType.UnknownEquipmentNormal, ItemPlace.Bag, "unknown_equipment_normal", static own =>
            ref own.unknownEquipmentNormal
        ),
        new(ItemIDType.UnknownEquipmentAdvanced, ItemPlace.Bag, "unknown_equipment_advanced", static own =>
            ref own.unknownEquipmentAdvanced
        ),
        new(ItemIDType.UnknownEquipmentRare, ItemPlace.Bag, "unknown_equipment_rare", static own =>
            ref own.unknownEquipmentRare
        ),
        new(ItemIDType.UnknownEquipmentEpic, ItemPlace.Bag, "unknown_equipment_epic", static own =>
            ref own.unknownEquipmentEpic
        ),
        new(ItemIDType.UnknownEquipmentLegend, ItemPlace.Bag, "unknown_equipment_legend", static own =>
            ref own.unknownEquipmentLegend
        ),
        new(ItemIDType.MoonEnergy, ItemPlace.Bag, "2049"),
        new(ItemIDType.HalloweenEventCurrency, ItemPlace.Bag, "2050"),
        new(ItemIDType.TimedChocolate, ItemPlace.Batches, "timed_chocolate"),
        new(ItemIDType.PassExp, ItemPlace.Pass, "PassExp"),
        new(ItemIDType.GoldCoin, ItemPlace.Run, "gold", Count: null, "coins"),
        new(ItemIDType.Key, ItemPlace.Run, "key", Count: null, "keys", "silverkey"),
        new(ItemIDType.PickAxe, ItemPlace.Run, "pickaxe", Count: null, "pickaxes", "pickax"),
    ];

    static readonly FrozenDictionary<ItemIDType, AccountItem> _byItem = All.ToFrozenDictionary(static known =>
        known.Item
    );

    /// <summary>
    /// All names in their plain form. Coins of events aren't here: their names are numbers, which <see cref="ItemOf"/>
    /// reads by itself.
    /// </summary>
    static readonly FrozenDictionary<string, ItemIDType> _byName = All.Where(static known =>
            !char.IsAsciiDigit(known.Name[0])
        )
        .SelectMany(
            static known => known.Others.Append(known.Name).Append($"{known.Item}").Select(Plain).Distinct(),
            static (known, name) => (name, known.Item)
        )
        .ToFrozenDictionary(static entry => entry.name, static entry => entry.Item);

    /// <summary>Null for an item that no account owns, such as a blessing.</summary>
    public static AccountItem? Of(ItemIDType item) => _byItem.GetValueOrDefault(item);

    /// <summary>The item of that name; null for a name that stands for nothing that an account owns.</summary>
    public static AccountItem? Find(string name) => ItemOf(name) is { } item ? Of(item) : null;

    /// <summary>
    /// The item of a reward that the server says to have put in that place. Null for an item that doesn't lie there: a
    /// wrong guess would overwrite a true count.
    /// </summary>
    public static AccountItem? Find(string reward, ItemPlace place)
    {
        bool isCommon = CommonRewardDescriptor.TryParse(reward, out CommonRewardDescriptor common);
        if (isCommon && common.Place != place)
            return null;
        string name = isCommon ? common.StorageKey : reward.Trim();
        if (Find(name) is not { } known || known.Place != place)
            return null;
        bool isCalledSo = place switch
        {
            // In the collection each item has only one spelling.
            ItemPlace.Collection => name == known.Name,
            // Heroes who came later are named only by common rewards.
            ItemPlace.Heroes => isCommon || !CommonRewardDescriptor.TryParse(known.Name, out _),
            _ => true,
        };
        return isCalledSo ? known : null;
    }

    /// <summary>
    /// The item that letters, prices and answers mean by a name, even if no account can own it. They spell names in
    /// many ways: "stone_shard" and "stoneShard" are the same. Null for an unknown name.
    /// </summary>
    public static ItemIDType? ItemOf(string? name)
    {
        if (name is null)
            return null;
        // Unknown items can neither be shown nor kept, and only pieces of heroes may say that they lie with the heroes.
        if (CommonRewardDescriptor.TryParse(name, out CommonRewardDescriptor common))
            return
                Of((ItemIDType)common.ItemId) is { } known
                && (known.Place == ItemPlace.Heroes || common.Place != ItemPlace.Heroes)
                ? known.Item
                : null;
        if (_byName.TryGetValue(Plain(name), out ItemIDType item))
            return item;
        // Other items are named by their number, with or without the prefix, or as the enum calls them.
        string number = name.Trim();
        if (number.StartsWith(CommonRewardDescriptor.ItemPrefix, StringComparison.OrdinalIgnoreCase))
            number = number[CommonRewardDescriptor.ItemPrefix.Length..];
        if (int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int id))
            return id > 0 ? (ItemIDType)id : null;
        return Enum.TryParse(name, ignoreCase: true, out item) && Enum.IsDefined(item) ? item : null;
    }

    /// <summary>The item's name in the account's bag on the server; null for what isn't kept there.</summary>
    public static string? NameInBag(ItemIDType item) =>
        Of(item) is { Place: ItemPlace.Bag or ItemPlace.Heroes } known ? known.Name : null;

    /// <summary>The item's name in small letters, with underscores: "skin_ticket".</summary>
    public static string Underlined(ItemIDType item) =>
        string.Concat(
            $"{item}".Select(
                static (letter, at) =>
                    char.IsUpper(letter) && at > 0
                        ? $"_{char.ToLowerInvariant(letter)}"
                        : $"{char.ToLowerInvariant(letter)}"
            )
        );

    /// <summary>The form in which names are compared, so that their spelling doesn't matter.</summary>
    public static string Plain(string name) =>
        name.Trim().Replace("_", "").Replace("-", "").Replace(" ", "").ToLowerInvariant();

    public static AccountItem? PiecesOf(PlayerType hero)
    {
        foreach (AccountItem known in All)
            if (known.Hero == hero)
                return known;
        return null;
    }

    /// <summary>
    /// How many of an item lie in the account's bags; null for an item that doesn't belong there, such as a currency.
    /// </summary>
    public static int? CountOf(ServerAuthorityData own, ItemIDType item) => InBags(item)?.Invoke(own);

    /// <summary>False, without any change, for an item that isn't counted there.</summary>
    public static bool TrySetCount(ServerAuthorityData own, ItemIDType item, long count)
    {
        if (InBags(item) is not { } place)
            return false;
        place(own) = (int)Math.Clamp(count, 0, int.MaxValue);
        return true;
    }

    public static IEnumerable<AccountItem> In(params IReadOnlyList<ItemPlace> places) =>
        All.Where(known => places.Contains(known.Place));

    static CountInSave? InBags(ItemIDType item) =>
        Of(item) is { Place: ItemPlace.Collection or ItemPlace.Bag or ItemPlace.Heroes } known ? known.Count : null;
}
