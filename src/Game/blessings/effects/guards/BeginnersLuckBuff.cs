/*
 * Counts hits in a row from one enemy and grants a timed, flat defence bonus when the count
 * reaches a threshold. Learn counts on damage, Forget clears the streak on entering a room, and
 * RecalculateStats refreshes the threshold and duration that Learn reads.
 */
using Engine;

public sealed class BeginnersLuckBuff : BlessBuff
{
    public required float defenceBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBeginnersLuckEffect(player, instance, this);
}

/// <summary>After several hits in a row by the same enemy, the hero takes less damage for a while.</summary>
public sealed class ActiveBeginnersLuckEffect(Player player, BlessInstance instance, BeginnersLuckBuff buff)
    : BlessingEffect(player, instance)
{
    int _hitThreshold,
        _hitCount;
    float _buffDuration;
    Ref<Enemy> _lastEnemy;

    protected override void Begin()
    {
        OnDamaged(Learn);
        OnRoomEnter(Forget);
    }

    protected override void RecalculateStats()
    {
        _hitThreshold = CountOf(BlessTag.Scale);
        _buffDuration = ValueOf(BlessTag.Time);
    }

    void Learn(DamageInfo hit)
    {
        if (
            hit.IsFromTrap
            || hit.Attacker is not { IsAlive: true } attacker
            || attacker.GetInParents<Enemy>() is not { } enemy
        )
        {
            // A trap, or an attacker that is dead or not an enemy, breaks the streak.
            Forget();
            return;
        }
        // With a threshold of 3, hits from A, A, B, B, B count 1, 2, 1, 2, 3, so only the last
        // grants the bonus.
        _hitCount = _lastEnemy.Now == enemy ? _hitCount + 1 : 1;
        _lastEnemy = enemy;
        if (_hitCount < _hitThreshold)
            return;
        _hitCount = 0;
        Boost(Co_SetStat(StatType.DefenceRate, ModifierType.Const, buff.defenceBonus, _buffDuration));
    }

    void Forget() => (_lastEnemy, _hitCount) = (default, 0);
}
