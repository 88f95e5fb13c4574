/// <summary>
/// Targets the target itself, as an entity and not as a cell.
/// </summary>
public sealed class TargetSelfTargetingModule : BaseTargetingModule
{
    /// <summary>
    /// Without a target entity the list is empty, but the result is never null.
    /// </summary>
    public override TargetingResult FindTargets(TargetingContext context) =>
        new(EntityOf(context.target) is { } target ? [target] : new List<GridEntity>());
}
