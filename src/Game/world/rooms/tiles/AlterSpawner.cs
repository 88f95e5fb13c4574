using Engine;

/// <summary>An altar may stand here. A room never has two.</summary>
public sealed class AlterSpawner : Component
{
    public Template? alterPrefab;
    public float spawnChance = 0.7f;
}
