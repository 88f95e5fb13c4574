public sealed class CasterLineGridTargetingModule : LineTargetingModule
{
    /// <summary>Unless it goes where the caster looks.</summary>
    public Direction worldDirection = Direction.Down;

    public override TargetingResult? FindTargets(TargetingContext context) =>
        EntityOf(context.caster) is { } caster
            ? From(
                caster.ThisGrid,
                targettingDirection == TargettingDirection.Local ? caster.Direction : worldDirection
            )
            : null;
}
