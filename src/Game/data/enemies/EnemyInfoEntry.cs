using Engine;

/// <summary>The name of an enemy that the player reads.</summary>
[Folder("enemies/names", Many = true)]
public sealed class EnemyInfoEntry : ContentRecord
{
    public required EnemyType enemyType;
    public required TextRecord displayName;
}
