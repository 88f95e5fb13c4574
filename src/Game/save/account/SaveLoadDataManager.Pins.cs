/// <summary>What the camp's buttons mark as new. All but the seen banners is forgotten when the game is closed.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>
    /// The sets name the items that are new, while the flags beside them mark a pin for which no
    /// ids are known.
    /// </summary>
    readonly HashSet<string> _newEquipment = [], _newStones = [], _equipmentToMerge = [];
    bool _hasNewEquipment, _hasNewStones, _hasNewCollectionItem;
    /// <summary>
    /// These turn true when an unlocked dungeon is acknowledged and are not turned back here.
    /// </summary>
    bool _hasSeenClassic, _hasSeenGoldenGhoul, _hasSeenStardust;

    public void MarkPendingEquipmentInventoryPin() => _hasNewEquipment = true;

    public void MarkPendingEquipmentInventoryPins(IEnumerable<string>? ids)
    {
        // The flag is set even when the ids are null or empty, so the call always leaves a pin.
        _hasNewEquipment = true;
        AddIds(_newEquipment, ids);
    }

    public bool HasPendingEquipmentInventoryPin() => _hasNewEquipment || _newEquipment.Count > 0;
    /// <summary>
    /// A copy, so the caller can go through it while the pins are cleared.
    /// </summary>
    public List<string> GetPendingEquipmentInventoryInstanceIds() => [.. _newEquipment];

    public void ClearPendingEquipmentInventoryPin()
    {
        // Flag and ids must go together, since either alone keeps the pin.
        _hasNewEquipment = false;
        _newEquipment.Clear();
    }

    public void MarkPendingStoneInventoryPin() => _hasNewStones = true;

    public void MarkPendingStoneInventoryPins(IEnumerable<string>? ids)
    {
        // As with equipment, a call without ids still leaves a pin.
        _hasNewStones = true;
        AddIds(_newStones, ids);
    }

    public bool HasPendingStoneInventoryPin() => _hasNewStones || _newStones.Count > 0;
    public List<string> GetPendingStoneInventoryInstanceIds() => [.. _newStones];

    public void ClearPendingStoneInventoryPin()
    {
        _hasNewStones = false;
        _newStones.Clear();
    }

    /// <summary>
    /// Merging has no flag beside its set, so null or empty ids leave no pin here.
    /// </summary>
    public void MarkPendingEquipmentMergePins(IEnumerable<string>? ids) => AddIds(_equipmentToMerge, ids);
    public bool HasPendingEquipmentMergePin() => _equipmentToMerge.Count > 0;
    public List<string> GetPendingEquipmentMergeInstanceIds() => [.. _equipmentToMerge];
    public void ClearPendingEquipmentMergePins() => _equipmentToMerge.Clear();

    public void MarkPendingCollectionInventoryPin() => _hasNewCollectionItem = true;
    public bool HasPendingCollectionInventoryPin() => _hasNewCollectionItem;
    public void ClearPendingCollectionInventoryPin() => _hasNewCollectionItem = false;

    /// <summary>
    /// A dungeon counts while it is unlocked but not yet seen, and one such dungeon is enough.
    /// </summary>
    public bool HasPendingSpecialDungeonUnlockPin(bool classicUnlocked, bool goldenGhoulUnlocked, bool stardustUnlocked) =>
        classicUnlocked && !_hasSeenClassic || goldenGhoulUnlocked && !_hasSeenGoldenGhoul || stardustUnlocked && !_hasSeenStardust;

    public void AcknowledgeSpecialDungeonUnlockStates(bool classicUnlocked, bool goldenGhoulUnlocked, bool stardustUnlocked)
    {
        // Only what is unlocked now becomes seen. A dungeon that is still locked stays unseen, so
        // its pin appears when it opens later, and a later false doesn't take back what was seen.
        _hasSeenClassic |= classicUnlocked;
        _hasSeenGoldenGhoul |= goldenGhoulUnlocked;
        _hasSeenStardust |= stardustUnlocked;
    }

    static void AddIds(HashSet<string> known, IEnumerable<string>? ids)
    {
        // Null adds nothing, empty ids are skipped, and the set keeps a repeated id once.
        foreach (string id in ids ?? [])
            if (!string.IsNullOrEmpty(id)) known.Add(id);
    }
}
