using Engine;

/// <summary>One owner's attack: its cooldown, its bonuses, and whom each of its uses has hit.</summary>
public sealed class AttackInstance
{
    /// <summary>The serial of hits that belong to no wave. Waves count from 1.</summary>
    public const int NoHitWave = -1;

    /// <summary>How many earlier waves still remember whom they hit.</summary>
    public const int HitWaveHistoryRetention = 32;

    // Created on demand: attacks that nobody registered get a new instance for every hit.
    List<AttackModifier>? _attackModifiers,
        _oneTimeActionModifiers;
    Dictionary<int, HashSet<Ref<IDamageable>>>? _hitsByWave;
    int _nextHitWaveSerial;

    /// <summary>The cooldown begins now, or is over already if the attack is ready from the start.</summary>
    public AttackInstance(AttackData data, double now) =>
        (Data, LastAttackTime) = (data, data.skipInitialCooldown ? 0 : now);

    public AttackData Data { get; }

    /// <summary>Game time of the last use. It lies ahead when the first use is put off.</summary>
    public double LastAttackTime { get; set; }

    /// <summary>Not considered when an enemy chooses its attack.</summary>
    public bool SuppressFromPossibleAttack { get; set; }

    public float FinalConstDamageBonus { get; private set; }
    public float FinalPercentDamageBonus { get; private set; }
    public float FinalConstCriticalRateBonus { get; private set; }
    public float FinalConstCriticalDamageBonus { get; private set; }
    public float FinalPercentCriticalDamageBonus { get; private set; }

    /// <summary>Only for others to read: it doesn't extend the range of any attack here.</summary>
    public float FinalConstRangeBonus { get; private set; }
    public float FinalConstCooldownBonus { get; private set; }

    /// <summary>Always 0, since no bonus changes it.</summary>
    public float FinalPercentCooldownBonus => 0;

    public void AddModifier(AttackModifier modifier)
    {
        _attackModifiers ??= [];
        _attackModifiers.Add(modifier);
        CalculateFinalBonuses(_attackModifiers);
    }

    public void RemoveModifierBySource(object source)
    {
        if (_attackModifiers?.RemoveAll(modifier => ReferenceEquals(modifier.Source, source)) > 0)
            CalculateFinalBonuses(_attackModifiers);
    }

    /// <summary>Adds a modifier for the next use, or for the next hit if that comes first.</summary>
    public void AddOneTimeModifier(AttackModifier modifier) => (_oneTimeActionModifiers ??= []).Add(modifier);

    public void RemoveOneTimeModifier(AttackModifier modifier) => _oneTimeActionModifiers?.Remove(modifier);

    /// <summary>Null when there are none.</summary>
    public List<AttackModifier>? ConsumeOneTimeModifiers()
    {
        if (_oneTimeActionModifiers is not { Count: > 0 })
            return null;
        List<AttackModifier> consumed = [.. _oneTimeActionModifiers];
        _oneTimeActionModifiers.Clear();
        return consumed;
    }

    /// <summary>
    /// Begins one use of the attack. In it each target is hit at most once, however many areas touch it.
    /// </summary>
    public int BeginHitWave()
    {
        int serial = ++_nextHitWaveSerial;
        if (
            _hitsByWave is not null
            && _hitsByWave.Remove(serial - HitWaveHistoryRetention - 1, out HashSet<Ref<IDamageable>>? oldest)
        )
        {
            oldest.Clear();
            _hitsByWave[serial] = oldest;
        }
        return serial;
    }

    /// <summary>
    /// False if this wave has already hit the target. Waves too old to be remembered allow every hit.
    /// </summary>
    public bool TryRegisterHit(IDamageable? target, int serial)
    {
        if (
            target is null
            || serial > _nextHitWaveSerial
            || serial < _nextHitWaveSerial - HitWaveHistoryRetention
            || serial < 1
        )
            return true;
        _hitsByWave ??= [];
        if (!_hitsByWave.TryGetValue(serial, out HashSet<Ref<IDamageable>>? hits))
            _hitsByWave[serial] = hits = [];
        return hits.Add(new(target));
    }

    public bool TryUnregisterHit(IDamageable? target, int serial) =>
        target is not null
        && _hitsByWave is not null
        && _hitsByWave.TryGetValue(serial, out HashSet<Ref<IDamageable>>? hits)
        && hits.Remove(new(target));

    void CalculateFinalBonuses(List<AttackModifier> all)
    {
        FinalConstDamageBonus = Sum(BonusType.ConstDamage);
        FinalPercentDamageBonus = Sum(BonusType.PercentDamage);
        FinalConstCriticalRateBonus = Sum(BonusType.ConstCriticalRate);
        FinalConstCriticalDamageBonus = Sum(BonusType.ConstCriticalDamage);
        FinalPercentCriticalDamageBonus = Sum(BonusType.PercentCriticalDamage);
        FinalConstRangeBonus = Sum(BonusType.Range);
        FinalConstCooldownBonus = Sum(BonusType.Cooldown);

        float Sum(BonusType type)
        {
            float sum = 0;
            foreach (AttackModifier modifier in all)
                if (modifier.Type == type)
                    sum += modifier.Value;
            return sum;
        }
    }
}
