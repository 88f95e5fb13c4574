/// <summary>Corners of the room that must be found first.</summary>
public partial class RoomController
{
    readonly SecretPockets _pockets;

    /// <summary>A wall has fallen, and behind it lies a pocket that nobody knew.</summary>
    public Action? onSecretEntranceOpened;

    public bool IsInSecretZone(Grid? grid) => grid is not null && _pockets.Contains(grid.pos);

    public bool IsClosedSecretZone(Grid? grid) => grid is not null && _pockets.IsClosed(grid.pos);

    /// <summary>Of the room in play.</summary>
    public static bool IsGridInClosedSecretZone(Grid? grid) =>
        GameManager.Instance.CurrentRoom?.IsClosedSecretZone(grid) == true;

    /// <summary>Blessings may drop something there: it is free, and the hero can come to it.</summary>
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

    /// <summary>Alive, there, and not behind walls.</summary>
    public bool IsValidCombatTarget(Enemy? enemy) =>
        enemy is { IsAlive: true, IsDie: false, Object.IsActive: true } && _pockets.CanBeFought(enemy);

    /// <summary>For the room in play; without one for the room that it belongs to.</summary>
    public static bool IsEnemyValidCombatTarget(Enemy? enemy)
    {
        if (enemy is not { IsAlive: true, IsDie: false, Object.IsActive: true })
            return false;
        RoomController? room = GameManager.Instance.CurrentRoom is { IsAlive: true } played
            ? played
            : enemy.Object.GetInParents<RoomController>();
        return room?.IsValidCombatTarget(enemy) ?? enemy.SpawnSource != SpawnSource.SecretRoom;
    }
}
