/// <summary>
/// Hits an X around the caster, trimmed by ArmsOrMiddle like a cross.
/// </summary>
public sealed class CasterXGridTargetingModule : ArmsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        ArmsOrMiddle(GridQuery.GetXGrids(CellOf(context.caster), radius));
}
