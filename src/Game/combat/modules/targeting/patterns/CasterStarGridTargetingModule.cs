using System.Numerics;

/// <summary>Eight arms. Unlike a cross it never falls back on the middle.</summary>
public sealed class CasterStarGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (CellOf(context.caster) is not { } middle) return null;
        List<Vector3> places = [];
        AddCross(places, middle, radius);
        AddDiagonals(places, middle, radius);
        return ResultOf(places);
    }
}
