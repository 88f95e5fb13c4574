using Engine;

/// <summary>
/// Whoever fights on the grid: heroes, enemies and bosses. This file makes one, brings it back and lets it die; its stats,
/// timed actions, steps between cells and looks have files of their own.
/// </summary>
public abstract partial class Character : GridEntity
{
    public required CharacterData data;

    /// <summary>Only shown on a screen; it has no part in any fight.</summary>
    public bool isUIModel;

    public CharacterData Data => data;
    public bool IsDie { get; protected set; }
    public int CurrentEnergy { get; protected set; }

    public CharacterMove? MoveSystem { get; private set; }
    public AttributeSystem? AttributeSystem { get; private set; }
    public HealthSystem? HealthSystem { get; private set; }
    public AttackSystem? AttackSystem { get; private set; }
    public ConditionHandler? ConditionHandler { get; private set; }

    /// <summary>The part that is seen, and its shadow.</summary>
    public SceneObject? ChildTransform { get; private set; }
    public SceneObject? ShadowTransform { get; private set; }
    public Sprite? Renderer { get; private set; }
    public Animator? Animator { get; private set; }
    public BoxShape? Collider { get; private set; }

    /// <summary>At the end of each successful <see cref="Initialize"/>.</summary>
    public Action? OnInitialized { get; set; }

    protected override void Created()
    {
        if (isUIModel) return;
        MoveSystem = Object.Get<CharacterMove>();
        AttributeSystem = Object.Get<AttributeSystem>();
        HealthSystem = Object.Get<HealthSystem>();
        AttackSystem = Object.Get<AttackSystem>();
        ConditionHandler = Object.Get<ConditionHandler>();
        Collider = Object.Get<BoxShape>();
        ChildTransform = Object.Find("Sprite");
        ShadowTransform = Object.Find("Shadow");
        Renderer = ChildTransform?.Get<Sprite>();
        Animator = ChildTransform?.Get<Animator>();
    }

    /// <summary>Puts it on a cell and begins its life anew. False when the cell is taken.</summary>
    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid)) return false;
        AttributeSystem?.Initialize(this);
        ResetRuntimeState();
        InitializeSpawnStats();
        Object.Position = new(Vector3Pos.X, Vector3Pos.Y);
        OnInitialized?.Invoke();
        return true;
    }

    /// <summary>Enemies set here what their health depends on.</summary>
    protected virtual void InitializeSpawnStats() { }

    protected void ResetRuntimeState() { }

    public virtual bool CanReceiveStatusEffect(StatusType status) => true;
    public virtual bool CanBePushed() => !data.pushImmune;
    public bool HasTrapImmunity() => false;

    protected virtual void HandleDeath() { }
    protected virtual void HandleDamaged(DamageInfo info) { }

    /// <summary>Times which every hit is taken.</summary>
    public virtual float GetIncomingDamageMultiplier(DamageInfo info) => AttributeSystem?.GetIncomingDamageMultiplier() ?? 1;

    /// <summary>The last word on the damage of a hit.</summary>
    public virtual int GetFinalIncomingDamage(int damageAmount, DamageInfo info) => damageAmount;
}
