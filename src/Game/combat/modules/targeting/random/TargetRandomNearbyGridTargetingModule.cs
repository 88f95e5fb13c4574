/*
 * Picks random cells around the target from a diamond, since IsSquare isn't overridden here. With
 * a radius of 2 and diagonals included, that is at most 12 cells, the target's own being left out.
 */
using System.Numerics;

public sealed class TargetRandomNearbyGridTargetingModule : RandomCellsTargetingModule
{
    public int pickCount = 1;
    /// <summary>
    /// If set, the count is reached as soon as there is one cell; otherwise the number of cells
    /// limits it.
    /// </summary>
    public bool allowDuplicates;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        // Any entity with a cell will do, not just a character.
        if (EntityOf(context.target) is not { ThisGrid: { } middle } target)
            return null;
        List<Vector3> places = CellsAround(middle, target.Direction);
        if (allowDuplicates)
            Draw(places, pickCount);
        else
            Pick(places, pickCount);
        return ResultOf(places);
    }
}
