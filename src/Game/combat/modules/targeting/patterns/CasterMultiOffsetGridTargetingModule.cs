/// <summary>
/// Hits the listed offsets around the caster, read relative to his direction.
/// </summary>
public sealed class CasterMultiOffsetGridTargetingModule : OffsetsTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        EntityOf(context.caster) is { } caster ? Around(caster.ThisGrid, caster.Direction) : null;
}
