using Engine;

/// <summary>The themes of all rooms. Of two for the same stage or the same kind of room the first counts.</summary>
public sealed class TileThemeDatabase
{
    readonly List<StageTheme> _stageThemes = [];
    readonly Dictionary<RoomType, RoomTheme> _roomThemes = [];

    public TileThemeDatabase(IEnumerable<ThemeBase> themes)
    {
        foreach (ThemeBase theme in themes)
            if (theme is StageTheme ofStages)
                _stageThemes.Add(ofStages);
            else if (theme is RoomTheme { roomType: not RoomType.Empty } ofRooms)
                _roomThemes.TryAdd(ofRooms.roomType, ofRooms);
    }

    /// <param name="stage">One stage only.</param>
    public Template? GetUniquePrefab(
        StageTypeWithFlag stage,
        RoomType roomType,
        ThemedObjectType objectType,
        IChance? chance = null
    ) =>
        _roomThemes.GetValueOrDefault(roomType)?.GetPrefab(objectType, chance)
        ?? _stageThemes.Find(theme => (theme.stages & stage) != 0)?.GetPrefab(objectType, chance);

    /// <summary>The look that belongs to such a room as a whole.</summary>
    public PlaceLook? GetPlace(StageType stage, RoomType roomType) =>
        _roomThemes.GetValueOrDefault(roomType)?.place
        ?? _stageThemes.Find(theme => (theme.stages & StageTypeConverter.StageTypeToFlag(stage)) != 0)?.place;

    /// <summary>Lists the pieces for which no theme has a template.</summary>
    public void GetMissingObjectTypes(StageType stage, RoomType roomType, List<ThemedObjectType> buffer)
    {
        buffer.Clear();
        StageTypeWithFlag flag = StageTypeConverter.StageTypeToFlag(stage);
        foreach (ThemedObjectType piece in Enum.GetValues<ThemedObjectType>())
            if (GetUniquePrefab(flag, roomType, piece) is null)
                buffer.Add(piece);
    }
}
