/// <summary>
/// The ally with the smallest part of his health left. That may be the caster, but nobody at full health.
/// </summary>
public sealed class CasterNearbyLowHpAllyTargetingModule : BaseTargetingModule
{
    public int range = 3;

    /// <summary>Allies with a larger part of their health left need no help.</summary>
    public float hpThresholdRatio = 0.5f;

    /// <summary>Never the caster himself, or he might heal faster than anybody can beat him.</summary>
    public bool onlyOthers;

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        if (EntityOf(context.caster) is not Character { ThisGrid: { } middle } caster)
            return null;
        Character? weakest = null;
        float least = 1;
        foreach (Grid cell in new CellSquare(middle, range))
        {
            if (
                cell.GridEntity is not Character { HealthSystem: { IsHittable: true } health } ally
                || onlyOthers && ally == caster
                || health.Faction != caster.HealthSystem.Faction
            )
                continue;
            float ratio = (float)health.HealthRatio;
            if (ratio < least && ratio <= hpThresholdRatio)
                (weakest, least) = (ally, ratio);
        }
        return new(weakest is null ? new List<GridEntity>() : [weakest]);
    }
}
