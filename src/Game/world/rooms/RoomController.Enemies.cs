/// <summary>Which enemies belong to the room.</summary>
public partial class RoomController
{
    readonly List<Enemy> spawnedEnemies = [];
    int aliveEnemies;

    /// <summary>The last of those who count has fallen.</summary>
    public Action? onRoomCleared;

    public bool HasLivingEnemies => aliveEnemies >= 1 || pendingEnemySpawnReservations > 0;

    /// <summary>Also the dead ones.</summary>
    public IReadOnlyList<Enemy> SpawnedEnemies => spawnedEnemies;

    public int GetAliveEnemyCount() => aliveEnemies;

    /// <summary>Alive, and there to be aimed at.</summary>
    public static bool IsEnemyValidCombatTarget(Enemy? enemy) => enemy is { IsAlive: true, IsDie: false, Object.IsActive: true };

    public void RegisterSpawnedEnemy(Enemy? enemy, bool countTowardsClear)
    {
        if (enemy is null || spawnedEnemies.Contains(enemy)) return;
        spawnedEnemies.Add(enemy);
        enemy.CountTowardsClear = countTowardsClear;
        if (countTowardsClear) aliveEnemies++;
        enemy.RefreshKarmaScaling();
    }
}
