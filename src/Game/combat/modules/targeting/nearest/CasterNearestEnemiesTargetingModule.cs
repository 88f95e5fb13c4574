public sealed class CasterNearestEnemiesTargetingModule : NearestEnemiesTargetingModule
{
    public int MaxTargets => maxTargets;

    public override TargetingResult? FindTargets(TargetingContext context) => FoesAround(context.caster, Math.Max(range, 1));
}
