/// <summary>
/// Counts normal attacks on enemies until the threshold is reached, then makes the next one
/// critical. MaybeSharpen runs before a hit and only reads the stacks; Count runs after it and
/// changes them. A critical hit takes the stacks away whether it came from here or from luck.
/// </summary>
public sealed class MarlinAnvilBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMarlinAnvilEffect(player, instance);
}

/// <summary>After some normal attacks the next one is critical, and the count begins again.</summary>
public sealed class ActiveMarlinAnvilEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const int MostSaved = 99;

    readonly StackCounter _stacks = new(player, instance);
    readonly HitWaves _blows = new();
    int _threshold;

    protected override void Begin()
    {
        _stacks.Restore(MostSaved);
        OnBeforeHit(MaybeSharpen);
        OnHit(Count);
        AtEnd(() => Instance.customStateValue = 0);
    }

    protected override void RecalculateStats() => _threshold = CountOf(BlessTag.Scale);

    void MaybeSharpen(IDamageable? target, AttackInstance attack)
    {
        if (_stacks.Count >= _threshold && Hero.IsNormalAttackData(attack.Data) && EnemyOf(target) is not null)
            MakeCritical(attack);
    }

    void Count(IDamageable? target, DamageInfo hit)
    {
        if (!hit.IsPlayerNormalAttack || target is not { Faction: Faction.Enemy, IsHittable: true })
            return;
        // One blow can hit several enemies but adds one stack. It is recorded before the critical
        // check, so a critical blow can't add a stack through another enemy it hits.
        bool isNewBlow = _blows.TryCount(hit.AttackData!, hit.HitWaveSerial); // Each normal attack has a record.
        if (hit.IsCritical)
            _stacks.Lose();
        else if (isNewBlow)
            _stacks.Gain(_threshold);
    }
}
