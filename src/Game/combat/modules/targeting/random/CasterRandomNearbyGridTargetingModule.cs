/*
 * Gathers the acceptable cells around the caster or his offset origin, then cuts that list down in
 * place by one of three ways of picking: spread, with repeats or without.
 */
using System.Numerics;

public sealed class CasterRandomNearbyGridTargetingModule : CasterRandomCellsTargetingModule
{
    /// <summary>
    /// With 3 cells and a count of 5, Pick keeps 3, while Draw returns 5 with repeats.
    /// </summary>
    public int pickCount = 1;

    /// <summary>Ignored when picks are spread: those never repeat.</summary>
    public bool allowDuplicates;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character { ThisGrid: { } cell } caster)
            return null;
        // Only the origin itself is left out. With an offset, the caster's own cell can therefore
        // be among them, if the filters accept it.
        List<Vector3> places = CellsAround(OriginOf(caster, cell), caster.Direction);
        // Spreading can end with fewer picks than asked for, even if cells are left, because those
        // too close to a pick are passed over.
        if (spreadRandomPicks)
            PickApart(places, pickCount);
        else if (allowDuplicates)
            Draw(places, pickCount);
        else
            Pick(places, pickCount);
        return ResultOf(places);
    }
}
