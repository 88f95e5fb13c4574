/// <summary>A shape around the nearest foe of the caster.</summary>
public abstract class NearestEnemyTargetingModule : BaseTargetingModule
{
    public int searchRange = 3;

    public sealed override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character caster)
            return null;
        using var foes = new Crowd(caster, Math.Max(searchRange, 1), onlyFighting: true);
        return foes.Count > 0 && foes[0].ThisGrid is { } middle ? ResultOf(ShapeAround(middle)) : null;
    }

    protected abstract List<Grid> ShapeAround(Grid middle);
}
