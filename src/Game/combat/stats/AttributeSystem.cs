using System.Collections.Immutable;
using Engine;

/// <summary>
/// The stats of a character: what it started from, and what others add by source and take away again. How they are
/// counted, what the account adds, combat power and the numbers that tune a run have files of their own.
/// </summary>
public sealed partial class AttributeSystem : Component
{
    /// <summary>The source of what the hero dictionary gives.</summary>
    public static readonly object HeroDictionarySource = new();

    /// <summary>The source of the attack that speed beyond its limit turns into.</summary>
    public static readonly object ActionSpeedOvercapConversionSource = new();

    static readonly ImmutableArray<StatType> _allStats = [.. Enum.GetValues<StatType>()];

    readonly StatLayer _run = new(),
        _meta = new(),
        _etc = new();
    readonly StatLayer[] _layers;
    readonly Dictionary<object, float> _incomingDamageReductions = [];
    readonly HashSet<object> _reductionCapBypasses = [];
    readonly float[] _base = new float[_allStats.Length],
        _final = new float[_allStats.Length];
    Character? _owner;
    bool _isDirty = true,
        _isPlayer;
    int _batchDepth;
    float? _previousMaxHp;
    long? _previousExtendedMaxHp;

    public AttributeSystem() => _layers = [_run, _meta, _etc];

    /// <summary>The new maximum, when it has changed. In a batch it is told once, at the end.</summary>
    public event Action<float>? OnMaxHpCalculated;

    /// <summary>Begins anew with the character's own stats. A hero gets what its account adds.</summary>
    public void Initialize(Character character)
    {
        _owner = character;
        _isPlayer = character is Player;
        _previousExtendedMaxHp = null;
        foreach (StatLayer layer in _layers)
            layer.Clear();
        _incomingDamageReductions.Clear();
        _reductionCapBypasses.Clear();
        foreach (StatType stat in _allStats)
            _base[(int)stat] = BaseOf(character, stat);
        if (character is Enemy enemy)
            enemy.CaptureKarmaScalingBaseStats(this);
        if (character is Player hero)
            AddPermanentStats(hero);
        _isDirty = true;
    }

    public void AddModifier(StatType stat, StatModifier modifier)
    {
        LayerOf(modifier)[stat].Add(modifier);
        _isDirty = true;
    }

    /// <summary>Changes the speed of steps and attacks alike.</summary>
    public void AddActionSpeedModifier(StatModifier? modifier)
    {
        if (modifier is null)
            return;
        AddModifier(StatType.MoveSpeed, modifier);
        AddModifier(StatType.AttackSpeed, modifier);
    }

    /// <summary>As <see cref="AddModifier"/>, but what makes steps quicker makes attacks quicker, too.</summary>
    public void AddActionModifier(StatType stat, StatModifier modifier)
    {
        if (stat == StatType.MoveSpeed)
            AddActionSpeedModifier(modifier);
        else
            AddModifier(stat, modifier);
    }

    public void RemoveAllModifiersFromSource(object? source, bool emitDirty = true)
    {
        foreach (StatLayer layer in _layers)
            layer.RemoveAll(modifier => modifier.IsFrom(source));
        if (source is not null)
        {
            _incomingDamageReductions.Remove(source);
            _reductionCapBypasses.Remove(source);
        }
        if (emitDirty)
            SetDirty();
        else
            _isDirty = true;
    }

    /// <summary>Just that one, from all stats to which it was added.</summary>
    public void RemoveModifier(StatModifier modifier)
    {
        LayerOf(modifier).RemoveAll(known => known == modifier);
        SetDirty();
    }

    public void RemoveModifiersFromSourceForStat(object source, StatType stat)
    {
        foreach (StatLayer layer in _layers)
            layer[stat].RemoveAll(modifier => modifier.IsFrom(source));
        SetDirty();
    }

    public void RemoveAllRunModifiersFromBlessInstances()
    {
        _run.RemoveAll(modifier => modifier.Source is BlessInstance);
        SetDirty();
    }

    /// <summary>Tells the listeners at once, or when a batch ends; the stats are counted when somebody asks.</summary>
    public void SetDirty()
    {
        _isDirty = true;
        if (_batchDepth == 0)
            EventManager.Instance.OnStatsRecalculated?.Invoke();
    }

    public void SetBaseStat(StatType stat, float value)
    {
        _base[(int)stat] = value;
        _isDirty = true;
    }

    public float GetBaseStat(StatType stat) => _base[(int)stat];

    /// <summary>Each source multiplies the damage that the others leave. A reduction of 0 is taken away.</summary>
    public void SetMultiplicativeIncomingDamageReduction(object source, float rate)
    {
        if (rate > 0)
            _incomingDamageReductions[source] = Math.Min(rate, 1);
        else
            _incomingDamageReductions.Remove(source);
    }

    /// <summary>While anybody asks for it, a hero's damage can be reduced to nothing.</summary>
    public void SetDamageReductionCapBypass(object source, bool enabled)
    {
        if (enabled ? _reductionCapBypasses.Add(source) : _reductionCapBypasses.Remove(source))
            _isDirty = true;
    }

    /// <summary>Surrounds several changes that belong together.</summary>
    public void BeginBatchUpdate() => _batchDepth++;

    public void EndBatchUpdate()
    {
        if (_batchDepth > 0 && --_batchDepth == 0)
            ForceRecalculate();
    }

    StatLayer LayerOf(StatModifier modifier) =>
        modifier.Layer switch
        {
            StatModifierLayer.Meta => _meta,
            StatModifierLayer.Etc => _etc,
            _ => _run,
        };

    static float BaseOf(Character character, StatType stat) =>
        stat switch
        {
            StatType.Hp => character.BaseMaxHp,
            StatType.Energy => character.BaseEnergy,
            StatType.DefenceRate => character.BaseDefenceRate,
            StatType.Attack => character.BaseAttackDamage,
            StatType.MoveSpeed => character.BaseMoveSpeed,
            StatType.CriticalRate => character.BaseCriticalRate,
            StatType.CriticalDamage => character.BaseCriticalDamage,
            StatType.AttackSpeed => character.BaseAttackSpeed,
            StatType.ChargeTime => character.BaseChargeTime,
            StatType.DamageReductionRate => character.BaseDamageReductionRate,
            StatType.Cooldown or StatType.Range => 0,
            // The damage stats are multipliers.
            _ => 1,
        };
}
