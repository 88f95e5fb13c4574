/// <summary>What the save says of the stage in play: its floors, and a record for each room.</summary>
public sealed class SavedStage(StageManager stage)
{
    bool _isDirty;

    static ProgressSave Progress => SaveLoadDataManager.Instance.Progress;

    /// <summary>Brings the record of the stage as a whole in line with that definition.</summary>
    public LinearStageState EnsureRow(StageManager.LinearStageDefinition definition)
    {
        LinearStageState row = Progress.linearStageState ??= new();
        row.stageType = definition.stageType;
        row.stageOrderIndex = 0;
        SetFloors(row, definition.defaultFloorCount);
        if (row.stageSeed == 0)
            row.stageSeed = StageSeeds.Create();
        return row;
    }

    /// <summary>
    /// The layout that the save holds, or a new one. Records from before rooms knew their stage join it.
    /// </summary>
    public StageData Load(StageManager.LinearStageDefinition definition)
    {
        LinearStageState row = EnsureRow(definition);
        StageData layout = Progress.currentStageData is { roomSequence.Count: > 0 } saved
            ? Copy(saved)
            : Draw(definition, row.stageSeed);
        if (layout.stageSeed == 0)
            layout.stageSeed = StagePlan.DrawSeed(row.stageSeed);
        foreach (RoomMinimalSave room in Progress.rooms)
            if (room.stageSeed == 0 && room.stageNumber == layout.stageNumber)
                room.stageSeed = layout.stageSeed;
        return layout;
    }

    /// <summary>
    /// A new layout. The rooms of a special map are chosen together with it, so they are written into the save at once.
    /// </summary>
    public StageData Draw(StageManager.LinearStageDefinition definition, int seed)
    {
        if (!stage.TryGetSpecialMap(definition.stageType, out SpecialMapRegistry.Entry? map))
        {
            float chance = stage.IsClassicModeActive
                ? stage.challengeSecretCombatChance
                : definition.roomRules!.secretCombatChance; // A stage to be played has rules.
            return StagePlan.Draw(definition, seed, chance);
        }
        List<RoomPrefabEntry> chosen = SpecialMapRooms.Choose(map, stage.Squares.ForFloors);
        var layout = new StageData(1, chosen.ConvertAll(room => room.roomType), StagePlan.DrawSeed(seed));
        stage.Choices.Keep(Progress, layout, chosen);
        return layout;
    }

    /// <summary>The stage in play, and where the hero is there.</summary>
    public void Keep(StageData layout, StageManager.LinearStageDefinition definition)
    {
        if (stage.TryGetSpecialMap(definition.stageType, out _))
            SetFloors(EnsureRow(definition), stage.GetStageRoomCount(layout, definition));
        Progress.currentStage = definition.stageType;
        Progress.currentStageIndex = stage.NormalStages.IndexOf(definition.stageType) ?? -1;
        Progress.currentFloorInStage = stage.CurrentFloorIndex;
        Progress.currentStageData = Copy(layout);
        if (stage.IsClassicModeActive)
            stage.Segments.Follow(definition.stageType, stage.CurrentFloorIndex);
    }

    /// <summary>What the save remembers of a room begins with the first visit.</summary>
    public RoomMinimalSave EnsureRecord(Room room, StageData? layout)
    {
        int key = RoomSaveKeys.Of(room, Progress);
        if (Progress.rooms.Find(known => known.floorIndex == key) is { } record)
            return record;
        record = new()
        {
            floorIndex = key,
            type = room.roomType,
            stageNumber = layout?.stageNumber ?? 0,
            stageSeed = layout?.stageSeed ?? 0,
        };
        Progress.rooms.Add(record);
        MarkDirty();
        return record;
    }

    /// <summary>Many changes in a row make one save.</summary>
    public void MarkDirty() => _isDirty = true;

    public void Flush()
    {
        if (!_isDirty)
            return;
        _isDirty = false;
        stage.RequestSave(immediate: false);
    }

    /// <summary>
    /// The save could hold stages of several parts. All of ours have one, so both numbers are the same.
    /// </summary>
    static void SetFloors(LinearStageState row, int floors)
    {
        row.nodesPerStage = floors;
        row.defaultFloorsPerNode = floors;
    }

    static StageData Copy(StageData layout) => new(layout.stageNumber, [.. layout.roomSequence], layout.stageSeed);
}
