/// <summary>Tells what a piercing projectile flies through, and what stops even that.</summary>
public static class ProjectilePierceRules
{
    public static bool CanPierceThrough(IDamageable? damageable) =>
        damageable switch
        {
            null => false,
            { Faction: Faction.Enemy } => true,
            IStopsProjectiles => false,
            GridFeature feature => feature.IsBreakable,
            _ => true,
        };

    public static bool ShouldStopAfterHit(bool isPierce, bool forcePierce, IDamageable? damageable) =>
        !(isPierce || forcePierce) || !CanPierceThrough(damageable);
}
