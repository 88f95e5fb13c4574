/*
 * Keeps a tally in the local save of what was found during a visit: a counter each for grindstones
 * and shards, and the stones as JSON text. Add raises the tally, List turns it into rows for the
 * reward popup, and Take does the same but clears it afterwards. Nothing is granted here, so
 * clearing the tally only empties the list.
 */
using Engine;

/// <summary>
/// What the player has found during this visit to the mine. It belongs to him already; back in the camp he sees a list.
/// </summary>
sealed class MineVisit
{
    static LocalData Own => SaveLoadDataManager.Instance.Local;

    public void Forget()
    {
        Own.hiddenMineVisitGrindstone = 0;
        Own.hiddenMineVisitStoneShard = 0;
        Own.hiddenMineVisitStonesJson = "";
        Save();
    }

    /// <summary>
    /// Whatever is neither grindstone nor shard counts as a stone, and only then does the item id
    /// matter.
    /// </summary>
    public void Add(HiddenMineFloorLootType type, int item, int amount)
    {
        if (type == HiddenMineFloorLootType.Grindstone)
            Own.hiddenMineVisitGrindstone = MineRules.Sum(Own.hiddenMineVisitGrindstone, amount);
        else if (type == HiddenMineFloorLootType.StoneShard)
            Own.hiddenMineVisitStoneShard = MineRules.Sum(Own.hiddenMineVisitStoneShard, amount);
        else
        {
            HiddenMineVisitStoneEntry[] stones = Stones();
            // Stones are merged by id: with 2 of an id noted, adding 1 makes that entry 3, while a
            // new id gets its own entry.
            if (Array.Find(stones, stone => stone.itemId == item) is { } same)
                same.count = MineRules.Sum(same.count, amount);
            else
                stones = [.. stones, new() { itemId = item, count = amount }];
            Own.hiddenMineVisitStonesJson = Game.Own<WireJson>()
                .Write(new HiddenMineVisitStoneList { entries = stones });
        }
        Save();
    }

    public List<RewardPopup.RewardItemData> Take()
    {
        // The list has to be built before Forget empties the fields it is read from.
        List<RewardPopup.RewardItemData> found = List();
        if (found.Count > 0)
            Forget();
        return found;
    }

    public List<RewardPopup.RewardItemData> List()
    {
        List<RewardPopup.RewardItemData> found = [];
        if (Own.hiddenMineVisitGrindstone > 0)
            found.Add(new(ItemIDType.Grindstone, Own.hiddenMineVisitGrindstone));
        if (Own.hiddenMineVisitStoneShard > 0)
            found.Add(new(ItemIDType.StoneShard, Own.hiddenMineVisitStoneShard));
        found.AddRange(
            Stones()
                .Where(static stone => stone is { itemId: > 0, count: > 0 })
                .Select(static stone => new RewardPopup.RewardItemData((ItemIDType)stone.itemId, stone.count))
        );
        return found;
    }

    /// <summary>
    /// Blank text, missing entries and JSON that can't be parsed all give an empty array, so
    /// callers need no null check.
    /// </summary>
    static HiddenMineVisitStoneEntry[] Stones()
    {
        if (string.IsNullOrWhiteSpace(Own.hiddenMineVisitStonesJson))
            return [];
        try
        {
            return Game.Own<WireJson>().Read<HiddenMineVisitStoneList>(Own.hiddenMineVisitStonesJson)?.entries ?? [];
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[HiddenMine] visit stones parse failed: {problem.GetType().Name}: {problem.Message}");
            return [];
        }
    }

    static void Save() => SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
}
