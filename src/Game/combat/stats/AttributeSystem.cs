using System.Collections.Immutable;
using Engine;

/// <summary>
/// The stats of a character: its base values, and modifiers that others add and remove by their source. The other files
/// calculate the values (Values), add what the player's account has earned (PermanentStats), count combat power
/// (CombatPower). What isn't a stat, but tuned in the same way, lies in <see cref="HeroTuning"/>.
/// </summary>
public sealed partial class AttributeSystem : Component
{
    /// <summary>The source of the modifiers that completed hero stories give.</summary>
    public static readonly object HeroDictionarySource = new();

    /// <summary>The source of the attack bonus that replaces speed beyond its limit.</summary>
    public static readonly object ActionSpeedOvercapConversionSource = new();

    static readonly ImmutableArray<StatType> _allStats = [.. Enum.GetValues<StatType>()];

    readonly StatLayer _run = new(),
        _meta = new(),
        _etc = new();
    readonly StatLayer[] _layers;
    readonly Dictionary<object, float> _incomingDamageReductions = [];
    readonly HashSet<object> _reductionCapBypasses = [];
    readonly Tuned<HeroTuning> _tuning = new();
    readonly float[] _base = new float[_allStats.Length],
        _final = new float[_allStats.Length];
    Character? _owner;
    bool _isDirty = true,
        _isPlayer;
    int _batchDepth;
    float? _previousMaxHp;
    long? _previousExtendedMaxHp;

    public AttributeSystem() => _layers = [_run, _meta, _etc];

    /// <summary>Raised with the new maximum when that has changed; during a batch only once, at its end.</summary>
    public event Action<float>? OnMaxHpCalculated;

    /// <summary>What sources have made of the hero's other numbers. Only to be read.</summary>
    public HeroTuning Tuning => _tuning.Now;

    /// <summary>
    /// Starts afresh with the character's base stats. A hero also gets what the player's account has earned.
    /// </summary>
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

    /// <summary>
    /// Adds a modifier in place of all that its source has given that stat before. One of 0 only removes them.
    /// </summary>
    public void ReplaceModifier(StatType stat, StatModifier modifier)
    {
        foreach (StatLayer layer in _layers)
            layer[stat].RemoveAll(known => known.IsFrom(modifier.Source));
        if (modifier.Value != 0)
            AddModifier(stat, modifier);
        SetDirty();
    }

    /// <summary>Changes both the moving and the attack speed.</summary>
    public void AddActionSpeedModifier(StatModifier? modifier)
    {
        if (modifier is null)
            return;
        AddModifier(StatType.MoveSpeed, modifier);
        AddModifier(StatType.AttackSpeed, modifier);
    }

    /// <summary>
    /// Like <see cref="AddModifier"/>, but a modifier of the moving speed also changes the attack speed.
    /// </summary>
    public void AddActionModifier(StatType stat, StatModifier modifier)
    {
        if (stat == StatType.MoveSpeed)
            AddActionSpeedModifier(modifier);
        else
            AddModifier(stat, modifier);
    }

    /// <summary>
    /// Changes numbers that aren't stats, in place of what the source had changed there before. They last until
    /// <see cref="RemoveAllModifiersFromSource"/>, also when the hero is made anew.
    /// </summary>
    public void Tune(object source, Action<HeroTuning> change)
    {
        _tuning.Set(source, change);
        _isDirty = true;
    }

    public void RemoveAllModifiersFromSource(object source, bool emitDirty = true)
    {
        _tuning.Remove(source);
        foreach (StatLayer layer in _layers)
            layer.RemoveAll(modifier => modifier.IsFrom(source));
        _incomingDamageReductions.Remove(source);
        _reductionCapBypasses.Remove(source);
        if (emitDirty)
            SetDirty();
        else
            _isDirty = true;
    }

    /// <summary>Removes this one modifier from every stat to which it was added.</summary>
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

    /// <summary>
    /// Tells listeners that stats have changed, now or at the end of the current batch. The new values are only
    /// calculated when somebody asks for one.
    /// </summary>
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

    /// <summary>Each source reduces the damage that the others let through. A rate of 0 removes the source.</summary>
    public void SetMultiplicativeIncomingDamageReduction(object source, float rate)
    {
        if (rate > 0)
            _incomingDamageReductions[source] = Math.Min(rate, 1);
        else
            _incomingDamageReductions.Remove(source);
    }

    /// <summary>While any source has enabled this, a hero's damage can be reduced to nothing.</summary>
    public void SetDamageReductionCapBypass(object source, bool enabled)
    {
        if (enabled ? _reductionCapBypasses.Add(source) : _reductionCapBypasses.Remove(source))
            _isDirty = true;
    }

    /// <summary>Begins several changes that belong together: listeners are only told at the end.</summary>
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
