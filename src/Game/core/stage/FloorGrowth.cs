/// <summary>What each floor adds to the enemies, and in a classic run each theme.</summary>
[Folder("stages/growth")]
public sealed class FloorGrowth : ContentRecord
{
    /// <summary>Each as a fraction of what enemies have on the first floor.</summary>
    public required float hpPerFloor,
        attackPerFloor,
        classicHpPerFloor,
        classicAttackPerFloor;

    /// <summary>In the order of the themes.</summary>
    public required ThemeGrowth[] classicThemes;

    /// <summary>On the first and on the last floor.</summary>
    public required double leastEliteChance,
        mostEliteChance;
}

/// <summary>Times what enemies have in the first theme.</summary>
public sealed class ThemeGrowth
{
    public required float hp,
        attack;
}
