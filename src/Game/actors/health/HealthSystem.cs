using Engine;

/// <summary>
/// Hit points, shield and side of a character. Taking damage, healing, a changed maximum and the long health of
/// raid bosses have files of their own.
/// </summary>
public partial class HealthSystem : Component, IDamageable
{
    public Faction faction;

    /// <summary>Up to this part of its health a character counts as in danger; 0 for one that never does.</summary>
    public float lowPart;

    Func<float>? _getMaxHp,
        _getDefenceChance;
    AttributeSystem? _heardStats;
    bool _hasWarnedOfNoMaximum,
        _cheatImmortal;
    double _immortalUntil = double.NegativeInfinity;
    int _currentHp;

    /// <summary>The life of the pooled object for which this was initialized; null before the first one.</summary>
    int? _life;

    /// <summary>The health now, before and at most.</summary>
    public event Action<int, int, int>? OnHealthChanged;
    public event Action<int>? OnShieldChanged;
    public event Action? OnDied;

    /// <summary>Where damage numbers appear.</summary>
    public SceneObject? damageNumberAnchor { get; set; }
    public SceneObject DamageNumberAnchor => damageNumberAnchor ?? Object;

    public virtual Faction Faction => faction;
    public virtual bool IsHittable => CurrentHp > 0;
    public virtual float CurrentDurability => CurrentHp64;
    public virtual float MaxDurability => MaxHp64;
    public bool IsInitialized => _getMaxHp is not null;

    /// <summary>Whether nothing can hurt the character now.</summary>
    public virtual bool IsImmortal => _cheatImmortal || !Clock.IsOver(_immortalUntil);

    public int CurrentHp
    {
        get => _currentHp;
        private set
        {
            _currentHp = value;
            // A character that is brought back within a hit can die of it again.
            if (value > 0)
                _hasHitKilled = false;
        }
    }

    public int CurrentShield { get; private set; }

    public int MaxHp
    {
        get
        {
            if (_raidPool is not null)
                return Shortened(_raidPool.Maximum);
            if (_getMaxHp is not null)
                return Math.Max(0, (int)_getMaxHp());
            if (!_hasWarnedOfNoMaximum)
                Log.Warning($"[HealthSystem] MaxHp accessed before Initialize. object={Name}");
            _hasWarnedOfNoMaximum = true;
            return 0;
        }
    }

    // With some room for rounding, since the product may come out a little too small.
    public bool IsLow => CurrentHp > 0 && CurrentHp <= MaxHp * lowPart + 0.0001f;

    public double HealthRatio =>
        _raidPool is not null ? _raidPool.Current / (double)_raidPool.Maximum
        : MaxHp is var maximum and > 0 ? CurrentHp / (float)maximum
        : 0;

    Character Owner => field ??= Object.Need<Character>();

    /// <summary>Begins a life with full health.</summary>
    /// <param name="getDefenceChanceFunc">The part of all hits that is blocked.</param>
    /// <param name="extendedBossMaxHpProvider">Only for raid bosses.</param>
    public void Initialize(
        Func<float> getMaxHpFunc,
        Func<float>? getDefenceChanceFunc = null,
        Func<float>? initialShieldProvider = null,
        Func<long>? extendedBossMaxHpProvider = null
    )
    {
        _getMaxHp = getMaxHpFunc;
        _getDefenceChance = getDefenceChanceFunc;
        _hasWarnedOfNoMaximum = false;
        _life = Life;
        InitializeExtendedBossHealth(extendedBossMaxHpProvider);
        CurrentHp = _previousMaxHp = MaxHp;
        BingoClampedHp = BingoClampRestorationInProgress = 0;
        CurrentShield = Math.Max(0, (int)(initialShieldProvider?.Invoke() ?? 0));
        HearMaximum(Owner.AttributeSystem);
        TellHealth(CurrentHp, CurrentHp);
        PublishExtendedHealth();
        TellShield();
    }

    public void ChangeFaction(Faction newFaction) => faction = newFaction;

    /// <summary>
    /// Nothing can hurt the character for so many seconds of game time. Of several calls the longest counts.
    /// </summary>
    public void ApplyImmortal(float seconds) => _immortalUntil = Math.Max(_immortalUntil, Clock.Time + seconds);

    /// <summary>Lets the character be hurt again at once.</summary>
    public void ReleaseImmortal()
    {
        _immortalUntil = double.NegativeInfinity;
        _cheatImmortal = false;
    }

    public void SetCheatImmortal(bool enable) => _cheatImmortal = enable;

    /// <summary>
    /// A character whose room was switched off and on again lives on, and hears now how its maximum has changed.
    /// </summary>
    protected override void Enabled()
    {
        if (_life != Life)
            return;
        HearMaximum(Owner.AttributeSystem);
        OnMaxHpChanged(MaxHp);
    }

    protected override void Disabled() => HearMaximum(null);

    void TellHealth(int current, int previous) => OnHealthChanged?.Invoke(current, previous, MaxHp);

    void TellShield() => OnShieldChanged?.Invoke(CurrentShield);

    /// <summary>Listens to the maximum of these stats, and to no others any more; null for none.</summary>
    void HearMaximum(AttributeSystem? stats)
    {
        if (_heardStats is not null)
            _heardStats.OnMaxHpCalculated -= OnMaxHpChanged;
        if (stats is not null)
            stats.OnMaxHpCalculated += OnMaxHpChanged;
        _heardStats = stats;
    }
}
