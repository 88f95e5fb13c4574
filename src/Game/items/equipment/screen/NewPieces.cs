/// <summary>Knows which pieces in the bag are new since the player last looked into it.</summary>
public sealed class NewPieces
{
    readonly HashSet<string> _ids = [],
        _seen = [];

    /// <summary>Takes over the new pieces from the save, which forgets them.</summary>
    public void Take(IReadOnlyList<EquipmentInstance> inventory)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.HasPendingEquipmentInventoryPin())
            return;
        List<string> ids = save.GetPendingEquipmentInventoryInstanceIds();
        // Sometimes it is only known that something is new, so all pieces are marked.
        _ids.UnionWith(ids.Count > 0 ? ids : inventory.Select(static piece => piece.InstanceID));
        save.ClearPendingEquipmentInventoryPin();
    }

    /// <summary>Takes over the pieces that merges have made.</summary>
    public void TakeMerged()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.GetPendingEquipmentMergeInstanceIds() is not { Count: > 0 } ids)
            return;
        _ids.UnionWith(ids);
        save.ClearPendingEquipmentMergePins();
    }

    public bool Has(EquipmentInstance piece) => _ids.Contains(piece.InstanceID);

    /// <summary>True when a new piece comes into sight for the first time.</summary>
    public bool See(EquipmentInstance piece) => Has(piece) && _seen.Add(piece.InstanceID);

    /// <summary>Called when the piece was touched. False when it wasn't new.</summary>
    public bool Forget(EquipmentInstance piece) => _ids.Remove(piece.InstanceID);

    public void Clear()
    {
        _ids.Clear();
        _seen.Clear();
    }
}
