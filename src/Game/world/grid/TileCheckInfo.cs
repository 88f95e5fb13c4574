/// <summary>What a character would meet on a cell, and who or what is in his way there.</summary>
public readonly record struct TileCheckInfo(TileCheckResult Result, IGridEntity? Entity = null);

public enum TileCheckResult
{
    Passable = 0,

    /// <summary>The tile or a cover is closed to this kind of movement.</summary>
    BlockedByImpassable = 1,
    BlockedByCharacter = 2,
    BlockedByReserved = 3,

    /// <summary>Stepping in breaks what stands there.</summary>
    PassableWithSoftBreakable = 4,
    BlockedByAttackBreakable = 5,
    BlockedByUnbreakable = 6,
    BlockedByInteract = 7,
    EmptyHole = 8,
}
