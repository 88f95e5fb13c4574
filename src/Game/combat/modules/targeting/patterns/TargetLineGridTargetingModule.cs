/// <summary>Always where the target looks.</summary>
public sealed class TargetLineGridTargetingModule : LineTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) =>
        EntityOf(context.target) is { } target ? From(target.ThisGrid, target.Direction) : null;
}
