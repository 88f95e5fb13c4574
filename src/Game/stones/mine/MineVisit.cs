using Engine;

/// <summary>
/// What was found in the mine since the player came. He has it all; in the camp he is shown it once more.
/// </summary>
sealed class MineVisit
{
    static LocalData? Own => SaveLoadDataManager.Instance.Local;

    public void Begin()
    {
        if (Own is { } own)
            Forget(own);
    }

    public void Add(HiddenMineFloorLootType type, int item, int amount)
    {
        if (Own is not { } own)
            return;
        if (type == HiddenMineFloorLootType.Grindstone)
            own.hiddenMineVisitGrindstone = Sum(own.hiddenMineVisitGrindstone, amount);
        else if (type == HiddenMineFloorLootType.StoneShard)
            own.hiddenMineVisitStoneShard = Sum(own.hiddenMineVisitStoneShard, amount);
        else
        {
            HiddenMineVisitStoneEntry[] stones = Stones(own);
            if (Array.Find(stones, stone => stone.itemId == item) is { } same)
                same.count = Sum(same.count, amount);
            else
                stones = [.. stones, new() { itemId = item, count = amount }];
            own.hiddenMineVisitStonesJson = Game.Own<WireJson>()
                .Write(new HiddenMineVisitStoneList { entries = stones });
        }
        Save();
    }

    public List<RewardPopup.RewardItemData> Take()
    {
        List<RewardPopup.RewardItemData> found = List();
        if (found.Count > 0 && Own is { } own)
            Forget(own);
        return found;
    }

    public List<RewardPopup.RewardItemData> List()
    {
        if (Own is not { } own)
            return [];
        List<RewardPopup.RewardItemData> found = [];
        if (own.hiddenMineVisitGrindstone > 0)
            found.Add(new(ItemIDType.Grindstone, own.hiddenMineVisitGrindstone));
        if (own.hiddenMineVisitStoneShard > 0)
            found.Add(new(ItemIDType.StoneShard, own.hiddenMineVisitStoneShard));
        found.AddRange(
            Stones(own)
                .Where(static stone => stone is { itemId: > 0, count: > 0 })
                .Select(static stone => new RewardPopup.RewardItemData((ItemIDType)stone.itemId, stone.count))
        );
        return found;
    }

    static int Sum(int before, int amount) => (int)Math.Min(int.MaxValue, Math.Max(0, before) + (long)amount);

    static HiddenMineVisitStoneEntry[] Stones(LocalData own)
    {
        if (string.IsNullOrWhiteSpace(own.hiddenMineVisitStonesJson))
            return [];
        try
        {
            return Game.Own<WireJson>().Read<HiddenMineVisitStoneList>(own.hiddenMineVisitStonesJson)?.entries ?? [];
        }
        catch (WireJsonException problem)
        {
            Log.Warning($"[HiddenMine] visit stones parse failed: {problem.GetType().Name}: {problem.Message}");
            return [];
        }
    }

    static void Forget(LocalData own)
    {
        (own.hiddenMineVisitGrindstone, own.hiddenMineVisitStoneShard, own.hiddenMineVisitStonesJson) = (0, 0, "");
        Save();
    }

    static void Save() => SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
}
