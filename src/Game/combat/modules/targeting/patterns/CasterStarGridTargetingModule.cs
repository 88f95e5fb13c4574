/// <summary>Lines in all eight directions. Unlike a cross, it never falls back on the middle.</summary>
public sealed class CasterStarGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context)
    {
        Grid? middle = CellOf(context.caster);
        return ResultOf(GridQuery.GetStarGrids(middle, radius, cell => withMiddle || cell != middle));
    }
}
