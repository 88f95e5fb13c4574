public sealed class CasterCrossGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => CrossAround(context.caster);
}
