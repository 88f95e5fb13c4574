/// <summary>
/// Hits a cross around the target, whose own cell ArmsOrMiddle may remove.
/// </summary>
public sealed class TargetCrossGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        ArmsOrMiddle(GridQuery.GetCrossGrids(CellOf(context.target), radius));
}
