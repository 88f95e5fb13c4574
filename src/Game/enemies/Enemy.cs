using System.Numerics;
using Engine;

/// <summary>
/// An enemy. Its object comes from a pool and has many lives, so everything that belongs to one life is reset when it
/// is initialized. Each further file of this class has one subject, such as its death or its warnings.
/// </summary>
public partial class Enemy : Character
{
    public EnemyType enemyType;

    /// <summary>
    /// Its entry in the catalog, as its template says. Enemies that only belong to another one have none.
    /// </summary>
    public EnemyData? entry;

    /// <summary>False for the targets of special modes, which never become elites.</summary>
    public bool canBeElite = true;

    /// <summary>Plays a sound when it teleports. All other enemies do that silently.</summary>
    public bool teleportsAloud;

    /// <summary>In order of preference: it uses the first one that is ready and reaches its target.</summary>
    public AttackData[] attacks = [];

    /// <summary>The body stays where it died, tinted in <see cref="remainCorpseColor"/>.</summary>
    public bool isRemainCorpse;
    public Color remainCorpseColor = new(0.5f, 0.5f, 0.5f);

    /// <inheritdoc cref="EnemyLoot.AreThingsDropped"/>
    public static bool EnableLootOnEnemyDeath
    {
        get => EnemyLoot.AreThingsDropped;
        set => EnemyLoot.AreThingsDropped = value;
    }

    /// <summary>The catalog entry from which it was spawned.</summary>
    public EnemyData? enemyData { get; set; }

    /// <summary>The entry that tells players its name.</summary>
    public EnemyData? KnownAs => enemyData ?? entry;

    /// <summary>Seeds the choice of its loot, so that a continued run finds the same things.</summary>
    public string LootObjectKey { get; private set; } = "";

    /// <summary>
    /// Summoned by another enemy, or back though it had fallen before the game was closed. Such enemies leave no loot.
    /// </summary>
    public bool isSummonedEnemy { get; set; }

    /// <summary>It was killed and has risen again to fight for the hero. Its second death brings no rewards.</summary>
    public bool IsDisciple { get; set; }

    /// <summary>The room isn't cleared while this enemy lives.</summary>
    public bool CountTowardsClear { get; set; } = true;

    public SpawnSource SpawnSource { get; set; }

    /// <summary>The secret room in which it hides; -1 for none.</summary>
    public int SecretPocketId { get; set; } = -1;

    public Grid? SpawnGrid { get; private set; }

    /// <summary>The cell on which it died.</summary>
    public Grid? DieGrid { get; protected set; }

    /// <summary>The cell on which it died, or else where its body is.</summary>
    public Vector2 PlaceOfDeath => DieGrid is { } cell ? PlaceOf(cell) : Object.Position;

    /// <summary>The body has gone back to the pool, or stays as a corpse.</summary>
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
        // Enemies that tests put together have no bar.
        Object.GetInChildren<HpBarBehaviour>()?.Initialize(HealthSystem);
        FitToFootprint(Collider);
        Collider.IsOn = true;
        Renderer.flashColor = new Color(1, 0, 0, 0.2f);
        return true;
    }

    /// <summary>
    /// Either the enemy goes back to the pool, or its room is only switched off for a while. In that case the same life
    /// continues later.
    /// </summary>
    protected override void Disabled()
    {
        // Reset first: otherwise cutting off a death attack would kill the enemy once more.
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
