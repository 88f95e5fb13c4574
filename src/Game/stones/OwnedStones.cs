using Engine;

/// <summary>
/// The stones of the account: those in the sockets, and the loose ones in the order in which they came.
/// </summary>
/// <param name="settle">Called when the worn stones have changed, before anybody else is told.</param>
public sealed class OwnedStones(Action settle)
{
    const int None = -1;

    readonly List<StoneInstance> _loose = [];
    readonly StoneInstance?[] _worn = new StoneInstance?[StoneManager.EquipSlotCount];
    bool _isLoaded;

    public event Action? InventoryChanged,
        EquipmentChanged;

    /// <summary>Changes that are shown already, though the server hasn't confirmed them.</summary>
    public UnconfirmedChanges<List<StoneSaveData>> Unconfirmed =>
        field ??= new(StoneService.GetStateAsync, told => Replace(told, isSaved: true, marksNew: false), Load);

    public List<StoneInstance> Loose => LoadOnce()._loose;
    public StoneInstance?[] Worn => LoadOnce()._worn;
    public int Count => Loose.Count + _worn.Count(static stone => stone is not null);

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public StoneInstance? Find(string? id) =>
        Worn.OfType<StoneInstance>().Concat(_loose).FirstOrDefault(stone => stone.InstanceID == id);

    public int SlotOf(StoneInstance? stone) => stone is null ? None : Array.IndexOf(Worn, stone);

    /// <summary>Sets the stone. One that was in the slot goes to the end of the loose ones.</summary>
    public void Put(string id, int slot)
    {
        if (Find(id) is not { } stone)
            return;
        if (Worn[slot] is { } before)
            _loose.Add(before);
        if (SlotOf(stone) is >= 0 and var old)
            _worn[old] = null;
        _loose.Remove(stone);
        _worn[slot] = stone;
    }

    public void TakeOut(string id)
    {
        if (Find(id) is not { } stone || SlotOf(stone) is not (>= 0 and var slot))
            return;
        _worn[slot] = null;
        _loose.Add(stone);
    }

    /// <summary>The stone is broken up, wherever it was.</summary>
    public void Lose(string id)
    {
        _loose.RemoveAll(stone => stone.InstanceID == id);
        if (SlotOf(Find(id)) is >= 0 and var slot)
            _worn[slot] = null;
    }

    public void Clear()
    {
        _loose.Clear();
        Array.Clear(_worn);
    }

    /// <summary>Reads the stones from the save when somebody first asks for them.</summary>
    public OwnedStones LoadOnce()
    {
        if (_isLoaded || !Save.IsInitialized)
            return this;
        // Empty when the save could be loaded only in part. The next change would then write over the account's stones.
        if (Save.Runtime.inventory.ownedStones.Count == 0)
            Save.Runtime.inventory.ownedStones = [.. Save.Server.stones];
        Load();
        return this;
    }

    /// <summary>
    /// Makes all stones anew from the save, and adds the changes that the server hasn't confirmed yet.
    /// </summary>
    public void Load()
    {
        _isLoaded = true;
        Rebuild(Save.Runtime.inventory.ownedStones);
        Unconfirmed.MakeAgain();
        Tell();
    }

    /// <summary>Makes all stones anew from the server's list.</summary>
    /// <param name="marksNew">Stones that the save doesn't have yet are marked as new in the camp.</param>
    public void Replace(IReadOnlyList<StoneSaveData> told, bool isSaved, bool marksNew)
    {
        List<StoneSaveData> before = Save.Server.stones;
        _isLoaded = true;
        Rebuild(told);
        // Before the unconfirmed changes are added, since the save holds only what the server has confirmed.
        if (isSaved)
            Keep();
        Unconfirmed.MakeAgain();
        if (marksNew)
        {
            List<string> added = [.. IdsOf(told).Except(IdsOf(before))];
            if (added.Count > 0)
                Save.MarkPendingStoneInventoryPins(added);
        }
        Tell();
    }

    public void Keep() =>
        Save.ApplyStoneServerCache(
            [
                .. Loose.Select(static stone => stone.ToSave(None)),
                .. _worn.Select(static (stone, slot) => stone?.ToSave(slot)).OfType<StoneSaveData>(),
            ],
            save: true
        );

    public void Tell()
    {
        settle();
        TellInventory();
        TellEquipment();
    }

    public void TellInventory() => InventoryChanged.Tell("stones");

    /// <summary>Tells that something about the stone has changed.</summary>
    public void Tell(StoneInstance stone)
    {
        if (SlotOf(stone) >= 0)
            Tell();
        else
            TellInventory();
    }

    /// <summary>Tells that a stone is gone.</summary>
    public void TellLost(bool wasSet)
    {
        if (wasSet)
        {
            settle();
            TellEquipment();
        }
        TellInventory();
    }

    static IEnumerable<string> IdsOf(IEnumerable<StoneSaveData> stones) =>
        stones.Select(static stone => stone.instanceId).OfType<string>();

    void TellEquipment() => EquipmentChanged.Tell("stones");

    void Rebuild(IEnumerable<StoneSaveData> stones)
    {
        Clear();
        foreach (StoneSaveData kept in stones)
        {
            if (StoneInstance.FromSave(kept) is not { } stone)
                continue;
            int slot = KeptSlotOf(kept);
            if (slot >= 0 && _worn[slot] is null)
                _worn[slot] = stone;
            else
                _loose.Add(stone);
        }
    }

    /// <summary>
    /// The slot that a stored stone belongs to. Old records only say that it was set: such a stone takes the first
    /// empty slot, if that one is open.
    /// </summary>
    int KeptSlotOf(StoneSaveData kept)
    {
        if (StoneManager.IsValidEquipSlot(kept.equipSlotIndex))
            return kept.equipSlotIndex;
        int empty = kept.isEquipped ? Array.IndexOf(_worn, null) : None;
        return StoneSlots.IsOpen(empty) ? empty : None;
    }
}
