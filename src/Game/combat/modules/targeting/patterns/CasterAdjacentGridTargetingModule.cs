public sealed class CasterAdjacentGridTargetingModule : AdjacentGridTargetingModule
{
    /// <summary>Cuts the corners off, so that the square becomes a diamond.</summary>
    public bool excludeEdges;

    public override TargetingResult? FindTargets(TargetingContext context) => Around(context.caster);

    protected override bool Has(int x, int y) => base.Has(x, y) && !(excludeEdges && Math.Abs(x) + Math.Abs(y) > range);
}
