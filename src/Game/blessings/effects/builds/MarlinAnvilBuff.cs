public sealed class MarlinAnvilBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMarlinAnvilEffect(player, instance);
}

/// <summary>After so many blows the next one is critical, and the count begins anew.</summary>
public sealed class ActiveMarlinAnvilEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const int MostSaved = 99;

    readonly StackCounter _stacks = new(player, instance);
    int _threshold,
        _lastProcessedWave;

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
        bool isNewWave = hit.HitWaveSerial < 1 || hit.HitWaveSerial != _lastProcessedWave;
        _lastProcessedWave = hit.HitWaveSerial;
        if (hit.IsCritical)
            _stacks.Lose();
        else if (isNewWave)
            _stacks.Gain(_threshold);
    }
}
