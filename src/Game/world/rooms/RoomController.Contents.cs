using System.Numerics;

/// <summary>
/// Gives others access to the enemies and things of the room. Most members only lead to the small class that has them.
/// </summary>
public partial class RoomController
{
    // Enemies.

    public bool HasLivingEnemies => _foes.Alive >= 1 || _foes.IsAwaiting;

    /// <summary>All enemies that came into the room, including the dead ones.</summary>
    public IReadOnlyList<Enemy> SpawnedEnemies => _foes.Spawned;

    public int GetAliveEnemyCount() => _foes.Alive;

    /// <param name="countTowardsClear">The room isn't clear as long as this enemy lives.</param>
    public void RegisterSpawnedEnemy(Enemy? enemy, bool countTowardsClear)
    {
        if (enemy is null)
            return;
        enemy.RefreshKarmaScaling();
        FoeChoice.ForceElite(enemy, this);
        enemy.CountTowardsClear = countTowardsClear;
        _pockets.Adopt(enemy);
        _foes.Add(enemy);
    }

    /// <summary>
    /// Announces enemies. The room isn't clear while it waits for them. Null when the count is below 1.
    /// </summary>
    public EnemySpawnReservation? ReserveEnemySpawns(
        int expectedCount,
        bool allowForceClear,
        string? sourceTag = null
    ) => _foes.Reserve(expectedCount, allowForceClear, sourceTag);

    /// <summary>The announced enemies have come, or never will. A second call does nothing.</summary>
    public void CompleteSpawnReservation(EnemySpawnReservation? reservation) => _foes.Complete(reservation);

    public void RefreshEnemyKarmaScaling()
    {
        foreach (Enemy enemy in _foes.Spawned)
            enemy.RefreshKarmaScaling();
    }

    /// <summary>For developers. False when there is no place for it.</summary>
    public bool SpawnEnemyAtRandom(EnemyType type)
    {
        Enemy? enemy = FoeChoice.MakeAnywhere(type, this);
        RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        return enemy is not null;
    }

    /// <summary>For developers.</summary>
    public void KillAllEnemies()
    {
        foreach (Enemy enemy in _foes.Spawned.ToArray())
            if (enemy is { IsAlive: true, IsDie: false })
                enemy.HealthSystem.TakeDamage(new DamageInfo { DamageAmount = DamageInfo.Deadly });
    }

    /// <summary>Whether the enemy is alive, in play, and not in a secret pocket that is still closed.</summary>
    public bool IsValidCombatTarget(Enemy? enemy) =>
        enemy is { IsAlive: true, IsDie: false, Object.IsActive: true } && _pockets.CanBeFought(enemy);

    /// <summary>
    /// As <see cref="IsValidCombatTarget"/> of the room in play, or if there is none, of the enemy's own room.
    /// </summary>
    public static bool IsEnemyValidCombatTarget(Enemy? enemy)
    {
        if (enemy is not { IsAlive: true, IsDie: false, Object.IsActive: true })
            return false;
        RoomController? room = GameManager.Instance.CurrentRoom is { IsAlive: true } played
            ? played
            : enemy.Object.GetInParents<RoomController>();
        return room?._pockets.CanBeFought(enemy) ?? enemy.SpawnSource != SpawnSource.SecretRoom;
    }

    // The hero.

    /// <summary>Null when the room has fewer places for heroes.</summary>
    public CharacterSpawnData? GetPlayerSpawnData(int playerIndex) =>
        playerIndex < PlayerSpawnDatas.Count ? PlayerSpawnDatas[playerIndex] : null;

    /// <summary>
    /// Where the next hero of a raid's party begins: the cell on which the last one stood when the boss appeared.
    /// </summary>
    public bool TryGetBorderBlockadePartyRespawnPosition(out Vector3 spawnPosition)
    {
        spawnPosition = default;
        if (Type != RoomType.BorderBlockade || _heldBack.PartyStart is not { IsWalkable: true } start)
            return false;
        spawnPosition = start.vector3Pos;
        return true;
    }

    // Things. They are removed together with the room.

    public void RegisterGridTile(GridTile? tile)
    {
        if (tile is not null)
            _things.Tiles.Add(tile);
    }

    public void RegisterGridCover(GridCover? cover)
    {
        if (cover is not null)
            _things.Add(cover);
    }

    public void UnregisterGridCover(GridCover? cover)
    {
        if (cover is not null)
            _things.Remove(cover);
    }

    public void RegisterGridFeature(GridFeature? feature)
    {
        if (feature is not null)
            _things.Features.Add(feature);
    }

    public void UnregisterGridFeature(GridFeature? feature)
    {
        if (feature is not null)
            _things.Features.Remove(feature);
    }

    /// <summary>Items that were dropped and not picked up yet.</summary>
    public IReadOnlyList<ItemEntity> SpawnedTrackedItems => _things.Items;

    public void RegisterSpawnedItem(ItemEntity? item) => RegisterGridCover(item);

    public void UnregisterSpawnedItem(ItemEntity? item) => UnregisterGridCover(item);

    public bool IsObjectConsumed(string objectKey) => Records.IsObjectConsumed(objectKey);

    public void MarkObjectConsumed(string objectKey, bool persistImmediately) =>
        Records.MarkObjectConsumed(objectKey, persistImmediately);

    public bool ShouldSpawnAlterSpawner(float spawnChance) => _contents.RollAltar(spawnChance);

    /// <summary>Remembers a place where something may be hidden once the hero enters.</summary>
    internal void Hide(SecretRoomObjectSpawner spawner, Grid cell) => _contents.Hide(spawner, cell);

    // Cells, and the secret pockets of the room.

    public List<GridTile> GetWalkableGridTiles() =>
        [.. _things.Tiles.Where(tile => tile is { IsAlive: true, IsWalkable: true })];

    public bool IsInSecretZone(Grid? grid) => grid is not null && _pockets.Contains(grid.pos);

    public bool IsClosedSecretZone(Grid? grid) => grid is not null && _pockets.IsClosed(grid.pos);

    /// <summary>Whether the cell is in a closed secret pocket of the room in play.</summary>
    public static bool IsGridInClosedSecretZone(Grid? grid) =>
        GameManager.Instance.CurrentRoom?.IsClosedSecretZone(grid) == true;

    /// <summary>Whether a blessing may place something there: the cell is free, and not in a closed pocket.</summary>
    public bool IsBlessingSpawnGrid(Grid? grid) =>
        grid is { IsFree: true, ImpossibleSpawn: false } && !IsClosedSecretZone(grid);

    public List<Grid> GetBlessingSpawnGrids()
    {
        List<Grid> free = [];
        foreach (GridTile tile in _things.Tiles)
            if (tile is { IsAlive: true, ThisGrid: { } cell } && IsBlessingSpawnGrid(cell))
                free.Add(cell);
        return free;
    }
}
