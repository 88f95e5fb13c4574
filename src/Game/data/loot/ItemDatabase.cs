using Engine;

/// <summary>
/// All items. Of two with the same id only the first can be found by it, but both are in their category.
/// </summary>
public sealed class ItemDatabase
{
    readonly Dictionary<int, Item> _byID = [];
    readonly Dictionary<string, Item> _byName = [];
    readonly Dictionary<ItemCategory, List<Item>> _byCategory = [];

    public ItemDatabase(IEnumerable<Item> items, Template commonItem)
    {
        commonItemObjectPrefab = commonItem;
        foreach (Item item in items)
        {
            _byCategory.TryAdd(item.itemCategory, []);
            _byCategory[item.itemCategory].Add(item);
            if (_byID.TryAdd(item.itemID, item))
                _byName.TryAdd(item.Name, item);
        }
    }

    /// <summary>How items without a template of their own lie in the world.</summary>
    public Template commonItemObjectPrefab { get; }

    public IEnumerable<Item> All => _byID.Values;

    public Item? GetItemByID(int id) => id == 0 ? null : _byID.GetValueOrDefault(id);

    public Item? GetItemByName(string? itemName) => itemName is null ? null : _byName.GetValueOrDefault(itemName);

    public IReadOnlyList<Item> GetItemsByCategory(ItemCategory category) =>
        _byCategory.TryGetValue(category, out List<Item>? items) ? items : [];

    /// <summary>Any piece of that kind; null when there is none.</summary>
    public EquipmentItem? GetRandomEquipment(EquipmentType type, ItemRarity rarity, int tier) =>
        Equipment(type, rarity).Where(item => item.tier == tier).ToList() is { Count: > 0 } found
            ? Game.Of<IChance>().Pick(found)
            : null;

    /// <summary>The same piece in another rarity, or else any piece for its slot.</summary>
    public EquipmentItem? GetEquipmentByEvolution(EquipmentItem sourceItem, ItemRarity nextRarity)
    {
        if (sourceItem.nextTierItem is { } next && next.baseRarity == nextRarity)
            return next;
        // "CommonRubyRing" becomes "UncommonRubyRing", so what remains without the rarity tells the piece.
        string name = sourceItem.Name.Replace($"{sourceItem.baseRarity}", "", StringComparison.Ordinal).Trim();
        if (name.Length <= 1)
            name = sourceItem.Name;
        List<EquipmentItem> found = [.. Equipment(sourceItem.equipmentType, nextRarity)];
        return found.Find(item => item.Name.Contains(name, StringComparison.Ordinal)) ?? found.FirstOrDefault();
    }

    IEnumerable<EquipmentItem> Equipment(EquipmentType type, ItemRarity rarity) =>
        GetItemsByCategory(ItemCategory.Equipment)
            .OfType<EquipmentItem>()
            .Where(item => item.equipmentType == type && item.baseRarity == rarity);
}
