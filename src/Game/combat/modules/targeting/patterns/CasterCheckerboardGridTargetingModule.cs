using System.Numerics;

/// <summary>
/// Every second cell around the caster, like one colour of a checkerboard. The pattern is fixed to the map and doesn't
/// move with him.
/// </summary>
public sealed class CasterCheckerboardGridTargetingModule : BaseTargetingModule
{
    public int range = 13;
    public bool selectEvenParity = true,
        onlyWalkable = true,
        excludeWallEntity = true;

    /// <summary>Includes the caster's own cell, if it has the right colour.</summary>
    public bool includeOrigin = true;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (CellOf(context.caster) is not { } middle)
            return null;
        List<Vector3> places = [];
        foreach (Grid cell in new CellSquare(middle, range))
            if (IsColour(cell.x + cell.y) && Has(cell, middle))
                places.Add(cell.vector3Pos);
        return ResultOf(places);
    }

    public override void Check(ContentCheck check) => check.That(range >= 0, range);

    bool IsColour(int sum) => (sum % 2 == 0) == selectEvenParity;

    bool Has(Grid cell, Grid middle) =>
        (includeOrigin || cell != middle)
        && (!onlyWalkable || cell.IsWalkable)
        && !(excludeWallEntity && cell.GridEntity is IStopsProjectiles);
}
