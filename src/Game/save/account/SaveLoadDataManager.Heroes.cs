/// <summary>The heroes of the account, and who supports whom.</summary>
public partial class SaveLoadDataManager
{
    const string PlayerIdStart = "PlayerType";

    /// <summary>
    /// Gives "PlayerTypeMage" for the mage. NormalizePlayerType takes the start off again, so both
    /// must use the same constant.
    /// </summary>
    public static string BuildLegacyPlayerId(PlayerType type) => PlayerIdStart + type;
    /// <summary>
    /// Total is the bound above the last hero and no hero itself. The loadouts below use it for an
    /// empty slot.
    /// </summary>
    public static bool IsValidPlayerType(PlayerType type) => type is >= PlayerType.Warrior and < PlayerType.Total;
    public static PlayerType ClampPlayerType(PlayerType type) => IsValidPlayerType(type) ? type : PlayerType.Warrior;
    public static bool IsStartingCharacter(PlayerType type) => type is PlayerType.Warrior or PlayerType.Mage;

    /// <summary>A hero without a record gets a fresh one, which isn't kept.</summary>
    public CharacterProgressSave GetCharacterProgress(PlayerType type)
    {
        if (Server.characterProgress.Find(hero => hero.type == type) is not { } known) return new() { type = type, isUnlocked = IsStartingCharacter(type), unlockedSkinIndices = [0] };
        // Reading also repairs the stored record: skin 0 is always there, negative and repeated
        // ones go, and the rest is sorted. [3, -1, 3] becomes [0, 3]. The list is a new one after
        // each call, so one that was taken earlier no longer belongs to the record.
        known.unlockedSkinIndices = [.. known.unlockedSkinIndices.Append(0).Where(skin => skin >= 0).Distinct().Order()];
        return known;
    }

    /// <summary>One loadout for each owner, the last one given, without slots that can't be.</summary>
    public static List<CharacterSupportLoadoutLocalSave> NormalizeCharacterSupportLoadouts(IEnumerable<CharacterSupportLoadoutLocalSave>? source)
    {
        List<CharacterSupportLoadoutLocalSave> clean = [];
        foreach (CharacterSupportLoadoutLocalSave given in source ?? [])
        {
            PlayerType owner = given.ownerType;
            if (!IsValidPlayerType(owner)) continue;
            // A passive slot needs a valid hero other than the owner.
            bool first = given.passiveSlot1Assigned && IsValidPlayerType(given.passiveSlot1Type) && given.passiveSlot1Type != owner;
            // The second slot is also emptied when it repeats the first, but only if the first one
            // holds. A first slot that was refused doesn't block the same hero here.
            bool second = given.passiveSlot2Assigned && IsValidPlayerType(given.passiveSlot2Type) && given.passiveSlot2Type != owner
                && !(first && given.passiveSlot1Type == given.passiveSlot2Type);
            bool active = given.activeSlotAssigned && IsValidPlayerType(given.activeSlotType);
            // A later loadout takes the place of an earlier one with the same owner, so the order
            // follows the first mention of each owner.
            Replace(clean, loadout => loadout.ownerType == owner, new()
            {
                ownerType = owner,
                passiveSlot1Assigned = first,
                passiveSlot1Type = first ? given.passiveSlot1Type : PlayerType.Total,
                passiveSlot2Assigned = second,
                passiveSlot2Type = second ? given.passiveSlot2Type : PlayerType.Total,
                activeSlotAssigned = active,
                activeSlotType = active ? given.activeSlotType : PlayerType.Total,
            });
        }
        return clean;
    }

    static PlayerType NormalizePlayerType(PlayerSave player)
    {
        // The name inside the id wins over the stored type, which is used only when the name can't
        // be parsed. Parsing also accepts plain numbers, even ones that are no hero, so the result
        // is clamped and such a number gives the warrior.
        string name = (player.playerId ?? "").Replace(PlayerIdStart, "", StringComparison.Ordinal);
        return ClampPlayerType(Enum.TryParse(name, ignoreCase: true, out PlayerType type) ? type : player.playerType);
    }

    /// <summary>In the place of the first that fits, or at the end.</summary>
    static void Replace<T>(List<T> list, Predicate<T> fits, T with)
    {
        int at = list.FindIndex(fits);
        if (at < 0) list.Add(with);
        else list[at] = with;
    }
}
