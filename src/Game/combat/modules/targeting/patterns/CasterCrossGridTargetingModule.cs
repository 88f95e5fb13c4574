/// <summary>
/// Hits a cross around the caster, whose own cell ArmsOrMiddle may remove.
/// </summary>
public sealed class CasterCrossGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        ArmsOrMiddle(GridQuery.GetCrossGrids(CellOf(context.caster), radius));
}
