/*
 * Listens for fatal damage while enabled, gets the enemy up at the first such hit, and only
 * returns false for later ones until it is enabled again.
 */
using Engine;

/// <summary>Gets up once in each life, with a part of its health.</summary>
public sealed class RisesOnce : Component
{
    public float healthPart = 0.5f,
        safeSeconds = 1;

    bool _hasRisen;

    Enemy Body => field ??= Object.Need<Enemy>();

    protected override void Enabled()
    {
        _hasRisen = false;
        Body.HealthSystem.OnFatalDamage += Rise;
    }

    protected override void Disabled() => Body.HealthSystem.OnFatalDamage -= Rise;

    bool Rise(DamageInfo fatal)
    {
        if (_hasRisen)
            return false;
        _hasRisen = true;
        // The cast drops the fraction: a maximum of 1 at 0.5 would give 0 without the lower bound.
        Body.GetUp(Math.Max(1, (int)(Body.MaxHp * healthPart)), safeSeconds);
        Body.PlaySpawnEncounter(safeSeconds);
        return true;
    }
}
