/// <summary>Chooses the cells of some shape around the caster's nearest foe.</summary>
public abstract class NearestEnemyTargetingModule : BaseTargetingModule
{
    /// <summary>
    /// A foe has to lie within this range to become the middle of the shape. Check demands at least
    /// 1.
    /// </summary>
    public int searchRange = 3;

    /// <summary>
    /// Sealed, so that subclasses supply just the shape and the search stays the same for them.
    /// </summary>
    public sealed override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character caster)
            return null;
        using var foes = new Crowd(caster, searchRange, onlyFighting: true);
        // The shape is built before the crowd is disposed. If the first foe has no cell, the
        // result is null and the next one isn't tried.
        return foes.Count > 0 && foes[0].ThisGrid is { } middle ? ResultOf(ShapeAround(middle)) : null;
    }

    public override void Check(ContentCheck check) => check.That(searchRange >= 1, searchRange);

    protected abstract List<Grid> ShapeAround(Grid middle);
}
