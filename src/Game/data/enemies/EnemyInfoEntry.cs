using Engine;

/// <summary>The name of an enemy that the player reads.</summary>
public sealed class EnemyInfoEntry
{
    public required EnemyType enemyType;
    public required TextRecord displayName;
}
