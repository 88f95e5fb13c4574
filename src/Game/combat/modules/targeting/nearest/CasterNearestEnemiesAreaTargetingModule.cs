using System.Numerics;

/// <summary>The cells around the nearest foes, each cell once. Foes that can't be fought yet count too.</summary>
public sealed class CasterNearestEnemiesAreaTargetingModule : BaseTargetingModule
{
    public int searchRange = 3;
    public int maxTargets = 3;
    public int areaRange = 1;

    /// <summary>Makes the area a square; otherwise it is a diamond.</summary>
    public bool includeDiagonal = true;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character caster)
            return null;
        using var foes = new Crowd(caster, searchRange, onlyFighting: false);
        List<Vector3> places = [];
        for (int i = 0; i < Math.Min(foes.Count, maxTargets); i++)
            if (foes[i].ThisGrid is { } middle)
                AddArea(places, middle);
        return ResultOf(places);
    }

    void AddArea(List<Vector3> places, Grid middle)
    {
        AddOnce(places, middle);
        for (int x = -areaRange; x <= areaRange; x++)
        for (int y = -areaRange; y <= areaRange; y++)
            if (includeDiagonal || Math.Abs(x) + Math.Abs(y) <= areaRange)
                AddOnce(places, CellAt(middle, new(x, y)));
    }

    static void AddOnce(List<Vector3> places, Grid? cell)
    {
        if (cell is not null && !places.Contains(cell.vector3Pos))
            places.Add(cell.vector3Pos);
    }
}
