using Engine;

/// <summary>
/// Puts into the room what its plan names, and gives it its look. Chance decides the same things each time that this
/// run builds the room.
/// </summary>
sealed class RoomContents(RoomController room)
{
    readonly HiddenThings _hidden = new(room);
    bool _hasAltar,
        _isDressed;

    /// <summary>
    /// Puts onto each cell what the plan names. Foes come with the hero, and hidden things once all places are known.
    /// </summary>
    public void Lay(RoomPlan plan)
    {
        Room data = room.roomData;
        _hasAltar = false;
        _isDressed = false;
        int floor = data.roomType is RoomType.CombatNoSecret or RoomType.CombatWithSecret
            ? data.floor + 1
            : int.MaxValue;
        for (int y = 0; y < plan.Rows; y++)
        for (int x = 0; x < plan.Columns; x++)
            if (
                GridRepository.Instance.GetGridAt(data.GridContext, data.gridPosition + new Vector2Int(x, y)) is
                { } cell
            )
                foreach (Template tile in plan.TilesAt(x, y, floor))
                    TileResolver.CreateObjectFromTile(tile, cell, room);
    }

    /// <summary>Notes a place where something may be hidden.</summary>
    public void Hide(SecretRoomObjectSpawner spawner, Grid cell) => _hidden.Add(spawner, cell);

    public void FillHidden() => _hidden.Spawn();

    /// <summary>Decided once in a run. A room never has two altars.</summary>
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
    /// Gives the room its look when the hero comes. Most rooms wait for him for a long time, some for ever.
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
