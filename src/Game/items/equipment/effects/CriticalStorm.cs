/// <summary>After a critical hit, the hero's next attack on an enemy is critical too. Then the storm rests.</summary>
sealed class CriticalStorm(Player player)
{
    /// <summary>The hit that has called the storm; null while it isn't called.</summary>
    (AttackData? Attack, int Wave)? _calledBy;
    double _readyAt;

    /// <summary>False while the storm rests.</summary>
    public bool TryCall(in DamageInfo hit, float restSeconds)
    {
        if (player.Clock.Time < _readyAt)
            return false;
        _calledBy = (hit.AttackData, hit.HitWaveSerial);
        _readyAt = player.Clock.Time + restSeconds;
        return true;
    }

    /// <summary>
    /// Makes an attack critical. The attack that called the storm doesn't count, though some of its hits come a moment
    /// later.
    /// </summary>
    public void MakeCritical(IDamageable? target, AttackInstance attack)
    {
        if (_calledBy is not { } call || target?.Object.GetInParents<Enemy>() is null)
            return;
        if (!player.IsNormalAttackData(attack.Data) && !player.IsSkillAttackData(attack.Data))
            return;
        int wave = player.AttackSystem.ApplyingHitWaveSerial;
        if (wave > 0 && call == (attack.Data, wave))
            return;
        attack.AddOneTimeModifier(new(this, BonusType.OnetimeCritical, 0));
        _calledBy = null;
    }

    public void Forget()
    {
        _calledBy = null;
        _readyAt = 0;
    }
}
