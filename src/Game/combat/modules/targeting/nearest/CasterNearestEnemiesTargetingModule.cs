public sealed class CasterNearestEnemiesTargetingModule : NearestEnemiesTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => FoesAround(context.caster, range);
}
