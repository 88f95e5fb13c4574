using Engine;

public sealed class BeginnersLuckBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBeginnersLuckEffect(player, instance);
}

/// <summary>Whoever hits the hero again and again teaches it to block.</summary>
public sealed class ActiveBeginnersLuckEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float DefenceRateBonus = 0.3f,
        UsualHits = 3,
        UsualSeconds = 5;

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
        _hitThreshold = Math.Max(1, (int)MathF.Round(ValueOf(BlessTag.Scale) ?? UsualHits));
        _buffDuration = ValueOf(BlessTag.Time) ?? UsualSeconds;
    }

    void Learn(DamageInfo hit)
    {
        if (
            hit.IsFromTrap
            || hit.Attacker is not { IsAlive: true } attacker
            || attacker.GetInParents<Enemy>() is not { } enemy
        )
        {
            Forget();
            return;
        }
        _hitCount = _lastEnemy.Now == enemy ? _hitCount + 1 : 1;
        _lastEnemy = enemy;
        if (_hitCount < _hitThreshold)
            return;
        _hitCount = 0;
        Boost(Co_SetStat(StatType.DefenceRate, ModifierType.Const, DefenceRateBonus, _buffDuration));
    }

    void Forget() => (_lastEnemy, _hitCount) = (default, 0);
}
