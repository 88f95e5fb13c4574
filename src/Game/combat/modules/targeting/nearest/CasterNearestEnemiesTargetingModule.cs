public sealed class CasterNearestEnemiesTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        FoesAround(context.caster, Math.Max(range, 1));
}
