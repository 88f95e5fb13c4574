using System.Numerics;
using Engine;

/// <summary>Arms of cells that grow out of a middle, the nearest cells first.</summary>
public abstract class ArmsTargetingModule : BaseTargetingModule
{
    /// <summary>The length of each arm.</summary>
    public int radius = 1;

    /// <summary>Where no arm has a cell, the middle is hit.</summary>
    protected TargetingResult? CrossAround(SceneObject? anchor) => OrMiddle(anchor, AddCross);
    protected TargetingResult? DiagonalsAround(SceneObject? anchor) => OrMiddle(anchor, AddDiagonals);

    internal static void AddCross(List<Vector3> places, Grid middle, int length) => AddArms(places, middle, length, [new(0, 1), new(0, -1), new(-1, 0), new(1, 0)]);
    internal static void AddDiagonals(List<Vector3> places, Grid middle, int length) => AddArms(places, middle, length, [new(1, 1), new(1, -1), new(-1, 1), new(-1, -1)]);

    TargetingResult? OrMiddle(SceneObject? anchor, Action<List<Vector3>, Grid, int> add)
    {
        if (CellOf(anchor) is not { } middle) return null;
        List<Vector3> places = [];
        add(places, middle, radius);
        if (places.Count == 0) places.Add(middle.vector3Pos);
        return new(places);
    }

    static void AddArms(List<Vector3> places, Grid middle, int length, ReadOnlySpan<Vector2Int> ways)
    {
        for (int far = 1; far <= length; far++)
            foreach (Vector2Int way in ways) Add(places, CellAt(middle, way * far));
    }
}
