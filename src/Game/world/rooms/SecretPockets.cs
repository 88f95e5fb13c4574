using Engine;

/// <summary>
/// The secret corners of a room: closed off by breakable walls, each with a golden elevator. Until the hero breaks one
/// of the walls, nothing is dropped there and the enemies inside can't be attacked.
/// </summary>
sealed class SecretPockets(RoomController room)
{
    readonly List<Pocket> _pockets = [];

    /// <summary>The walls that open a pocket, and what listens to them.</summary>
    readonly List<(Wall Wall, Action Broken)> _entrances = [];

    bool _isAnyOpen;

    /// <summary>
    /// Called once the whole room is built. A pocket that was found stays open when the hero leaves the room.
    /// </summary>
    public void Find()
    {
        Forget();
        foreach (Portal portal in room.portals)
            if (portal is { Type: PortalType.ToSpecificFloor, ThisGrid: { } cell } && PocketAt(cell.pos) is null)
                _pockets.Add(Grow(cell));
        foreach (Pocket pocket in _pockets)
            WatchWallsOf(pocket);
    }

    public void Forget()
    {
        foreach ((Wall wall, Action broken) in _entrances)
            wall.Broken -= broken;
        _entrances.Clear();
        _pockets.Clear();
        _isAnyOpen = false;
    }

    public bool Contains(Vector2Int cell) => PocketAt(cell) is not null;

    public bool IsClosed(Vector2Int cell) => PocketAt(cell) is { IsOpen: false };

    /// <summary>Remembers that an enemy began in a pocket. He belongs to it wherever he goes.</summary>
    public void Adopt(Enemy enemy)
    {
        if (PocketAround(enemy) is not { } here)
            return;
        enemy.SpawnSource = SpawnSource.SecretRoom;
        enemy.SecretPocketId = _pockets.IndexOf(here);
    }

    /// <summary>False while the enemy is in a closed pocket, or belongs to one.</summary>
    public bool CanBeFought(Enemy enemy)
    {
        if (PocketAround(enemy) is { } here)
            return here.IsOpen;
        if (enemy.SecretPocketId >= 0 && enemy.SecretPocketId < _pockets.Count)
            return _pockets[enemy.SecretPocketId].IsOpen;
        return enemy.SpawnSource != SpawnSource.SecretRoom || _isAnyOpen;
    }

    Pocket? PocketAround(Enemy enemy) =>
        PocketAt(
            (enemy.ThisGrid ?? enemy.SpawnGrid)?.pos ?? RoomRngKeyUtility.ToGridPos(new(enemy.Object.Position, 0))
        );

    Pocket? PocketAt(Vector2Int cell)
    {
        foreach (Pocket pocket in _pockets)
            if (pocket.Cells.Contains(cell))
                return pocket;
        return null;
    }

    /// <summary>A pocket spreads from its elevator over all that can be walked on, up to the walls.</summary>
    Pocket Grow(Grid elevator)
    {
        var pocket = new Pocket();
        pocket.Cells.Add(elevator.pos);
        for (var next = new Queue<Vector2Int>([elevator.pos]); next.TryDequeue(out Vector2Int cell); )
            foreach (Vector2Int side in Grid.Sides)
                if (
                    CellAt(cell + side) is { IsWalkable: true, GridEntity: not Wall } beside
                    && !Contains(beside.pos)
                    && !Wall.WasBroken(room, beside.pos)
                    && pocket.Cells.Add(beside.pos)
                )
                    next.Enqueue(beside.pos);
        return pocket;
    }

    /// <summary>
    /// Whether breaking a wall on this cell connects a pocket with the open room, and not only with another pocket.
    /// </summary>
    bool IsEntrance(Grid cell)
    {
        foreach (Vector2Int side in Grid.Sides)
            if (CellAt(cell.pos + side) is { IsWalkable: true } beside && !Contains(beside.pos))
                return true;
        return false;
    }

    void WatchWallsOf(Pocket pocket)
    {
        foreach (Vector2Int cell in pocket.Cells)
        foreach (Vector2Int side in Grid.Sides)
        {
            if (CellAt(cell + side) is not { } beside || !IsEntrance(beside))
                continue;
            if (beside.GridEntity is Wall wall)
                Watch(wall, pocket);
            // This pocket was found before the game was closed.
            else if (Wall.WasBroken(room, beside.pos))
                pocket.IsOpen = _isAnyOpen = true;
        }
    }

    void Watch(Wall wall, Pocket pocket)
    {
        // A wall in a bend lies beside two cells of its pocket.
        if (_entrances.Exists(known => known.Wall == wall))
            return;
        void Broken() => Open(pocket);
        wall.Broken += Broken;
        _entrances.Add((wall, Broken));
    }

    void Open(Pocket pocket)
    {
        if (pocket.IsOpen)
            return;
        pocket.IsOpen = _isAnyOpen = true;
        room.onSecretEntranceOpened.Tell("room", room);
        EventManager.Instance.BroadcastSecretRoomEntered();
    }

    Grid? CellAt(Vector2Int at) => GridRepository.Instance.GetGridAt(room.roomData.GridContext, at);

    sealed class Pocket
    {
        public HashSet<Vector2Int> Cells { get; } = [];
        public bool IsOpen { get; set; }
    }
}
