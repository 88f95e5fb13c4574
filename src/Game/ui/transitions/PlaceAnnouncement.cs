using Engine;

/// <summary>Shows where the hero is when he enters a room: the name of the region, and the floor.</summary>
public sealed class PlaceAnnouncement : Component
{
    const float UsualHoldSeconds = 1.5f,
        Seen = 0.01f;

    /// <summary>
    /// In a run the text lies higher, over the far wall, where no enemy stands. In the camp the next stage is named
    /// there.
    /// </summary>
    const float HigherInRun = 130;

    public required TA_AppearWaitDisappear textAnimatorController;
    public required LocationOrnament ornament;

    /// <summary>How long a line of <see cref="TellLine(string)"/> stays.</summary>
    public float locationTextHoldSeconds = 4;

    /// <summary>The place that is shown once the opening story has ended.</summary>
    (StageType Stage, string FloorLabel)? _waiting;

    bool _isBehindGift;

    public bool IsVisible => Line.IsActive && Group.alpha > Seen;

    SceneObject Line => textAnimatorController.Object;
    Group Group => Line.Need<Group>();

    /// <param name="holdSeconds">The usual time when it is negative.</param>
    public void Tell(StageType stageType, RoomType roomType, string floorLabel, float holdSeconds = -1)
    {
        // The tutorial has no name of its own: it is played in the prison.
        StageNames names = StageNames.Of(stageType == StageType.Tutorial ? StageType.Prison : stageType);
        Line.Need<Box>().Shift = new(0, stageType == StageType.Camp ? 0 : HigherInRun);
        Write(
            Read(StageNames.KeyOf(roomType) ?? names.Key, names.English),
            HasNoFloors(stageType) ? "" : floorLabel,
            holdSeconds < 0 ? UsualHoldSeconds : holdSeconds
        );
    }

    /// <summary>Shows the place that was held back while the opening story played.</summary>
    public void TellWaiting()
    {
        if (_waiting is not { } place)
            return;
        _waiting = null;
        Tell(place.Stage, RoomType.Empty, place.FloorLabel);
    }

    public void TellLine(string line) => Write(line, "", locationTextHoldSeconds);

    /// <param name="key">The key of a text. The fallback is shown when there is none.</param>
    public void TellLine(string? key, string? fallback) => TellLine(Read(key, fallback ?? ""));

    /// <summary>
    /// Hides the text while the popup of the daily gift is open. Its time goes on, so it may be over when that closes.
    /// </summary>
    public void HideBehindGift(bool isHidden)
    {
        _isBehindGift = isHidden;
        Group.alpha = !isHidden && textAnimatorController.IsPlaying ? 1 : 0;
    }

    public void Hide() => Line.IsOn = false;

    protected override void Created() => Line.IsOn = false;

    protected override void Enabled() => EventManager.Instance.OnRoomEnter += TellRoom;

    protected override void Disabled() => EventManager.Instance.OnRoomEnter -= TellRoom;

    void TellRoom(Room room)
    {
        if (GameManager.Instance.IsCharacterPracticeActive)
        {
            Write(Game.Of<Texts>().Get("practice.room"), "", UsualHoldSeconds);
            return;
        }
        StageType stage = SaveLoadDataManager.Instance.CurrentStage;
        string floor = FloorLabelOf(stage, room);
        if (Object.Need<FirstOpening>() is { IsPlaying: true } or { IsPending: true })
            _waiting = (stage, floor);
        else
            Tell(stage, room.roomType, floor);
    }

    static string FloorLabelOf(StageType stage, Room room)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (stage == StageType.StoneDaily || save.CurrentGameMode == GameModeType.StoneDaily)
            return MineMode.NameOf(HiddenMineLocalState.DisplayFloor);
        if (room.floor < 0 && save.CurrentFloorInStage < 0)
            return "";
        StageManager stages = StageManager.Instance;
        return Game.Of<Texts>()
            .Format("modes.floor", $"{stages.GetDisplayedCurrentFloor()} / {stages.GetDisplayedTotalFloors()}");
    }

    /// <summary>What is entered for keys has a level instead, which the HUD shows.</summary>
    static bool HasNoFloors(StageType stage) =>
        stage is StageType.Tutorial or StageType.Camp
        || StageManager.Instance.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map)
            && SpecialMode.Of(map.gameMode) is KeyMode;

    static string Read(string? key, string fallback) =>
        key is not null && Game.Of<Texts>().Find(key) is { Length: > 0 } known ? known : fallback;

    void Write(string region, string floorLabel, float holdSeconds)
    {
        Line.Place = int.MaxValue;
        textAnimatorController.Play(region, floorLabel, holdSeconds);
        ornament.Open(textAnimatorController.TypingSeconds + holdSeconds);
        if (_isBehindGift)
            Group.alpha = 0;
    }
}
