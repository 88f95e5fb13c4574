using System.Numerics;

/// <summary>Whole rows through the nearest foes.</summary>
public sealed class LaserLineTargetingModule : BaseTargetingModule
{
    public int searchRange = 10,
        maxTargetCount = 1;

    /// <summary>Cells to each side of the foe.</summary>
    public int halfLineLength = 7;
    public bool shuffleOnSameDistance = true;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character caster)
            return null;
        List<Vector3> places = [];
        foreach (Grid middle in FindNearestEnemyCenterGrids(caster, maxTargetCount))
        foreach (Vector3 place in BuildLinePositions(middle, horizontal: true))
            if (!places.Contains(place))
                places.Add(place);
        return ResultOf(places);
    }

    public override void Check(ContentCheck check)
    {
        check.That(searchRange >= 0, searchRange);
        check.That(maxTargetCount >= 1, maxTargetCount);
        check.That(halfLineLength >= 0, halfLineLength);
    }

    /// <summary>The cells of the nearest foes, the nearest first.</summary>
    public List<Grid> FindNearestEnemyCenterGrids(Character caster, int count)
    {
        List<Grid> cells = [];
        using var crowd = new Crowd(caster, searchRange, onlyFighting: true, shuffleOnSameDistance);
        for (int i = 0; i < crowd.Count && cells.Count < count; i++)
            if (crowd[i].ThisGrid is { } cell)
                cells.Add(cell);
        return cells;
    }

    /// <summary>The row or column through that cell, starting at the left or at the bottom.</summary>
    public List<Vector3> BuildLinePositions(Grid centerGrid, bool horizontal)
    {
        List<Vector3> places = [];
        for (int i = -halfLineLength; i <= halfLineLength; i++)
            Add(places, CellAt(centerGrid, horizontal ? new(i, 0) : new(0, i)));
        return places;
    }
}
