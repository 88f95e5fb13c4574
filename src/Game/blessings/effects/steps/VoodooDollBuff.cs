/*
 * Passes part of a normal hit's damage on to the other enemies of the struck one's type.
 * MaybeShare rolls the chance, gathers the enemies in the room, keeps those that match, and then
 * shows a pin on each and damages it.
 */
using Audio.SFX;
using Engine;

public sealed class VoodooDollBuff : BlessBuff
{
    /// <summary>Shown on each enemy that is hurt.</summary>
    public required Template pin;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveVoodooDollEffect(player, instance, pin);
}

/// <summary>A normal hit may also hurt every other enemy of the same kind.</summary>
public sealed class ActiveVoodooDollEffect(Player player, BlessInstance instance, Template pin)
    : BlessingEffect(player, instance)
{
    /// <summary>
    /// Kept as a field so that a hit needs no new list.
    /// </summary>
    readonly List<Enemy> _living = [];
    float _currentDamagePercent,
        _currentChance;

    protected override void Begin() => OnNormalHit(MaybeShare);

    protected override void RecalculateStats()
    {
        _currentDamagePercent = ValueOf(BlessTag.Power);
        _currentChance = ValueOf(BlessTag.Chance);
    }

    void MaybeShare(IDamageable? target, DamageInfo hit)
    {
        // This also works if the hit has killed the enemy.
        if (
            target is not { Faction: Faction.Enemy }
            || !RollsUpTo(_currentChance)
            || target.Object.GetInParents<Enemy>() is not { } struck
        )
            return;
        CombatTargets.InRoom(_living);
        // The struck enemy has already taken the hit itself, so it is left out.
        _living.RemoveAll(enemy => enemy == struck || enemy.enemyType != struck.enemyType);
        // A successful roll is spent without sound or icon if no other enemy of the type is there.
        if (_living.Count == 0)
            return;
        // The power is a fraction: 0.3 of a hit of 21 is 6.3, which gives 6. Exact halves go to
        // the even number, so 2.5 becomes 2.
        int damage = (int)MathF.Round(_currentDamagePercent * hit.DamageAmount);
        foreach (Enemy enemy in _living)
        {
            Pool.Get(pin, enemy.Object.Position);
            enemy.HealthSystem.TakeDamage(
                new()
                {
                    DamageAmount = damage,
                    Attacker = Hero.Object,
                    Target = enemy,
                    HitPoint = new(enemy.Object.Position, 0),
                }
            );
        }
        Sfx.PlayAt(SfxId.Blessing_VoodooDoll_Activate, struck.Object.Position);
        FlashIcon();
    }
}
