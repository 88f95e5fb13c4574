/*
 * Refuses the first hit after each enabling by returning true from the health system's check
 * before damage, and raises Blocked so that a listener such as EnemySkeleton can react.
 */
using Engine;

/// <summary>Blocks the first hit in each life.</summary>
public sealed class FirstHitBlock : Component
{
    public bool HasBlocked { get; private set; }
    public event Action? Blocked;

    HealthSystem Health => field ??= Object.Need<HealthSystem>();

    protected override void Enabled()
    {
        HasBlocked = false;
        Health.OnBeforeDamageTaken += Block;
    }

    protected override void Disabled() => Health.OnBeforeDamageTaken -= Block;

    bool Block(DamageInfo hit)
    {
        if (HasBlocked)
            return false;
        // Set before Blocked is raised, so a hit that a listener causes isn't blocked as well.
        HasBlocked = true;
        Health.ShowBlock();
        Blocked?.Invoke();
        return true;
    }
}
