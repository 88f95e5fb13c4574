using System.Numerics;

/// <summary>A shape around the nearest foe of the caster.</summary>
public abstract class NearestEnemyTargetingModule : BaseTargetingModule
{
    public int searchRange = 3;

    public sealed override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character caster) return null;
        using var foes = new Crowd(caster, Math.Max(searchRange, 1), onlyFighting: true);
        if (foes.Count == 0 || foes[0].ThisGrid is not { } middle) return null;
        List<Vector3> places = [];
        AddShape(places, middle);
        return ResultOf(places);
    }

    protected abstract void AddShape(List<Vector3> places, Grid middle);
}
