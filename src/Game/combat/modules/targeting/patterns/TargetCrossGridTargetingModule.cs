public sealed class TargetCrossGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => CrossAround(context.target);
}
