public sealed class CasterXGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => DiagonalsAround(context.caster);
}
