/// <summary>What came into the bag since the player last looked, for one visit of it.</summary>
public sealed class NewPieces
{
    readonly HashSet<string> _ids = [],
        _seen = [];

    /// <summary>From the save, which forgets them.</summary>
    public void Take(IReadOnlyList<EquipmentInstance> inventory)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.HasPendingEquipmentInventoryPin())
            return;
        List<string> ids = save.GetPendingEquipmentInventoryInstanceIds();
        // Something is new, and nobody knows what.
        _ids.UnionWith(ids.Count > 0 ? ids : inventory.Select(static piece => piece.InstanceID));
        save.ClearPendingEquipmentInventoryPin();
    }

    /// <summary>What merges have made.</summary>
    public void TakeMerged()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.GetPendingEquipmentMergeInstanceIds() is not { Count: > 0 } ids)
            return;
        _ids.UnionWith(ids);
        save.ClearPendingEquipmentMergePins();
    }

    public bool Has(EquipmentInstance piece) => _ids.Contains(piece.InstanceID);

    /// <summary>True the first time that it is in sight.</summary>
    public bool See(EquipmentInstance piece) => Has(piece) && _seen.Add(piece.InstanceID);

    /// <summary>The piece was touched. False when it wasn't new.</summary>
    public bool Forget(EquipmentInstance piece) => _ids.Remove(piece.InstanceID);

    public void Clear()
    {
        _ids.Clear();
        _seen.Clear();
    }
}
