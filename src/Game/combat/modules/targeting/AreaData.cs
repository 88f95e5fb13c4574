/// <summary>Cells around a middle.</summary>
public struct AreaData
{
    public AttackShapeType shapeType;
    public int areaRange;
    /// <summary>
    /// Turned with the facing, except for RandomLocationWorldOffset, which adds it unturned.
    /// </summary>
    public Vector2Int areaOffset;
}

public enum AttackShapeType
{
    Box = 0,
    Cross = 1,
}
