/// <summary>What each floor adds to the enemies.</summary>
[Folder("stages/growth")]
public sealed class FloorGrowth : ContentRecord
{
    /// <summary>Parts of what they have on the first one.</summary>
    public required float hpPerFloor,
        attackPerFloor,
        classicHpPerFloor,
        classicAttackPerFloor;

    /// <summary>On the first and on the last floor.</summary>
    public required double leastEliteChance,
        mostEliteChance;
}
