public sealed class CasterNearestEnemiesGridTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        CellsOfFoesAround(context.caster, Math.Max(range, 1));
}
