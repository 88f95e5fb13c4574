using System.Numerics;

/// <summary>
/// What a thing drops when it is broken. The run and the cell decide it, so playing the room again doesn't change it.
/// </summary>
readonly struct HiddenLoot(GridFeature thing, RoomController? room, string source)
{
    readonly Vector3 _place = new(thing.Object.Position, 0);

    /// <summary>The name of the thing in saves.</summary>
    public string Key { get; } = RoomRngKeyUtility.BuildGridObjectKey(room?.roomData, source, thing.GridPosition);

    /// <summary>The random numbers for one purpose. They begin again with each call.</summary>
    public IChance Roll(string roll) =>
        RoomRngKeyUtility.CreateDeterministicRandom(RoomRngKeyUtility.BuildLootEventKey(room?.roomData, roll, Key));

    /// <summary>The items that the table gives for this thing.</summary>
    /// <param name="isNeverEmpty">At least one item, if the table has any.</param>
    public List<Item> Find(LootTableID tableId, bool isNeverEmpty)
    {
        LootTable table = DataManager.Instance.LootDB.GetLootTable(tableId);
        IChance chance = Roll(source);
        List<Item> found = table.RollAndGetDrops(chance, isWorldDrop: true);
        if (found.Count > 0 || !isNeverEmpty)
            return found;
        List<LootTableEntry> allowed = table.dropList.FindAll(entry =>
            !LootTable.ShouldSuppressTutorialPickaxeDrop(entry.item)
        );
        return chance.PickByWeight(allowed, entry => entry.weight)?.item is { } sure ? [sure] : [];
    }

    public void Drop(params IReadOnlyList<Item> items)
    {
        if (items.Count == 0)
            return;
        Vector3 middle = FreeCells.WithinReach(_place);
        for (int i = 0; i < items.Count; i++)
            ItemEntity.Drop(items[i], room, middle + LootSpread.Place(i, items.Count), $"{Key}#{i}", _place);
    }
}
