/// <summary>
/// Applies the inherited square pattern to the target instead of the caster.
/// </summary>
public sealed class TargetAdjacentGridTargetingModule : AdjacentGridTargetingModule
{
    public override TargetingResult? FindTargets(TargetingContext context) => Around(context.target);
}
