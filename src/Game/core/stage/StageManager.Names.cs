using System.Diagnostics.CodeAnalysis;

/// <summary>
/// The classes that know more about the stage in play, and the names by which other subjects call what stands there.
/// </summary>
public partial class StageManager
{
    public NormalStages NormalStages => field ??= new(this);
    public StageSettings Settings => field ??= new(this);

    /// <summary>The stages of a classic run.</summary>
    public ClassicSegments Segments => field ??= new(this);

    /// <summary>The secret room, and the special room that waits.</summary>
    public SideRooms SideRooms => field ??= new(this);
    internal BuiltRooms Rooms => field ??= new(this);
    public RoomSquares Squares => field ??= new(this);
    internal RoomChoices Choices => field ??= new(this);
    SavedStage Saved => field ??= new(this);
    NextRun NextRun => field ??= new(this);
    FloorDepth Depth => field ??= new(this);

    // Building.

    /// <summary>The karma shop, and the lobby beside it.</summary>
    public void BuildCamp() => Rooms.BuildCamp();

    /// <summary>Builds the karma shop without the lobby.</summary>
    public void BuildKarmaShop() => Rooms.BuildKarmaShop();

    /// <summary>
    /// A floor or a room beside the floors, in the layout that the run's save knows, or in a new one. False when there
    /// is none.
    /// </summary>
    public bool InstantiateFromSaveOrRandom(Room room) => Rooms.TryBuild(room);

    /// <summary>Takes down all that was built.</summary>
    public void Clear() => Rooms.Clear();

    // The stages of the normal mode.

    public int GetNormalStageCount() => NormalStages.Count;

    public bool TryGetNormalStageSettingForGlobalIndex(int index, [NotNullWhen(true)] out StageSetting? setting)
    {
        setting = NormalStages.Find(index);
        return setting is not null;
    }

    /// <summary>-1 for none.</summary>
    public int GetChapterIndexForStage(int index) => NormalStages.ChapterOf(index) ?? -1;

    public bool IsLastStageOfChapter(int index) =>
        NormalStages.ChapterOf(index) is { } chapter && NormalStages.ChapterOf(index + 1) != chapter;

    public int GetMaxSelectableNormalStageIndex() => NormalStages.LastSelectable;

    public bool IsNormalStageSelectable(int index) => NormalStages.IsSelectable(index);

    public List<int> GetSelectableNormalStageIndices() => [.. Enumerable.Range(0, NormalStages.LastSelectable + 1)];

    public bool TryGetSelectedNormalRunStartGlobalIndex(out int index) => NormalStages.TryGetSelected(out index);

    public bool TrySetSelectedNormalRunStartStage(int index, bool saveImmediately) =>
        NormalStages.TrySelect(index, saveImmediately);

    public void ClearSelectedNormalRunStartStage(bool saveImmediately) => NormalStages.ClearSelection(saveImmediately);

    public void MarkCurrentStageAsComplete() => NormalStages.MarkRunAsComplete();

    // The next run.

    public StageType GetUpcomingRunStartStage() => NextRun.Stage;

    /// <summary>
    /// For a stage of the campaign, this is only its place in its own chapter. <see cref="StageSettings.OfRun"/> says
    /// what is played.
    /// </summary>
    public int GetUpcomingRunStartGlobalIndex() => NextRun.Index;

    public StageType GetDefaultStartStageForMode(GameModeType mode) => NextRun.UsualStageOf(mode);

    public bool TryGetNextStage(out StageType stage) => NextRun.TryGetFollowing(out stage);

    // The numbers of a stage.

    public const int ClassicTotalFloorCount = ChallengeRules.Floors;

    public int FloorsPerStage => GetActiveFloorCount();

    /// <summary>The campaign stage that is played, or about to be.</summary>
    public bool TryGetActiveCampaignRoute(
        [NotNullWhen(true)] out CampaignStageRoute? route,
        [NotNullWhen(true)] out StageSetting? setting
    ) => Settings.TryGetRoute(out route, out setting);

    public void SetCampaignStageCheatRouteOverride(CampaignStageRoute route) => Settings.JumpTo(route);

    public void ClearCampaignStageCheatRouteOverride() => Settings.ForgetJump();

    /// <summary>Null when the content has no such stage.</summary>
    public StageSetting? GetStageSetting(StageType stageType) => Settings.Of(stageType);

    public bool NormalUpcomingRunUses4x4Bingo() =>
        ActiveGameMode == GameModeType.Normal
        && Settings.OfRun is { stageType: not StageType.Tutorial, use4x4Bingo: true };

    public bool TryGetActiveCharacterOfferPool(
        PlayerType playerType,
        [NotNullWhen(true)] out StageCharacterOfferPool? pool
    )
    {
        pool = null;
        return Settings.OfRun?.TryGetCharacterOfferPool(playerType, out pool) == true;
    }

    /// <summary>Empty when the stage has no cards of its own for him.</summary>
    public List<KarmaCardEffect> GetActiveKarmaPositivePool(PlayerType hero) => Settings.KarmaGainsOf(hero);

    public bool TryGetActiveKarmaNegativePool(out List<KarmaCardEffect> pool)
    {
        pool = [.. Settings.OfRun?.karmaNegativePool ?? []];
        return pool.Count > 0;
    }

    /// <summary>What the entry to a special mode promises.</summary>
    public List<StageClearRewardEntry> GetEventModeClearRewards(GameModeType mode, int level) =>
        SpecialSettings.RewardsOf(this, mode, level);

    // How much harder each floor is.

    public float GetFloorDepthEnemyHpMultiplier() => Depth.EnemyHp;

    public float GetFloorDepthEnemyAttackMultiplier() => Depth.EnemyAttack;

    public float GetFloorDepthEnemySpeedMultiplier() => 1;

    public double GetFloorDepthEliteSpawnChance() => Depth.EliteChance;

    // Rooms in the save.

    public static bool IsSecretRoomSaveKey(int key) => RoomSaveKeys.IsBesideFloors(key);

    public static int GetStableRoomSaveKey(Room? room, ProgressSave? progress = null) =>
        room is null ? -1 : RoomSaveKeys.Of(room, progress ?? SaveLoadDataManager.Instance.Progress);

    public static int GetStableRoomSaveKeyForLinearFloor(int floor, ProgressSave? progress) =>
        RoomSaveKeys.OfFloor(floor, progress ?? SaveLoadDataManager.Instance.Progress);

    /// <summary>What the save says of the rooms has changed.</summary>
    public void MarkProgressRoomLayoutDirty() => Saved.MarkDirty();

    public void FlushProgressRoomLayoutIfDirty() => Saved.Flush();

    // Rooms beside the floors.

    public IReadOnlyList<Room> ExtraRooms => SideRooms.All;

    public Room? GetSecretRoom(RoomType type) => SideRooms.Find(type);

    /// <summary>The room beside the floors that the save says is waiting.</summary>
    public Room? GetPreparedSpecialRoom() =>
        SaveLoadDataManager.Instance.Progress.preparedSecretRoomType is not RoomType.Empty and var type
            ? GetSecretRoom(type)
            : null;

    /// <summary>While a side room is taken down, what breaks was not broken by anybody.</summary>
    public static bool IsSideRoomTeardownInProgress => Instance.SideRooms.IsGoing;

    /// <summary>Surrounds the end of a room. Only rooms beside the floors need it.</summary>
    public IDisposable? SideRoomTeardownScope(RoomType roomType) =>
        roomType == RoomType.KarmaShop || Room.IsKindBesideFloors(roomType) ? SideRooms.End() : null;

    /// <summary>Lets all look-ups of cells mean that world, while a room in it is filled.</summary>
    public IDisposable GridContextScope(GridContextType context) => GridRepository.Instance.Within(context);
}
