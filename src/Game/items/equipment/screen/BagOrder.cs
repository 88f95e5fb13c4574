/// <summary>
/// Sorts the bag by its filters. Pieces that don't fit are dimmed and come last, but are never hidden.
/// </summary>
public sealed class BagOrder(EquipmentTypeFilter types, EquipmentInventoryFilter rarities)
{
    /// <summary>A further condition for pieces that aren't dimmed.</summary>
    public Func<EquipmentInstance, bool>? Fits { get; set; }

    public bool IsDimmed(EquipmentInstance piece)
    {
        bool isOtherType = types.Type is { } wanted && piece.Data.equipmentType != wanted;
        return isOtherType || !rarities.Matches(piece) || Fits?.Invoke(piece) == false;
    }

    /// <summary>Equal pieces keep their order, or they would change places at each tap.</summary>
    public List<EquipmentInstance> Sort(IReadOnlyList<EquipmentInstance> inventory)
    {
        rarities.PrepareOrder(inventory);
        return [.. inventory.Order(Comparer<EquipmentInstance>.Create(Compare))];
    }

    int Compare(EquipmentInstance a, EquipmentInstance b)
    {
        int order = IsDimmed(a).CompareTo(IsDimmed(b));
        if (order == 0)
            order = rarities.CompareOrder(a, b);
        if (order == 0)
            order = b.CurrentRarity.CompareTo(a.CurrentRarity);
        if (order == 0)
            order = b.Data.tier.CompareTo(a.Data.tier);
        if (order == 0)
            order = b.EnhancementLevel.CompareTo(a.EnhancementLevel);
        return order != 0 ? order : string.CompareOrdinal(a.Data.Name, b.Data.Name);
    }
}
