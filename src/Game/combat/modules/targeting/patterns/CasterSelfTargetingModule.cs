/// <summary>
/// Targets the caster himself, as an entity and not as a cell.
/// </summary>
public sealed class CasterSelfTargetingModule : BaseTargetingModule
{
    /// <summary>
    /// Without a caster entity the list is empty, but the result is never null.
    /// </summary>
    public override TargetingResult FindTargets(TargetingContext context) =>
        new(EntityOf(context.caster) is { } caster ? [caster] : new List<GridEntity>());
}
