/// <summary>Foes of the target, whoever cast it.</summary>
public sealed class TargetNearestEnemiesGridTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => CellsOfFoesAround(context.target);
}
