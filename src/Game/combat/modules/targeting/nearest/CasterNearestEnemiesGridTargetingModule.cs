/// <summary>
/// Leaves the search for foes' cells to its base class, passing the range.
/// </summary>
public sealed class CasterNearestEnemiesGridTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => CellsOfFoesAround(context.caster, range);
}
