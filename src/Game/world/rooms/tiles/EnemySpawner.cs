using Engine;

/// <summary>One of the enemies of the stage stands here.</summary>
public sealed class EnemySpawner : Component;
