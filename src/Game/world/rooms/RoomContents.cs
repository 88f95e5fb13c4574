using Engine;

/// <summary>
/// Places in the room what its plan names, and gives the room its look. Random choices come out the same each time that
/// one run builds the room.
/// </summary>
sealed class RoomContents(RoomController room)
{
    readonly HiddenThings _hidden = new(room);
    bool _hasAltar,
        _isDressed;

    /// <summary>
    /// Places on each cell what the plan names. Only enemies and hidden things come later, when the hero enters.
    /// </summary>
    public void Lay(RoomPlan plan)
    {
        Room data = room.roomData;
        _hasAltar = false;
        _isDressed = false;
        // Only in common fights do some things wait for a later floor. Elsewhere everything is there.
        int floor = data.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret
            ? data.floor + 1
            : int.MaxValue;
        StageManager stage = StageManager.Instance;
        int floorOfFoes = Math.Max(floor, stage.GetStageSetting(stage.GetActiveStageType())?.foesAsOnFloor ?? 0);
        for (int y = 0; y < plan.Rows; y++)
        for (int x = 0; x < plan.Columns; x++)
            if (
                GridRepository.Instance.GetGridAt(data.GridContext, data.gridPosition + new Vector2Int(x, y)) is
                { } cell
            )
                foreach (Template tile in plan.TilesAt(x, y, floor, floorOfFoes))
                    TileResolver.CreateObjectFromTile(tile, cell, room);
    }

    /// <summary>Remembers a place where something may be hidden.</summary>
    public void Hide(SecretRoomObjectSpawner spawner, Grid cell) => _hidden.Add(spawner, cell);

    /// <summary>Hides something in one of those places, unless that was done before.</summary>
    public void FillHidden() => _hidden.Spawn();

    /// <summary>Whether the room gets an altar, which is decided once in a run. It never gets a second one.</summary>
    public bool RollAltar(float chance)
    {
        if (_hasAltar)
            return false;
        GameModeType mode = SaveLoadDataManager.Instance.CurrentGameMode;
        float? ofMode = StageManager.Instance.eventModeLevelTables.Find(table => table.mode == mode)?.altarChance;
        IChance roll = RoomRngKeyUtility.CreateDeterministicRoomRandom(room.roomData, "altar_roll");
        _hasAltar = room.Records.CommitAltar(roll.NextDouble() <= (ofMode ?? chance));
        return _hasAltar;
    }

    /// <summary>
    /// Gives the room its look. This happens only when the hero enters, since he never comes into some rooms.
    /// </summary>
    public void Dress()
    {
        if (
            _isDressed
            || room.Object.Get<RoomPlan>() is not { } plan
            || room.roomLight2D?.Need<RoomLook>() is not { } look
        )
            return;
        RoomDress.Put(look, plan, room);
        _isDressed = true;
    }
}
