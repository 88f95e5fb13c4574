using Engine;

/// <summary>The boss of the room stands here.</summary>
public sealed class EnemyBossSpawner : Component;
