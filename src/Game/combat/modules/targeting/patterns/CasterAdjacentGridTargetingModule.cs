public sealed class CasterAdjacentGridTargetingModule : AdjacentGridTargetingModule
{
    /// <summary>Makes a diamond of the square.</summary>
    public bool excludeEdges;

    public override TargetingResult? FindTargets(TargetingContext context) => Around(context.caster);

    protected override bool Has(int x, int y) => base.Has(x, y) && !(excludeEdges && Math.Abs(x) + Math.Abs(y) > range);
}
