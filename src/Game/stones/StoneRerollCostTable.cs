/// <summary>What another roll costs, in stone shards.</summary>
public static class StoneRerollCostTable
{
    public const int MaxLockCount = StoneSettings.RerollMaxLockCount;

    /// <summary>-1 where such a roll can't be had.</summary>
    /// <param name="lockedSlotCount">Options that stay.</param>
    public static int GetCost(ItemRarity stoneRarity, int lockedSlotCount) =>
        StoneManager.Instance.Settings?.GetRerollCost(stoneRarity, lockedSlotCount) ?? -1;

    /// <summary>Nothing is free.</summary>
    public static bool TryGetCost(ItemRarity stoneRarity, int lockedSlotCount, out int cost)
    {
        cost = GetCost(stoneRarity, lockedSlotCount);
        return cost > 0;
    }
}
