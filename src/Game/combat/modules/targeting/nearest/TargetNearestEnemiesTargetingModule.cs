/// <summary>The target's nearest foes, no matter whose side the caster is on.</summary>
public sealed class TargetNearestEnemiesTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => FoesAround(context.target);
}
