/// <summary>A line from the target to where it looks.</summary>
public sealed class TargetLineGridTargetingModule : LineTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        EntityOf(context.target) is { } target ? From(target.ThisGrid, target.Direction) : null;
}
