using Engine;

/// <summary>The names that nobody here calls, and others may.</summary>
public sealed partial class StoneManager
{
    public int UnlockedEquipSlotCount => Enumerable.Range(0, EquipSlotCount).Count(IsEquipSlotUnlocked);

    public void LoadFromRuntime() => _stones.Load();

    /// <summary>Null when the account has the stone already.</summary>
    public StoneInstance? AddInstance(StoneInstance? instance, bool save, bool markNewInventoryPin)
    {
        if (instance is null)
            return null;
        if (_stones.Find(instance.InstanceID) is not null)
        {
            Log.Warning($"[StoneManager] AddInstance skipped duplicate instanceId={instance.InstanceID}");
            return null;
        }
        _stones.Loose.Add(instance);
        if (save)
            _stones.Keep();
        if (markNewInventoryPin)
            SaveLoadDataManager.Instance.MarkPendingStoneInventoryPins([instance.InstanceID]);
        _stones.TellInventory();
        return instance;
    }

    public bool Remove(StoneInstance? instance, bool save)
    {
        int slot = _stones.SlotOf(instance);
        if (slot >= 0)
            _stones.Worn[slot] = null;
        else if (instance is null || !_stones.Loose.Remove(instance))
            return false;
        if (save)
            _stones.Keep();
        _stones.TellLost(wasSet: slot >= 0);
        return true;
    }

    /// <returns>How many there were.</returns>
    public int ClearAllStones()
    {
        int count = _stones.Count;
        if (count == 0)
            return 0;
        _stones.Clear();
        _stones.Keep();
        _stones.Tell();
        return count;
    }

    public Task<bool> FlushPendingMutationsAsync(int timeoutMs) => _changes.Finish(timeoutMs);

    /// <summary>Without the server, and for nothing.</summary>
    public bool RerollAllSubOptions(StoneInstance? instance) => Own(instance) is { } stone && _rerolls.RollAll(stone);

    /// <inheritdoc cref="RerollAllSubOptions"/>
    public bool RerollSubOptionAt(StoneInstance? instance, int slotIndex) =>
        Own(instance) is { } stone && _rerolls.RollOne(stone, slotIndex);
}
