/// <summary>
/// Hits an X around the target, trimmed by ArmsOrMiddle like a cross.
/// </summary>
public sealed class TargetXGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        ArmsOrMiddle(GridQuery.GetXGrids(CellOf(context.target), radius));
}
