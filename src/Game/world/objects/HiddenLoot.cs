using System.Numerics;

/// <summary>
/// What lies there when a thing is broken. It is decided by the run and the cell, so breaking it again changes nothing.
/// </summary>
readonly struct HiddenLoot(GridFeature thing, RoomController? room, string source)
{
    readonly Vector3 _place = new(thing.Object.Position, 0);

    /// <summary>Names the thing in saves.</summary>
    public string Key { get; } =
        RoomRngKeyUtility.BuildGridObjectKey(
            room?.roomData,
            source,
            thing.ThisGrid?.pos ?? RoomRngKeyUtility.ToGridPos(new(thing.Object.Position, 0))
        );

    /// <summary>Each roll begins anew and draws its own numbers.</summary>
    public IChance Roll(string roll) =>
        RoomRngKeyUtility.CreateDeterministicRandom(RoomRngKeyUtility.BuildLootEventKey(room?.roomData, roll, Key));

    /// <summary>What the table gives this time.</summary>
    /// <param name="isNeverEmpty">One thing at least, if the table holds any.</param>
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
