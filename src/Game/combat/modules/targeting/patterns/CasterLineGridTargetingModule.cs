public sealed class CasterLineGridTargetingModule : LineTargetingModule
{
    /// <summary>Where the line leads, unless it is a local one and follows the caster's view.</summary>
    public Direction worldDirection = Direction.Down;

    public override TargetingResult? FindTargets(TargetingContext context) =>
        EntityOf(context.caster) is { } caster
            ? From(
                caster.ThisGrid,
                targettingDirection == TargettingDirection.Local ? caster.Direction : worldDirection
            )
            : null;
}
