using Engine;

/// <summary>
/// Which layout each room of the stage has. The save keeps it, so a run that goes on finds the same rooms, also when
/// others were added to the game since.
/// </summary>
public sealed class RoomChoices(StageManager stage)
{
    static RoomDatabase Rooms => DataManager.Instance.RoomDB;

    /// <summary>
    /// Drops what belongs to another stage, and gives each floor its record. A floor of another kind than before
    /// forgets its layout.
    /// </summary>
    public void Merge(ProgressSave progress, StageData layout)
    {
        List<RoomMinimalSave> records = progress.rooms;
        var floors = new Dictionary<int, RoomType>();
        for (int floor = 0; floor < layout.roomSequence.Count; floor++)
            floors[StageManager.GetStableRoomSaveKeyForLinearFloor(floor, progress)] = layout.roomSequence[floor];
        records.RemoveAll(record =>
            !StageManager.IsSecretRoomSaveKey(record.floorIndex) && !floors.ContainsKey(record.floorIndex)
            || record.stageSeed != 0 && record.stageSeed != layout.stageSeed
        );
        foreach ((int key, RoomType type) in floors)
        {
            RoomMinimalSave? record = records.Find(known => known.floorIndex == key);
            if (record is null)
            {
                record = new() { floorIndex = key, type = type };
                records.Add(record);
            }
            else if (record.type != type || record.stageSeed != layout.stageSeed)
            {
                record.type = type;
                Forget(record);
            }
            record.stageNumber = layout.stageNumber;
            record.stageSeed = layout.stageSeed;
        }
    }

    /// <summary>
    /// Does the same as <see cref="Merge"/>, and keeps layouts that were chosen together for the whole stage.
    /// </summary>
    public void Keep(ProgressSave progress, StageData layout, List<RoomPrefabEntry> chosen)
    {
        Merge(progress, layout);
        for (int floor = 0; floor < chosen.Count; floor++)
        {
            int key = StageManager.GetStableRoomSaveKeyForLinearFloor(floor, progress);
            Write(progress.rooms.First(known => known.floorIndex == key), chosen[floor]);
        }
    }

    /// <summary>
    /// Chooses the layout of a room: the saved one, or else one drawn by the chance of this run and room. Null when the
    /// game has none. A fight that should hide a secret room becomes one without if only that has a layout: then the
    /// room's kind changes.
    /// </summary>
    /// <param name="room">A room of the run. Those of the camp are chosen by <see cref="ChooseFreely"/>.</param>
    public RoomPrefabEntry? Choose(Room room)
    {
        StageType type = stage.GetActiveStageType();
        RoomMinimalSave record = stage.EnsureRecord(room);
        if (room.floor >= 0 && stage.TryGetSpecialMap(type, out SpecialMapRegistry.Entry? map))
            return ChooseFrom(map, room, record);
        WarnIfMissing(room.roomType, type, "InstantiateFromSaveOrRandom");
        if (Saved(record, room.roomType) is { } saved)
        {
            if (saved.roomType == room.roomType)
                return Take(room, record, saved);
            Forget(record);
        }
        if (Draw(room, type, room.roomType, "prefab_pick") is { } drawn)
            return Take(room, record, drawn);
        if (
            room.roomType == RoomType.CombatWithSecret
            && Draw(room, type, RoomType.CombatNoSecret, "prefab_pick_fallback") is { } plain
        )
        {
            Log.Warning(
                $"[RoomVisual] CombatWithSecret prefab missing; fallback to CombatNoSecret. activeStage={type}, "
                    + $"roomKey={StageManager.GetStableRoomSaveKey(room)}, fallbackPrefab={plain.PrefabNameForSave}"
            );
            room.roomType = RoomType.CombatNoSecret;
            return Take(room, record, plain);
        }
        Log.Warning(
            $"[RoomVisual] InstantiateFromSaveOrRandom failed: no prefab. roomType={room.roomType}, "
                + $"activeStage={type}, roomKey={StageManager.GetStableRoomSaveKey(room)}"
        );
        return null;
    }

    /// <summary>Chooses a layout for a room that no run remembers. The next time it may be another one.</summary>
    /// <param name="wanted">The number of its layout; null for any.</param>
    public static RoomPrefabEntry? ChooseFreely(RoomType type, StageType look, int? wanted)
    {
        int number = wanted ?? -1; // The database takes -1 for any.
        WarnIfMissing(type, look, "InstantiateEphemeral", number);
        if (Rooms.GetRandomRoomEntry(look, type, number) is { } drawn)
            return drawn;
        Log.Warning(
            $"[RoomVisual] InstantiateEphemeral failed: no prefab. roomType={type}, visualStage={look}, "
                + $"variant={number}"
        );
        return null;
    }

    /// <summary>Drops the layout, with all that was decided for it.</summary>
    public void Forget(RoomMinimalSave record)
    {
        record.prefabName = "";
        record.prefabRoomNumber = 0;
        record.prefabStageCode = 0;
        record.altarSpawnCommitted = false;
        record.altarSpawned = false;
        stage.MarkProgressRoomLayoutDirty();
    }

    RoomPrefabEntry? ChooseFrom(SpecialMapRegistry.Entry map, Room room, RoomMinimalSave record)
    {
        if (room.roomType == map.roomType && map.ResolveSavedRoomEntry(record) is { } known)
            return Take(room, record, known);
        Log.Error(
            $"[SpecialMap] Cannot resolve room for {map.key}: floor={room.floor}, roomType={room.roomType}, "
                + $"savedPrefab={record.prefabName}."
        );
        return null;
    }

    RoomPrefabEntry Take(Room room, RoomMinimalSave record, RoomPrefabEntry entry)
    {
        record.type = room.roomType;
        Write(record, entry);
        return entry;
    }

    void Write(RoomMinimalSave record, RoomPrefabEntry entry)
    {
        if (
            (record.prefabName, record.prefabRoomNumber, record.prefabStageCode)
            == (entry.PrefabNameForSave, entry.roomNumber, entry.stageCode)
        )
            return;
        record.prefabName = entry.PrefabNameForSave;
        record.prefabRoomNumber = entry.roomNumber;
        record.prefabStageCode = entry.stageCode;
        stage.MarkProgressRoomLayoutDirty();
    }

    static RoomPrefabEntry? Saved(RoomMinimalSave record, RoomType type) =>
        Rooms.GetEntryByPrefabName(record.prefabName)
        ?? (
            record.type == type
                ? Rooms.GetEntryBySignature(type, record.prefabRoomNumber, record.prefabStageCode)
                : null
        );

    /// <summary>
    /// Among those that the hero hasn't met in this run, as long as there are any, and of them those that he hasn't met
    /// for longest.
    /// </summary>
    static RoomPrefabEntry? Draw(Room room, StageType stageType, RoomType type, string category) =>
        Rooms.GetRandomRoomEntry(
            stageType,
            type,
            generator: RoomRngKeyUtility.CreateDeterministicRoomRandom(room, category),
            known: [.. SaveLoadDataManager.Instance.Progress.rooms.Select(record => record.prefabName)],
            seen: RoomRounds.Known(RoomRounds.KindOf(type, stageType)),
            isWanted: FirstBargains.IsDueIn(room) is { } isDue ? entry => FirstBargains.Has(entry) == isDue : null
        );

    /// <summary>Rooms beside the floors are easily forgotten when a stage is new.</summary>
    static void WarnIfMissing(RoomType type, StageType look, string source, int number = -1)
    {
        if (type != RoomType.KarmaShop && !Room.IsKindBesideFloors(type))
            return;
        if (!Rooms.HasExactStageEntry(look, type, number) && !Rooms.HasExactStageEntry(StageType.None, type, number))
            Log.Warning(
                $"[RoomVisual] {source} room prefab missing. roomType={type}, visualStage={look}, variant={number}"
            );
        var missing = new List<ThemedObjectType>();
        DataManager.Instance.TileThemeDB.GetMissingObjectTypes(look, type, missing);
        if (missing.Count > 0)
            Log.Warning(
                $"[RoomVisual] {source} tile theme has missing side-room entries. roomType={type}, "
                    + $"visualStage={look}, missing={string.Join(", ", missing)}"
            );
    }
}
