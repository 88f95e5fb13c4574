/*
 * Announces a region and floor in a text group that lies over the game. Entering a room leads
 * through HandleRoomEnter, which builds the floor label and either announces the place at once or,
 * while the first opening plays or is pending, keeps it until FlushPendingStageAnnounce. Places
 * and free lines alike end in PlayStageLocationText, which switches the group on, opens its
 * ornament and starts the animator. The daily gift popup hides the group by its alpha alone, so a
 * text that starts meanwhile runs unseen.
 */
using Engine;

/// <summary>Says where the hero is when a room is entered: the region, and how far down.</summary>
public partial class TransitionCanvasManager
{
    const float UsualHoldSeconds = 1.5f;

    /// <summary>
    /// In a run it stands over the far wall, where nobody waits. In the camp the next stage is named there.
    /// </summary>
    const float HigherInRun = 130;

    public required TA_AppearWaitDisappear textAnimatorController;

    /// <summary>For a line that is no place of a run.</summary>
    public float locationTextHoldSeconds = 4;

    /// <summary>
    /// Filled by FindTextGroup on first success and kept from then on.
    /// </summary>
    SceneObject? _textGroupTransform;
    bool _locationTextGroupCanvasHiddenForDailyGift,
        _hasPendingStageAnnounce;
    float _locationTextGroupCanvasAlphaBackup = 1;
    StageType _pendingStageType;
    string _pendingFloorLabel = "";

    /// <summary>
    /// A group without a Group component has no alpha to test and counts as visible while it is
    /// active.
    /// </summary>
    public bool IsStageAnnouncementVisible =>
        FindTextGroup() is { IsActive: true } group && group.Get<Group>() is not { alpha: <= Seen };

    public void AnnounceStageLocation(StageType stageType, string floorLabel, float holdSeconds = -1) =>
        AnnounceStageLocation(stageType, RoomType.Empty, floorLabel, holdSeconds);

    /// <param name="holdSeconds">The usual time when it is negative.</param>
    public void AnnounceStageLocation(StageType stageType, RoomType roomType, string floorLabel, float holdSeconds = -1)
    {
        // The first lesson is held in the dungeon.
        (string? key, string name) = StageNames.Of(stageType == StageType.Tutorial ? StageType.Prison : stageType);
        // The key of a special room wins over that of the stage, but the fallback name stays the
        // stage's.
        key = StageNames.KeyOf(roomType) ?? key;
        if (key is not null && Game.Of<Texts>().Find(key) is { Length: > 0 } known)
            name = known;
        // Set on each announcement, because the box keeps its shift: a camp entered after a run
        // has to go back to 0.
        FindTextGroup()?.Get<Box>()?.Shift = new(0, stageType == StageType.Camp ? 0 : HigherInRun);
        PlayStageLocationText(
            name,
            ShouldHideFloorLabelForStage(stageType) ? "" : floorLabel,
            holdSeconds < 0 ? UsualHoldSeconds : holdSeconds
        );
    }

    /// <summary>Shows what was held back while the opening played.</summary>
    public void FlushPendingStageAnnounce()
    {
        if (!_hasPendingStageAnnounce)
            return;
        // Cleared first, so a second call shows nothing. Only the latest place is kept, and
        // without its room type, so the stage's own name is shown.
        _hasPendingStageAnnounce = false;
        AnnounceStageLocation(_pendingStageType, _pendingFloorLabel);
    }

    public void ShowTransitionText(string locationName, Action? onComplete)
    {
        PlayStageLocationText(locationName, "", locationTextHoldSeconds);
        Tell(onComplete);
    }

    /// <param name="key">Of a text; without one the fallback is shown.</param>
    public void ShowTransitionText(string? key, string? fallback, Action? onComplete)
    {
        PlayStageLocationText(
            key is not null && Game.Of<Texts>().Find(key) is { Length: > 0 } known ? known : fallback ?? "",
            "",
            locationTextHoldSeconds
        );
        Tell(onComplete);
    }

    public void SetLocationTextGroupCanvasHiddenForDailyGiftPopup(bool hidden)
    {
        // A repeated call must stop here: a second hide would save the alpha 0 as the backup, and
        // the text would stay invisible after the popup.
        if (FindTextGroup()?.Get<Group>() is not { } group || hidden == _locationTextGroupCanvasHiddenForDailyGift)
            return;
        if (hidden)
            _locationTextGroupCanvasAlphaBackup = group.alpha;
        _locationTextGroupCanvasHiddenForDailyGift = hidden;
        group.alpha = hidden ? 0 : _locationTextGroupCanvasAlphaBackup;
    }

    public void HideLocationTextGroupImmediate()
    {
        // Comes before the search for the group, so the animation stops even when there is none.
        textAnimatorController.StopRoutines();
        if (FindTextGroup() is not { } text)
            return;
        if (text.Get<Group>() is { } group)
            group.alpha = 0;
        text.IsOn = false;
    }

    void HandleRoomEnter(Room? room)
    {
        if (!IsActive)
            return;
        // The map and the debug text go away even when the room is null; only the announcement
        // needs a room.
        worldMapUI?.Close();
        Switch(tutorialDebugText, false);
        if (room is null)
            return;
        if (GameManager.Instance.IsCharacterPracticeActive)
        {
            PlayStageLocationText(Game.Of<Texts>().Get("practice.room"), "", UsualHoldSeconds);
            return;
        }
        StageType stage = SaveLoadDataManager.Instance.CurrentStage;
        string floor = BuildFloorLabel(stage, room);
        if (IsFirstRunOpeningPlaying || IsFirstRunOpeningPending)
            (_hasPendingStageAnnounce, _pendingStageType, _pendingFloorLabel) = (true, stage, floor);
        else
            AnnounceStageLocation(stage, room.roomType, floor);
    }

    static string BuildFloorLabel(StageType stage, Room room)
    {
        if (ShouldHideFloorLabelForStage(stage))
            return "";
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (stage == StageType.StoneDaily || save.CurrentGameMode == GameModeType.StoneDaily)
            return $"B{HiddenMineLocalState.DisplayFloor}F";
        // Decides only whether there is a label: a room with floor -1 still gets one if the save
        // has floor 0 or more. The number shown comes from StageManager.
        int floor = room.floor >= 0 ? room.floor : save.CurrentFloorInStage;
        if (floor < 0)
            return "";
        // Also stands in for a total below 1: floor 3 with a total of 0 reads "3 / 3".
        int shown = StageManager.Instance.GetDisplayedCurrentFloor();
        return Game.Of<Texts>()
            .Format(
                "modes.floor",
                $"{shown} / {(StageManager.Instance.GetDisplayedTotalFloors() is { } total and >= 1 ? total : shown)}"
            );
    }

    /// <summary>
    /// Asked both when a label is built and when it is announced, since other callers of
    /// AnnounceStageLocation pass a label of their own.
    /// </summary>
    static bool ShouldHideFloorLabelForStage(StageType stage) =>
        stage is StageType.Tutorial or StageType.Camp or StageType.GoldenGhoul or StageType.Stardust;

    void PlayStageLocationText(string regionName, string floorLabel, float holdSeconds)
    {
        if (FindTextGroup() is { } text)
        {
            // HideLocationTextGroupImmediate switches the group off, so it is switched on again
            // here, with all its parents up to the root.
            for (SceneObject? at = text; at is not null; at = at.Parent)
                at.IsOn = true;
            // Undoes the alpha 0 that an earlier hide may have left.
            if (text.Get<Group>() is { } shown)
                (shown.alpha, shown.isLocked, shown.letsThrough) = (1, true, true);
            text.Place = int.MaxValue;
            // The ornament gets the number of characters in the region name; the floor label
            // doesn't count.
            text.GetInChildren<LocationOrnament>()?.Open(regionName.Length, holdSeconds);
        }
        textAnimatorController.Play(regionName, floorLabel, holdSeconds);
        // Has to come last, because the alpha was set to 1 above and would show the text over the
        // popup.
        if (_locationTextGroupCanvasHiddenForDailyGift && FindTextGroup()?.Get<Group>() is { } group)
            group.alpha = 0;
    }

    /// <summary>
    /// An exact name is preferred, then one that differs only in case. A failed search isn't
    /// remembered, so the next call searches again.
    /// </summary>
    SceneObject? FindTextGroup() =>
        _textGroupTransform ??= Object.Find("TextGroup")
            ?? Object.FindBelow(child => child.Name.Equals("TextGroup", StringComparison.OrdinalIgnoreCase));
}
