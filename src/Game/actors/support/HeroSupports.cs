/// <summary>Which two heroes the player has chosen to support each hero. This is kept on the device.</summary>
public sealed class HeroSupports(SaveLoadDataManager save)
{
    /// <summary>
    /// Slots count from 0, so 0 and 1 are the valid numbers. Choose finds the other slot as 1 -
    /// slot, which works only while there are two.
    /// </summary>
    public const int Slots = 2;

    /// <summary>
    /// Keeps one loadout for each hero, the last one given, and empties slots whose support isn't allowed.
    /// </summary>
    public static List<CharacterSupportLoadoutLocalSave> Clean(List<CharacterSupportLoadoutLocalSave> source)
    {
        List<CharacterSupportLoadoutLocalSave> clean = [];
        foreach (CharacterSupportLoadoutLocalSave given in source)
        {
            // An entry whose owner isn't a hero is dropped whole, so the result may be shorter
            // than the source.
            PlayerType owner = given.ownerType;
            if (!HeroRecords.IsHero(owner))
                continue;
            bool first = given.passiveSlot1Assigned && CanSupport(given.passiveSlot1Type, owner);
            // When both slots name the same support, the first keeps it and the second is emptied.
            // If the first slot isn't assigned, nothing counts as twice, and the second may keep
            // its support.
            bool isTwice = first && given.passiveSlot1Type == given.passiveSlot2Type;
            bool second = given.passiveSlot2Assigned && CanSupport(given.passiveSlot2Type, owner) && !isTwice;
            // Unlike the passive slots, this one may hold the owner himself.
            bool active = given.activeSlotAssigned && HeroRecords.IsHero(given.activeSlotType);
            clean.Replace(
                loadout => loadout.ownerType == owner,
                new()
                {
                    ownerType = owner,
                    passiveSlot1Assigned = first,
                    passiveSlot1Type = first ? given.passiveSlot1Type : PlayerType.Total,
                    passiveSlot2Assigned = second,
                    passiveSlot2Type = second ? given.passiveSlot2Type : PlayerType.Total,
                    activeSlotAssigned = active,
                    activeSlotType = active ? given.activeSlotType : PlayerType.Total,
                }
            );
        }
        return clean;
    }

    /// <param name="slot">From 0. Null for an empty one.</param>
    public PlayerType? Of(PlayerType owner, int slot) => LoadoutOf(owner) is { } loadout ? Slot(loadout, slot) : null;

    /// <summary>Chooses a support. No hero supports himself, and none supports another one twice.</summary>
    public void Choose(PlayerType owner, int slot, PlayerType support, bool isSaved)
    {
        if (!CanSupport(support, owner))
            return;
        // A loadout begun here has two empty slots, so the check below can't refuse it and leave
        // an empty one behind.
        CharacterSupportLoadoutLocalSave loadout = LoadoutOf(owner) ?? Begin(owner);
        // For slot 0 this looks at slot 1, and the other way round. A support that already stands
        // there stays; it isn't moved.
        if (Slot(loadout, 1 - slot) == support)
            return;
        Set(loadout, slot, support);
        // Without this the choice changes only the data in memory, until something else saves it.
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void Clear(PlayerType owner, int slot, bool isSaved)
    {
        // An empty slot returns early, so that nothing is saved for no change.
        if (LoadoutOf(owner) is not { } loadout || Slot(loadout, slot) is null)
            return;
        Set(loadout, slot, null);
        if (isSaved)
            save.SaveAccountSoon();
    }

    static bool CanSupport(PlayerType type, PlayerType owner) => HeroRecords.IsHero(type) && type != owner;

    /// <summary>
    /// This is the very object in the save data, so Set changes the save through it.
    /// </summary>
    CharacterSupportLoadoutLocalSave? LoadoutOf(PlayerType owner) =>
        save.Local.characterSupportLoadouts.Find(loadout => loadout.ownerType == owner);

    /// <summary>
    /// Call it only when LoadoutOf finds none, since a second loadout for the same owner would
    /// never be found.
    /// </summary>
    CharacterSupportLoadoutLocalSave Begin(PlayerType owner)
    {
        var loadout = new CharacterSupportLoadoutLocalSave
        {
            ownerType = owner,
            passiveSlot1Type = PlayerType.Total,
            passiveSlot2Type = PlayerType.Total,
            activeSlotType = PlayerType.Total,
        };
        save.Local.characterSupportLoadouts.Add(loadout);
        return loadout;
    }

    /// <summary>
    /// The assigned flag decides, not the stored type. Slot numbers other than 0 and 1 give null.
    /// </summary>
    static PlayerType? Slot(CharacterSupportLoadoutLocalSave loadout, int slot) =>
        slot switch
        {
            0 when loadout.passiveSlot1Assigned => loadout.passiveSlot1Type,
            1 when loadout.passiveSlot2Assigned => loadout.passiveSlot2Type,
            _ => null,
        };

    /// <summary>
    /// Flag and type change together, and null empties the slot. The skin index goes back to 0 even
    /// when the same support is set again.
    /// </summary>
    static void Set(CharacterSupportLoadoutLocalSave loadout, int slot, PlayerType? support)
    {
        if (slot == 0)
        {
            loadout.passiveSlot1Assigned = support is not null;
            loadout.passiveSlot1Type = support ?? PlayerType.Total;
            loadout.passiveSlot1SkinIndex = 0;
        }
        else
        {
            loadout.passiveSlot2Assigned = support is not null;
            loadout.passiveSlot2Type = support ?? PlayerType.Total;
            loadout.passiveSlot2SkinIndex = 0;
        }
    }
}
