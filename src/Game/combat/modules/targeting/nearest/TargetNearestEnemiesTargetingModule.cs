/// <summary>Foes of the target, whoever cast it.</summary>
public sealed class TargetNearestEnemiesTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => FoesAround(context.target);
}
