using Engine;
using static EquipmentService;

/// <summary>
/// The pieces of the account: the worn ones, and the others in the order in which they came into the bag.
/// </summary>
/// <param name="settle">Called after a change, before anybody else is told.</param>
public sealed class EquipmentBag(Action settle)
{
    readonly List<EquipmentInstance> _unworn = [];
    readonly SortedList<EquipmentType, EquipmentInstance> _worn = [];
    bool _isLoaded;

    /// <summary>Raised before <see cref="WornChanged"/> where both are raised.</summary>
    public event Action? InventoryChanged,
        WornChanged;

    /// <summary>
    /// Changes that are shown already, though the server hasn't confirmed them. What is worn isn't among them: that
    /// stands on the disk, as <see cref="UntoldEquipment"/>, since it must outlast the game.
    /// </summary>
    public UnconfirmedChanges<List<EquipmentEntryDto>> Unconfirmed =>
        field ??= new(static () => GetEquipmentAsync(forceRefresh: true), told => Replace(told), Load);

    public IReadOnlyList<EquipmentInstance> Unworn => LoadOnce()._unworn;
    public IReadOnlyDictionary<EquipmentType, EquipmentInstance> Worn => LoadOnce()._worn;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public EquipmentInstance? Find(string? id) =>
        string.IsNullOrEmpty(id)
            ? null
            : LoadOnce()._unworn.Find(piece => piece.InstanceID == id)
                ?? _worn.Values.FirstOrDefault(piece => piece.InstanceID == id);

    /// <summary>The piece that was worn in the slot goes to the end of the bag.</summary>
    public void Wear(EquipmentInstance piece, EquipmentType slot)
    {
        TakeOff(piece);
        if (_worn.GetValueOrDefault(slot) is { } before)
            _unworn.Add(before);
        _unworn.Remove(piece);
        _worn[slot] = piece;
    }

    public void TakeOff(EquipmentInstance piece)
    {
        int place = _worn.IndexOfValue(piece);
        if (place < 0)
            return;
        _worn.RemoveAt(place);
        _unworn.Add(piece);
    }

    /// <summary>
    /// Creates all pieces again from the save, and repeats the changes that the server doesn't know yet.
    /// </summary>
    public void Load()
    {
        if (!Save.IsInitialized)
            return;
        _isLoaded = true;
        _unworn.Clear();
        _worn.Clear();
        foreach (EquipmentSaveData kept in Save.Runtime.inventory.equipment)
        {
            if (EquipmentEntries.FromSave(kept) is not { } piece)
                continue;
            if (!kept.isEquipped || !_worn.TryAdd(piece.Data.equipmentType, piece))
                _unworn.Add(piece);
        }
        ChangeAsWished();
        Unconfirmed.MakeAgain();
        Tell();
    }

    public void Tell()
    {
        settle.Tell("equipment");
        InventoryChanged.Tell("equipment");
        WornChanged.Tell("equipment");
    }

    public void TellInventory() => InventoryChanged.Tell("equipment");

    /// <summary>Replaces all known pieces by the server's list.</summary>
    /// <param name="markNew">Called with the ids of the new pieces before the listeners are told.</param>
    /// <returns>The ids of the new pieces.</returns>
    public List<string> Replace(List<EquipmentEntryDto>? told, Action<IEnumerable<string>>? markNew = null)
    {
        if (!Save.IsInitialized)
            return [];
        HashSet<string?> known = [.. Save.Server.equipment.Select(static piece => piece.instanceId)];
        List<EquipmentSaveData> pieces =
        [
            .. (told ?? [])
                .Select(static piece => EquipmentEntries.ToSave(piece, EquipmentEntries.RarityOf))
                .OfType<EquipmentSaveData>(),
        ];
        List<string> added =
        [
            .. pieces.Select(static piece => piece.instanceId ?? "").Where(id => id.Length > 0 && !known.Contains(id)),
        ];
        Save.ApplyEquipmentServerCache(pieces, save: true);
        markNew?.Invoke(added);
        Load();
        return added;
    }

    /// <summary>Adds pieces that came without the whole list, such as those of a summon.</summary>
    /// <returns>The ids of the new pieces.</returns>
    public List<string> Add(List<EquipmentEntryDto>? made)
    {
        if (made is not { Count: > 0 } || !Save.IsInitialized)
            return [];
        List<EquipmentSaveData> merged = MergeCreatedEquipmentIntoCache(
            Save.Server.equipment,
            made,
            EquipmentEntries.RarityOf,
            out List<string> added
        );
        if (added.Count == 0)
            return added;
        Save.ApplyEquipmentServerCache(merged, save: true);
        Save.MarkPendingEquipmentInventoryPins(added);
        NoteChange();
        Load();
        return added;
    }

    /// <param name="rarityOf">
    /// The rarity of a piece, from its item and the server's rarity; null for an item that is no equipment.
    /// </param>
    public static List<EquipmentSaveData> MergeCreatedEquipmentIntoCache(
        List<EquipmentSaveData>? known,
        List<EquipmentEntryDto> made,
        Func<int, int, int?> rarityOf,
        out List<string> added
    )
    {
        List<EquipmentSaveData> all = [.. known ?? []];
        HashSet<string> ids = [.. all.Select(static piece => piece.instanceId ?? "")];
        added = [];
        foreach (EquipmentEntryDto piece in made)
            if (
                piece is { InstanceId.Length: > 0 }
                && !ids.Contains(piece.InstanceId)
                && EquipmentEntries.ToSave(piece, rarityOf) is { } kept
            )
            {
                all.Add(kept);
                ids.Add(piece.InstanceId);
                added.Add(piece.InstanceId);
            }
        return all;
    }

    /// <summary>Reads the pieces from the save when somebody first asks for them.</summary>
    EquipmentBag LoadOnce()
    {
        if (_isLoaded || !Save.IsInitialized)
            return this;
        if (Save.Runtime.inventory.equipment.Count == 0)
            Save.Runtime.inventory.equipment = [.. Save.Server.equipment];
        Load();
        return this;
    }

    /// <summary>Puts on and takes off what the server hasn't heard of yet.</summary>
    void ChangeAsWished()
    {
        foreach (EquipmentMutationRecovery.EquipOperation waiting in UntoldEquipment.Now?.Worn ?? [])
        {
            if (Find(waiting.instanceId) is not { } piece)
                continue;
            if (waiting.unequip)
                TakeOff(piece);
            // TryParse takes numbers too, and those name no slot.
            else if (Enum.TryParse(waiting.slot, out EquipmentType slot) && waiting.slot == $"{slot}")
                Wear(piece, slot);
        }
    }
}
