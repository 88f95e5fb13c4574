/// <summary>What another roll costs, in stone shards.</summary>
public static class StoneRerollCostTable
{
    /// <summary>With more options locked, no stone can be rolled.</summary>
    public const int MaxLockCount = StoneSettings.RerollMaxLockCount;

    /// <summary>-1 where such a roll can't be had.</summary>
    /// <param name="lockedSlotCount">Options that stay.</param>
    public static int GetCost(ItemRarity stoneRarity, int lockedSlotCount) =>
        StoneManager.Instance.Settings.GetRerollCost(stoneRarity, lockedSlotCount);

    /// <summary>False where such a roll can't be had. A price of 0 counts as none.</summary>
    public static bool TryGetCost(ItemRarity stoneRarity, int lockedSlotCount, out int cost)
    {
        cost = GetCost(stoneRarity, lockedSlotCount);
        return cost > 0;
    }
}
