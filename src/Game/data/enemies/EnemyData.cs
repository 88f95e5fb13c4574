using Engine;

/// <summary>
/// One kind of enemy or boss, and where it may appear. It is written in the enemy's template, as the "entry" of its
/// <see cref="Enemy"/>.
/// </summary>
[Folder("enemies")]
public sealed class EnemyData : ContentRecord, IPoolableData
{
    public required EnemyType enemyType;
    public required Template prefab;
    public required TextRecord displayName;
    public StageTypeWithFlag spawnableChapters;

    /// <summary>In a player's first runs it appears only from this floor on.</summary>
    public int newcomersFromFloor = 1;
    public LootTableID dropTableID;

    /// <summary>Every boss has these settings, and nobody else.</summary>
    public BossBattleSettings? bossBattleSettings;

    /// <summary>The name for developers. Players read <see cref="displayName"/>.</summary>
    public string enemyName => Name;
    public int PoolID => (int)enemyType;
    public Template? PoolPrefab => prefab;
}

/// <summary>How long a boss can be fought before it rages, and what it gains then.</summary>
public sealed class BossBattleSettings
{
    public float timeLimitSeconds;
    public float enrageAttackPercent;
    public float enrageMoveSpeedPercent;
    public float enrageAttackSpeedPercent;
}
