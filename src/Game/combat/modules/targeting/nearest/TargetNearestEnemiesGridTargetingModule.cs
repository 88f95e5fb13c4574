/// <summary>The cells of the target's nearest foes, no matter whose side the caster is on.</summary>
public sealed class TargetNearestEnemiesGridTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => CellsOfFoesAround(context.target);
}
