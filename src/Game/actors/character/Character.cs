using Engine;

/// <summary>
/// Somebody who fights on the grid: a hero, an enemy or a boss. This file begins and ends its life; stats, timed
/// actions, steps between cells, attacks and looks have files of their own.
/// </summary>
public abstract partial class Character : GridEntity
{
    public required CharacterData data;

    /// <summary>The character is only shown on a screen, and has no part in any fight.</summary>
    public bool isUIModel;

    /// <summary>What a clip says at the moment of a blow.</summary>
    protected const string BlowWord = "hit";

    const string SeenPart = "Sprite";

    Routine? _refresh;
    Ref<Character> _placed;

    public CharacterData Data => data;
    public bool IsDie { get; protected set; }
    public int CurrentEnergy { get; protected set; }

    // Every body has these: see Check.
    public CharacterMove MoveSystem => field ??= Object.Need<CharacterMove>();
    public AttributeSystem AttributeSystem => field ??= Object.Need<AttributeSystem>();
    public HealthSystem HealthSystem => field ??= Object.Need<HealthSystem>();
    public AttackSystem AttackSystem => field ??= Object.Need<AttackSystem>();
    public ConditionHandler ConditionHandler => field ??= Object.Need<ConditionHandler>();
    public BoxShape Collider => field ??= Object.Need<BoxShape>();

    /// <summary>The part that is seen.</summary>
    public SceneObject ChildTransform => field ??= Object.Find(SeenPart)!; // Every body has one: see Check.

    /// <summary>A shadow that is an object of its own. Figures draw theirs themselves.</summary>
    public SceneObject? ShadowTransform => Object.Find("Shadow");
    internal BodyShadow Shadow => field ??= new(this);
    public Sprite Renderer => field ??= ChildTransform.Need<Sprite>();
    public Animator Animator => field ??= ChildTransform.Need<Animator>();

    /// <summary>Called at the end of each successful <see cref="Initialize"/>.</summary>
    public Action? OnInitialized { get; set; }

    protected override void Created()
    {
        if (isUIModel)
            return;
        Animator.On(BlowWord, OnAttackTiming);
        HealthSystem.damageNumberAnchor ??= ChildTransform;
        CaptureCurrentAsInitialColor();
    }

    /// <summary>A character whose room was switched off and on again lives on where it stood.</summary>
    protected override void Enabled()
    {
        if (_placed.Now is not null && !IsDie)
            StartRefresh();
    }

    protected override void Disabled()
    {
        // All routines of the character end here, also the one that would have made it idle again.
        if (!IsDie)
            CancelCurrentAction();
    }

    protected override void Destroyed() => StopListening();

    /// <summary>Puts it on a cell and begins its life anew. False when the cell is taken.</summary>
    public override bool Initialize(Grid? newGrid)
    {
        Grid? stood = ThisGrid,
            left = PrevGrid;
        if (!base.Initialize(newGrid) || ThisGrid is not { } cell)
            return false;
        // A character that is brought back elsewhere must not also stay where it was.
        if (stood != cell && stood?.GridEntity == this)
            stood.ClearMainEntity();
        if (left != cell && left?.GridEntity == this)
            left.ClearMainEntity();

        AttributeSystem.Initialize(this);
        ResetRuntimeState();
        InitializeSpawnStats();
        Object.Position = PlaceOf(cell);
        HealthSystem.Initialize(
            () => MaxHp,
            () => DefenceRate,
            () => StartShield,
            UseExtendedBossHealth ? AttributeSystem.GetExtendedBossMaxHp : null
        );
        AttackSystem.Initialize(() => AttackDamage, () => CriticalRate, () => CriticalDamage, this);
        MoveSystem.Initialize(ChildTransform, data.stepSeconds / UsableVelocity(GameplayActionSpeedMultiplier));
        StartListening();
        moveClipLength = data.moveClipLength;
        attackClipLength = data.attackClipLength;
        skillClipLength = data.skillClipLength;
        UpdateSortingOrder();
        cell.GridTile?.OnCharacterEnter(this);
        _placed = this;
        StartRefresh();
        OnInitialized?.Invoke();
        return true;
    }

    public virtual bool CanReceiveStatusEffect(StatusType status) => true;

    public virtual bool CanBePushed() => !data.pushImmune;

    public bool HasTrapImmunity() =>
        HealthSystem.Faction == Faction.Enemy
        || this is Player hero && hero.currentPlayerBlesses.HasBless(ItemIDType.ShadowStep);

    /// <summary>The factor for the damage of every hit that the character takes.</summary>
    public virtual float GetIncomingDamageMultiplier(DamageInfo info) => AttributeSystem.GetIncomingDamageMultiplier();

    /// <summary>The last word on the damage of a hit.</summary>
    public virtual int GetFinalIncomingDamage(int damageAmount, DamageInfo info) => damageAmount;

    /// <summary>Here enemies add the bonuses on which their health depends.</summary>
    protected virtual void InitializeSpawnStats() { }

    /// <summary>Alive, idle and untouched.</summary>
    protected void ResetRuntimeState()
    {
        CancelCurrentAction();
        _refresh?.Stop();
        MoveSystem.StopMove();
        ResetColorInstant();
        CurrentActionDuration = 0;
        TimeInCurrentAction = 0;
        ResetAttackAttemptCount();
        IsDie = false;
        LiftSprite(0);
        CurrentEnergy = (int)MathF.Round(MaxEnergy);
        HealthSystem.ReleaseImmortal();
        _nextDamageHitBlinkTime = double.NegativeInfinity;
        Direction = Direction.Down;
        ResetAnimatorToIdle(true);
        Animate(CharacterAnimID.MoveSpeed, 1);
        Animate(CharacterAnimID.AttackSpeed, 1);
        Animate(CharacterAnimID.SkillSpeed, 1);
        StopListening();
    }

    protected virtual void HandleDeath()
    {
        if (IsDie)
            return;
        TryPlayDeathSound();
        ResetColorInstant();
        IsDie = true;
        StopAction();
        // Without this a blow that had begun would still come.
        ClearAttackSequence();
        GridClear();
        // Nothing that it was doing may lead the animator away from its end.
        ClearAnimatorParameters();
        ShowFall(Animator);
    }

    protected virtual void ShowFall(Animator animator)
    {
        if (animator.HasParameter(DieAnimID))
            animator.SetTrigger(DieAnimID);
    }

    protected virtual void HandleDamaged(DamageInfo info)
    {
        TryStartDamageHitBlink();
        TryPlayHitSound();
    }

    void StartListening()
    {
        HealthSystem.OnDied += HandleDeath;
        HealthSystem.OnDamaged += HandleDamaged;
        HealthSystem.OnDamaged += Recoil;
        HealthSystem.OnDamaged += HandleDamageNumbers;
        HealthSystem.OnHealthChanged += HandleHealthChangedForNumbers;
        HealthSystem.OnShieldChanged += HandleShieldChangedForNumbers;
        previousHealthValue = HealthSystem.CurrentHp;
        previousShieldValue = HealthSystem.CurrentShield;
    }

    void StopListening()
    {
        HealthSystem.OnDied -= HandleDeath;
        HealthSystem.OnDamaged -= HandleDamaged;
        HealthSystem.OnDamaged -= Recoil;
        HealthSystem.OnDamaged -= HandleDamageNumbers;
        HealthSystem.OnHealthChanged -= HandleHealthChangedForNumbers;
        HealthSystem.OnShieldChanged -= HandleShieldChangedForNumbers;
    }

    void StartRefresh()
    {
        _refresh?.Stop();
        _refresh = Run(MyUpdate());
    }
}
