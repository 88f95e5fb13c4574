using Engine;

/// <summary>
/// An enemy. Its body lives again and again, so whatever belongs to one life begins anew on a cell. What it does with
/// it stands in files of their own.
/// </summary>
public partial class Enemy : Character
{
    public EnemyType enemyType;

    /// <summary>
    /// The enemy's place in the catalog, as its file says. Enemies that only belong to another thing have none.
    /// </summary>
    public EnemyData? entry;

    /// <summary>False for the prey of special modes. Neither luck nor karma makes an elite of it.</summary>
    public bool canBeElite = true;

    /// <summary>It is heard as it vanishes and appears again. All others come and go without a sound.</summary>
    public bool teleportsAloud;

    /// <summary>The enemy uses the first one that is ready and reaches whom it sees.</summary>
    public AttackData[] attacks = [];

    /// <summary>The body stays where it has fallen, in <see cref="remainCorpseColor"/>.</summary>
    public bool isRemainCorpse;
    public Color remainCorpseColor = new(0.5f, 0.5f, 0.5f);

    /// <inheritdoc cref="EnemyLoot.AreThingsDropped"/>
    public static bool EnableLootOnEnemyDeath
    {
        get => EnemyLoot.AreThingsDropped;
        set => EnemyLoot.AreThingsDropped = value;
    }

    /// <summary>The entry from which it was spawned.</summary>
    public EnemyData? enemyData { get; set; }

    /// <summary>The name by which the loot is drawn, so that a continued run finds the same.</summary>
    public string LootObjectKey { get; private set; } = "";

    /// <summary>Called by another enemy: it leaves nothing behind.</summary>
    public bool isSummonedEnemy { get; set; }

    /// <summary>
    /// Risen once more, on the side of the hero who felled it. Nobody wins anything by its second death.
    /// </summary>
    public bool IsDisciple { get; set; }

    /// <summary>The room isn't clear while it lives.</summary>
    public bool CountTowardsClear { get; set; } = true;

    public SpawnSource SpawnSource { get; set; }

    /// <summary>The pocket of its room in which it hides; -1 for none.</summary>
    public int SecretPocketId { get; set; } = -1;

    public Grid? SpawnGrid { get; private set; }

    /// <summary>Where it died.</summary>
    public Grid? DieGrid { get; protected set; }

    /// <summary>The body has been put away, or stays where it lies.</summary>
    public bool IsDeathSequenceFinished { get; protected set; }

    protected override float HitBlinkDurationOnDamaged => 0.04f;
    protected override float HitBlinkIntervalOnDamaged => 0.04f;
    protected override float HitBlinkRetriggerCooldownOnDamaged => 0.18f;

    public void SetLootObjectKey(string? key) => LootObjectKey = key ?? "";

    public override bool Initialize(Grid? newGrid)
    {
        GridClear();
        BeginLife();
        ResetVariant();
        ConditionHandler.ReleaseAllConditions();
        SortOrder = SortingOrder.Enemy;
        if (!base.Initialize(newGrid))
            return false;
        SpawnGrid = newGrid;
        LootObjectKey = "";
        HealthSystem.ChangeFaction(Faction.Enemy);
        AttackSystem.ChangeFaction(Faction.Enemy);
        HealthSystem.OnFatalDamage += TryDelayDeathForDeathAttack;
        foreach (AttackData attack in attacks)
            AttackSystem.RegisterAttack(AttackType.Action, attack);
        BeginToThink();
        Object.GetInChildren<HpBarBehaviour>()?.Initialize(HealthSystem);
        FitToFootprint(Collider);
        Collider.IsOn = true;
        Renderer.flashColor = new Color(1, 0, 0, 0.2f);
        return true;
    }

    /// <summary>
    /// Back to the pool, or only asleep with its room: whoever hides there goes on with the same life once the hero has
    /// come.
    /// </summary>
    protected override void Disabled()
    {
        // These come first, or a last blow that is cut short would end its life once more.
        IsDying = false;
        IsVanished = false;
        HideElite();
        base.Disabled();
        HealthSystem.ReleaseImmortal();
    }

    void BeginLife()
    {
        _fall?.Stop();
        isSummonedEnemy = false;
        IsDisciple = false;
        CountTowardsClear = true;
        DieGrid = null;
        IsDeathSequenceFinished = false;
        _isPreDeathTold = false;
        IsDying = false;
        _hasStruckLast = false;
        _launch = null;
        IsVanished = false;
        _away = default;
        HealthSystem.OnFatalDamage -= TryDelayDeathForDeathAttack;
        SpawnSource = SpawnSource.Passive;
        SecretPocketId = -1;
    }
}
