/// <summary>One kind of enemy or boss, and where it may appear.</summary>
public sealed class EnemyData
{
    public required string enemyName;
    public required EnemyType enemyType;
    public required string prefab;
    public StageTypeWithFlag spawnableChapters;
    public LootTableID dropTableID;
    public BossBattleSettings bossBattleSettings = new();
}

/// <summary>How long a boss can be fought before it rages, and what it gains then.</summary>
public sealed class BossBattleSettings
{
    public float timeLimitSeconds;
    public float enrageAttackPercent;
    public float enrageMoveSpeedPercent;
    public float enrageAttackSpeedPercent;
}
