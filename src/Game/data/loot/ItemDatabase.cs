using Engine;

/// <summary>All items. Of two with one number, only the first is there.</summary>
public sealed class ItemDatabase
{
    readonly Dictionary<int, Item> _byID = [];
    readonly Dictionary<string, Item> _byName = [];
    readonly Dictionary<ItemCategory, List<Item>> _byCategory = [];

    public ItemDatabase(IEnumerable<Item> items, Template? commonItem = null)
    {
        commonItemObjectPrefab = commonItem;
        foreach (Item item in items)
        {
            if (!_byCategory.TryGetValue(item.itemCategory, out List<Item>? group)) _byCategory[item.itemCategory] = group = [];
            group.Add(item);
            if (_byID.TryAdd(item.itemID, item)) _byName.TryAdd(item.Name, item);
        }
    }

    /// <summary>How items without a template of their own lie in the world.</summary>
    public Template? commonItemObjectPrefab { get; }

    public IEnumerable<Item> All => _byID.Values;

    public Item? GetItemByID(int id) => id == 0 ? null : _byID.GetValueOrDefault(id);

    public Item? GetItemByName(string? itemName) => itemName is null ? null : _byName.GetValueOrDefault(itemName);

    public IReadOnlyList<Item> GetItemsByCategory(ItemCategory category) => _byCategory.TryGetValue(category, out List<Item>? items) ? items : [];

    public EquipmentItem? GetRandomEquipment(EquipmentType type, ItemRarity rarity, int tier)
    {
        List<EquipmentItem> fitting = [.. Equipment(type, rarity).Where(item => item.tier == tier)];
        return fitting.Count == 0 ? null : Game.Of<IChance>().Pick(fitting);
    }

    /// <summary>What it becomes at that rarity. Unless it names that itself, the one that is called the same.</summary>
    public EquipmentItem? GetEquipmentByEvolution(EquipmentItem sourceItem, ItemRarity nextRarity)
    {
        if (sourceItem.nextTierItem is { } next && next.baseRarity == nextRarity) return next;
        string name = sourceItem.Name.Replace(sourceItem.baseRarity.ToString(), "", StringComparison.Ordinal).Trim();
        if (name.Length <= 1) name = sourceItem.Name;
        EquipmentItem[] fitting = [.. Equipment(sourceItem.equipmentType, nextRarity)];
        return Array.Find(fitting, item => item.Name.Contains(name, StringComparison.Ordinal)) ?? fitting.FirstOrDefault();
    }

    IEnumerable<EquipmentItem> Equipment(EquipmentType type, ItemRarity rarity) =>
        GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>().Where(item => item.equipmentType == type && item.baseRarity == rarity);
}
