public sealed class TargetXGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => DiagonalsAround(context.target);
}
