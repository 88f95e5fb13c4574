/*
 * Charges current in Update while foes are about, and starts an overload once it reaches the
 * maximum. An ordinary bolt pays its cost in PerformSkillActionFromCasting before the attack
 * starts; an overloaded one pays nothing there, but marks the hero as discharging.
 * ClearAttackSequence then ends the overload if that bolt struck, or renews its time if it didn't.
 * Without a bolt, Update ends it when the time runs out. EndOverload takes back the glow, the stat
 * bonuses and all current together.
 */
using Engine;

/// <summary>
/// Fills with current while there is somebody to fight. Its bolt spends some of it; full, it is overloaded for a while,
/// and the next bolt spends it all at once.
/// </summary>
public sealed class PlayerE100 : Player, IGaugedHero
{
    /// <summary>
    /// Ties the bonuses to their removal: EndOverload finds them by this source alone.
    /// </summary>
    const string overloadBuffID = "E100_OverloadBuff";

    public float maxElectricCurrent = 10,
        electricChargeRate = 1,
        overloadDuration = 5;

    /// <summary>What a bolt costs, unless the hero is overloaded.</summary>
    public float skillCost = 3;

    /// <summary>Seconds between two gains, as the text tells it.</summary>
    public float chargeInterval = 1;

    /// <summary>How many times a swing strikes, and how much of its damage each strike does.</summary>
    public float normalAttackDamagePercent = 50;
    public int normalAttackCount = 2;

    public required SceneObject fxOverload;
    public required AttackData overloadedChargeAttack,
        fullBreakThroughOverloadedChargeAttack;
    public required Template overloadSkillEffectPrefab,
        fullBreakThroughOverloadSkillEffectPrefab;

    /// <summary>
    /// What an overload adds: parts of the charge time from the first breakthrough on, of the attack from the third.
    /// </summary>
    public required float breakthrough1ChargeTime,
        breakthrough3Attack;

    /// <summary>
    /// A moment on Clock.Time, with meaning only while _isOverloaded is true.
    /// </summary>
    double _overloadEnds;
    /// <summary>
    /// _isDischarging is true only during an overload, from the start of its bolt until the attack
    /// sequence is cleared.
    /// </summary>
    bool _isOverloaded,
        _isDischarging;

    public event Action<float>? OnElectricCurrentChanged;

    public float CurrentElectricCurrent { get; private set; }

    /// <summary>
    /// False outside a room. In practice, one living foe among those spawned is enough.
    /// </summary>
    public bool IsInCombat
    {
        get
        {
            GameManager game = GameManager.Instance;
            if (game.CurrentRoom is not { } room)
                return false;
            if (!game.IsCharacterPracticeActive)
                return room.GetAliveEnemyCount() > 0;
            // Dummies to practise on don't count towards a clear room.
            foreach (Enemy foe in room.SpawnedEnemies)
                if (foe is { IsAlive: true, IsDie: false })
                    return true;
            return false;
        }
    }

    /// <summary>Its current.</summary>
    public override IReadOnlyList<float> Gathered
    {
        // An empty list stands for no current. The setter reads only the first number and clamps
        // it, so 12 becomes 10 with a maximum of 10, and an empty list gives 0. It starts no
        // overload itself; a full gauge does so at the next Gather.
        get => CurrentElectricCurrent > 0 ? [CurrentElectricCurrent] : [];
        set => SetCurrent(value is [var current, ..] ? Math.Clamp(current, 0, maxElectricCurrent) : 0);
    }

    public override bool HasWhatSkillNeeds => _isOverloaded || CurrentElectricCurrent >= skillCost;

    AttackData OverloadedAttack =>
        BreakthroughLevel >= 5 ? fullBreakThroughOverloadedChargeAttack : overloadedChargeAttack;

    public void ShowGauge(BattlePanelController panel)
    {
        // Unsubscribing first keeps a panel that is shown twice from being told twice of each
        // change.
        LeaveGauge(panel);
        panel.e100GaugeUI.Object.IsOn = true;
        // The event reports only later changes, so the present value is handed over here.
        panel.e100GaugeUI.SetGauge(CurrentElectricCurrent);
        OnElectricCurrentChanged += panel.e100GaugeUI.SetGauge;
    }

    public void LeaveGauge(BattlePanelController panel) => OnElectricCurrentChanged -= panel.e100GaugeUI.SetGauge;

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        // All stats began anew, and only the glow would be left.
        if (_isOverloaded)
            AddOverloadBonuses();
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        // Needed without an overload too, since it also empties the current.
        EndOverload();
    }

    public override void PerformSkillActionFromCasting(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        int chargeSkillLevel = 0
    )
    {
        // Outside casting nothing is paid and no refusal is given.
        if (CurrentState != CharacterState.Casting)
            return;
        if (!HasWhatSkillNeeds)
        {
            RefuseSkill();
            return;
        }
        // HasWhatSkillNeeds has made sure of the cost, so this can't fall below zero.
        if (!_isOverloaded)
            SetCurrent(CurrentElectricCurrent - skillCost);
        base.PerformSkillActionFromCasting(
            _isOverloaded ? OverloadedAttack : attackData,
            onAttackStart,
            onAttackComplete,
            chargeSkillLevel
        );
        // The attack may have been refused.
        _isDischarging = _isOverloaded && CurrentState == CharacterState.Attacking;
    }

    public override string GetPassiveDescription(string format) =>
        Fill(
            format,
            chargeInterval,
            electricChargeRate,
            maxElectricCurrent,
            overloadDuration,
            normalAttackDamagePercent,
            normalAttackCount
        );

    public override string GetActiveDescription(string format) =>
        Fill(format, skillCost, PercentOf(chargeAttack), PercentOf(OverloadedAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, Percent(-breakthrough1ChargeTime)),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, Percent(breakthrough3Attack)),
            _ => format,
        };

    protected internal override IEnumerable<Vector2Int> ReachNow =>
        _isOverloaded ? CellsOf(OverloadedAttack) : base.ReachNow;

    /// <summary>
    /// Must agree with LetGo, which splits the same number of strikes.
    /// </summary>
    protected override int BlowsOf(AttackData attack) =>
        attack == normalAttack ? normalAttackCount : base.BlowsOf(attack);

    protected override IEnumerable<AttackData> ActionAttacks =>
        base.ActionAttacks.Concat([overloadedChargeAttack, fullBreakThroughOverloadedChargeAttack]);

    protected override void Created()
    {
        base.Created();
        fxOverload.IsOn = false;
    }

    protected override void Update()
    {
        base.Update();
        // Death and pauses stop both the gain and the check for the end of an overload.
        if (IsDie || GameManager.Instance.InGamePlayPauseCheck())
            return;
        if (!_isOverloaded)
        {
            if (IsInCombat)
                Gather();
        }
        // While the player holds a charge, he may still let it go.
        else if (!_isDischarging && Clock.IsOver(_overloadEnds) && CurrentState != CharacterState.Casting)
            EndOverload();
    }

    protected override void LetGo(AttackData attack)
    {
        // With 50 percent the modifier is 50 / 100 - 1 = -0.5, so each strike does half. These
        // strikes skip the base method.
        if (attack == normalAttack && attackTimingIndex <= normalAttackCount)
        {
            AttackSystem.GenerateAttack(
                attack,
                this,
                new(this, BonusType.PercentDamage, normalAttackDamagePercent / 100 - 1)
            );
            return;
        }
        if (attack == overloadedChargeAttack)
            Pool.Get(overloadSkillEffectPrefab, Object.Position);
        if (attack == fullBreakThroughOverloadedChargeAttack)
            Pool.Get(fullBreakThroughOverloadSkillEffectPrefab, Object.Position);
        base.LetGo(attack);
    }

    protected override void ClearAttackSequence()
    {
        // Read before the base call, so that nothing it does to the index can hide a strike.
        bool hasStruck = attackTimingIndex > 0;
        base.ClearAttackSequence();
        if (!_isDischarging)
            return;
        _isDischarging = false;
        if (hasStruck)
            EndOverload();
        // Something has stopped the hero before the bolt, such as a stun. So he gets the time for another one.
        else
            _overloadEnds = Clock.Time + overloadDuration;
    }

    void Gather()
    {
        // The gain is spread over frames: at a rate of 1, a frame of 0.02 seconds adds 0.02. From
        // 9.99 that makes 10.01, which starts the overload and is cut to 10.
        float more = CurrentElectricCurrent + electricChargeRate * Clock.Delta;
        // Comes before SetCurrent, so whoever hears of the full gauge finds the overload already
        // begun. Update stops gathering from then on, so it can't start twice.
        if (more >= maxElectricCurrent)
            Overload();
        SetCurrent(Math.Min(more, maxElectricCurrent));
    }

    void Overload()
    {
        _isOverloaded = true;
        _overloadEnds = Clock.Time + overloadDuration;
        fxOverload.IsOn = true;
        AddOverloadBonuses();
    }

    /// <summary>
    /// Adds without removing, so call it only when the stats hold no overload bonuses: at the
    /// start, or after they were rebuilt.
    /// </summary>
    void AddOverloadBonuses()
    {
        if (BreakthroughLevel >= 1)
            Add(StatType.ChargeTime, breakthrough1ChargeTime);
        if (BreakthroughLevel >= 3)
            Add(StatType.Attack, breakthrough3Attack);

        void Add(StatType stat, float part) =>
            AttributeSystem.AddModifier(stat, new(part, ModifierType.Percent, overloadBuffID, StatModifierLayer.Run));
    }

    void EndOverload()
    {
        _isOverloaded = _isDischarging = false;
        fxOverload.IsOn = false;
        AttributeSystem.RemoveAllModifiersFromSource(overloadBuffID);
        SetCurrent(0);
    }

    /// <summary>
    /// The only place that writes the current, so listeners hear of each change. It checks no
    /// range; callers pass values from 0 to the maximum.
    /// </summary>
    void SetCurrent(float current)
    {
        CurrentElectricCurrent = current;
        OnElectricCurrentChanged?.Invoke(current);
    }
}
