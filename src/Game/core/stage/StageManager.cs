using System.Diagnostics.CodeAnalysis;

/// <summary>
/// Knows the rooms of the stage in play: the camp's, those of a run, one for each floor, and those beside the floors.
/// The game's state alone decides whether the camp or the run is asked. Where rooms lie and how many floors there are
/// stands in files of its own.
/// </summary>
public partial class StageManager : Singleton<StageManager>
{
    /// <summary>Special maps by their stage and mode.</summary>
    public SpecialMapRegistry? specialMapRegistry;

    /// <summary>Off, requests to save write nothing.</summary>
    public bool autoSaveProgress = true;

    readonly List<Room> _campRooms = [],
        _runRooms = [];
    StageData? _campStageData,
        _runStageData;
    bool _progressRoomLayoutDirty;

    public bool IsInCampMode =>
        GameManager.Instance.CurrentState is GameManager.GameState.Camp or GameManager.GameState.KarmaShop;

    public GameModeType ActiveGameMode => SaveLoadDataManager.Instance.CurrentGameMode;
    public bool IsClassicModeActive => ActiveGameMode == GameModeType.Classic;

    /// <summary>Any run but an ordinary one.</summary>
    public bool IsCurrentStageEvent =>
        ActiveGameMode != GameModeType.Normal || StageTypeConverter.IsEventStage(GetActiveStageType());

    public StageData? ActiveStageData => IsInCampMode ? _campStageData : _runStageData;
    public StageData? CurrentStageData => ActiveStageData;

    /// <summary>From 0 on.</summary>
    public int CurrentFloorIndex { get; private set; }

    public IReadOnlyList<Room> ExtraRooms => SideRooms.All;

    public StageType GetActiveStageType() => SaveLoadDataManager.Instance.CurrentStage;

    /// <summary>Null when there is no such floor.</summary>
    public Room? GetRoom(int index) => At(IsInCampMode ? _campRooms : _runRooms, index);

    /// <summary>0 is the karma shop, 1 the lobby.</summary>
    public Room? GetCampRoomAtIndex(int index) => At(_campRooms, index);

    public Room? GetSecretRoom(RoomType type) => SideRooms.Find(type);

    /// <summary>The room beside the floors that the save says is waiting.</summary>
    public Room? GetPreparedSpecialRoom() =>
        SaveLoadDataManager.Instance.ActiveRun.progress.preparedSecretRoomType is { } type and not RoomType.Empty
            ? GetSecretRoom(type)
            : null;

    public bool TryGetSpecialMap(StageType stageType, [NotNullWhen(true)] out SpecialMapRegistry.Entry? entry)
    {
        entry = null;
        return specialMapRegistry?.TryGet(stageType, out entry) == true;
    }

    /// <param name="immediate">Now; otherwise soon, together with what else changes until then.</param>
    public void RequestSave(bool immediate)
    {
        if (autoSaveProgress)
            SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate);
    }

    /// <summary>What the save says of the rooms has changed. Many changes in a row make one save.</summary>
    public void MarkProgressRoomLayoutDirty() => _progressRoomLayoutDirty = true;

    public void FlushProgressRoomLayoutIfDirty()
    {
        if (!_progressRoomLayoutDirty)
            return;
        _progressRoomLayoutDirty = false;
        RequestSave(immediate: false);
    }

    static Room? At(List<Room> rooms, int index) => index >= 0 && index < rooms.Count ? rooms[index] : null;
}
