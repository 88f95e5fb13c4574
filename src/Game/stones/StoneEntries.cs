/// <summary>Turns the stones that the save keeps into those that the server sends and gets, and back.</summary>
static class StoneEntries
{
    /// <summary>Stones without a name are left out.</summary>
    public static List<StoneSaveData> FromServer(List<StoneEntryFb>? source) =>
        [
            .. (source ?? [])
                .Where(static stone => !string.IsNullOrEmpty(stone.instanceId))
                .Select(static stone =>
                {
                    // An index outside the sockets becomes -1, the mark of a stone that isn't set.
                    // The sockets run from 0 to EquipSlotCount - 1, so an index equal to
                    // EquipSlotCount also ends as -1.
                    int slot = StoneManager.IsValidEquipSlot(stone.equipSlotIndex) ? stone.equipSlotIndex : -1;
                    // isEquipped follows from the checked slot and the server's own flag isn't
                    // read: an entry flagged as set but with index -1 is stored as loose. The two
                    // fields therefore agree in what is returned.
                    return new StoneSaveData
                    {
                        instanceId = stone.instanceId,
                        itemId = stone.itemId,
                        rarity = stone.rarity,
                        equipSlotIndex = slot,
                        isEquipped = slot >= 0,
                        isProtected = stone.isProtected,
                        rerollCount = Math.Max(0, stone.rerollCount),
                        optionLocks = LocksOf(stone.optionLocks),
                        subOptions =
                        [
                            .. stone.subOptions.Select(static option => new StoneSubOptionSave
                            {
                                optionKey = option.optionKey,
                                statType = option.statType,
                                modifierType = option.modifierType,
                                optionRarity = option.optionRarity,
                                value = option.value,
                            }),
                        ],
                    };
                }),
        ];

    /// <summary>One flag for each place that an option can have.</summary>
    public static bool[] LocksOf(IReadOnlyList<bool>? source) =>
        [
            .. Enumerable
                .Range(0, StoneInstance.OptionLockSlotCount)
                .Select(place => place < source?.Count && source[place]),
        ];

    /// <summary>
    /// Takes an option in play, whose stat, modifier and rarity are enums, and sends them as their
    /// numbers. StoneManager.Grant hands this method to ConvertAll for the options of a found
    /// stone, and the parameter type picks it among the overloads of the same name.
    /// </summary>
    public static StoneSubOptionEntryFb ToServer(StoneSubOption option) =>
        new()
        {
            optionKey = option.optionKey ?? "",
            statType = (int)option.statType,
            modifierType = (int)option.modifierType,
            optionRarity = (int)option.optionRarity,
            value = option.value,
        };

    /// <summary>
    /// The slot goes out as it is, without the check that FromServer makes. Either sign is enough
    /// for isEquipped: index 0 with the flag unset is sent as true, and a set flag stays true at
    /// index -1. Here source must not be null, unlike in the overload for saved options.
    /// </summary>
    public static List<StoneEntryFb> ToServer(List<StoneSaveData> source) =>
        [
            .. source
                .Where(static stone => !string.IsNullOrEmpty(stone.instanceId))
                .Select(static stone => new StoneEntryFb
                {
                    instanceId = stone.instanceId!, // Those without one are left out.
                    itemId = stone.itemId,
                    rarity = stone.rarity,
                    equipSlotIndex = stone.equipSlotIndex,
                    isEquipped = stone.equipSlotIndex >= 0 || stone.isEquipped,
                    isProtected = stone.isProtected,
                    rerollCount = Math.Max(0, stone.rerollCount),
                    optionLocks = [.. LocksOf(stone.optionLocks)],
                    subOptions = ToServer(stone.subOptions),
                }),
        ];

    /// <summary>
    /// A stone saved without a list of options is sent with an empty one. The numbers are copied
    /// unchecked, since the save holds them as numbers already. The order must stay, because locks
    /// belong to places: the lock at place 1 guards the option at place 1.
    /// </summary>
    public static List<StoneSubOptionEntryFb> ToServer(List<StoneSubOptionSave>? source) =>
        [
            .. (source ?? []).Select(static option => new StoneSubOptionEntryFb
            {
                optionKey = option.optionKey ?? "",
                statType = option.statType,
                modifierType = option.modifierType,
                optionRarity = option.optionRarity,
                value = option.value,
            }),
        ];
}
