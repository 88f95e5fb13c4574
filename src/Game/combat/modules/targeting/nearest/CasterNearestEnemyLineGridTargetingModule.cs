using System.Numerics;

/// <summary>The cell of the foe, and lines that go out from it.</summary>
public sealed class CasterNearestEnemyLineGridTargetingModule : NearestEnemyTargetingModule
{
    /// <summary>With the cell of the foe.</summary>
    public int lineRange = 3;
    public bool up = true, down = true, left = true, right = true;

    public CasterNearestEnemyLineGridTargetingModule() => searchRange = 5;

    protected override void AddShape(List<Vector3> places, Grid middle)
    {
        Add(places, middle);
        if (up) AddLine(places, middle, new(0, 1));
        if (down) AddLine(places, middle, new(0, -1));
        if (left) AddLine(places, middle, new(-1, 0));
        if (right) AddLine(places, middle, new(1, 0));
    }

    void AddLine(List<Vector3> places, Grid middle, Vector2Int way)
    {
        for (int far = 1; far < lineRange; far++) Add(places, CellAt(middle, way * far));
    }
}
