using Engine;

/// <summary>One kind of enemy or boss, and where it may appear.</summary>
[Folder("enemies/catalog", Many = true)]
public sealed class EnemyData : ContentRecord, IPoolableData, IChecked
{
    /// <summary>For us; players read that of its <see cref="EnemyInfoEntry"/>.</summary>
    public string enemyName = "";
    public required EnemyType enemyType;
    public required Template prefab;
    public StageTypeWithFlag spawnableChapters;
    public LootTableID dropTableID;
    /// <summary>Only bosses have them.</summary>
    public BossBattleSettings? bossBattleSettings;

    public int PoolID => (int)enemyType;
    public Template? PoolPrefab => prefab;

    public void Check(ContentCheck check)
    {
        if (prefab.Get<Enemy>() is not { } enemy) check.Mistake($"{prefab} has no Enemy", nameof(prefab));
        else if (enemy.enemyType != enemyType) check.Mistake($"{prefab} is a {enemy.enemyType} and not a {enemyType}", nameof(prefab));
    }
}

/// <summary>How long a boss can be fought before it rages, and what it gains then.</summary>
public sealed class BossBattleSettings
{
    public float timeLimitSeconds;
    public float enrageAttackPercent;
    public float enrageMoveSpeedPercent;
    public float enrageAttackSpeedPercent;
}
