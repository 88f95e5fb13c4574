/// <summary>The name of an enemy that the player reads, by the key of its text.</summary>
public sealed class EnemyInfoEntry
{
    public required EnemyType enemyType;
    public required string displayName;
}
