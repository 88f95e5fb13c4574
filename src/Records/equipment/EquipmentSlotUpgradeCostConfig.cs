/// <summary>What it costs to raise a slot, and what that brings.</summary>
[Folder("equipment/costs")]
public sealed class EquipmentSlotUpgradeCostConfig : ContentRecord
{
    public const string ResourceName = "slots";
    public const int MaxLevel = 100;

    /// <summary>Each level adds this part of what a piece gives.</summary>
    public float morePerLevel = 0.02f;

    /// <summary>What each level costs, in grindstones.</summary>
    public List<int> costPerLevelToNext = [];

    /// <summary>0 where the list says nothing.</summary>
    public int GetCostForStep(int currentLevel) =>
        currentLevel >= 0 && currentLevel < costPerLevelToNext.Count
            ? Math.Max(0, costPerLevelToNext[currentLevel])
            : 0;

    public long GetTotalCostForSteps(int fromLevel, int stepCount)
    {
        long sum = 0;
        for (int i = 0; i < stepCount; i++)
            sum += GetCostForStep(fromLevel + i);
        return sum;
    }
}
