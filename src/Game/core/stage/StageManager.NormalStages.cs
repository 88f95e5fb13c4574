using System.Diagnostics.CodeAnalysis;

/// <summary>
/// The stages of the normal mode, counted through from 0 over all chapters. The save and the server know them by this
/// number. Stages of the campaign that aren't in the list have none.
/// </summary>
public partial class StageManager
{
    const int Automatic = -1;

    static int HighestCleared => SaveLoadDataManager.Instance.Server.highestNormalStageCleared;

    public int GetNormalStageCount()
    {
        int count = 0;
        foreach (ChapterData chapter in gameChapters)
            count += chapter.stages.Count;
        return count;
    }

    public bool TryGetNormalStageSettingForGlobalIndex(int index, [NotNullWhen(true)] out StageSetting? setting)
    {
        setting = null;
        foreach (ChapterData chapter in gameChapters)
        {
            if (index < chapter.stages.Count)
                return (setting = chapter.GetStageSetting(index)) is not null;
            index -= chapter.stages.Count;
        }
        return false;
    }

    /// <summary>-1 for none.</summary>
    public int GetChapterIndexForStage(int index)
    {
        if (index < 0)
            return -1;
        for (int chapter = 0; chapter < gameChapters.Count; chapter++)
            if ((index -= gameChapters[chapter].stages.Count) < 0)
                return chapter;
        return -1;
    }

    public bool IsLastStageOfChapter(int index) =>
        GetChapterIndexForStage(index) is >= 0 and var chapter && GetChapterIndexForStage(index + 1) != chapter;

    // What the player may begin with.

    /// <summary>The one after the highest that was cleared; -1 when there are none.</summary>
    public int GetMaxSelectableNormalStageIndex() =>
        Math.Min(GetNormalStageCount() - 1, Math.Max(0, HighestCleared + 1));

    public bool IsNormalStageSelectable(int index) =>
        index <= GetMaxSelectableNormalStageIndex() && TryGetNormalStageSettingForGlobalIndex(index, out _);

    public List<int> GetSelectableNormalStageIndices() =>
        [.. Enumerable.Range(0, GetMaxSelectableNormalStageIndex() + 1)];

    /// <summary>False when the player leaves the choice to the game.</summary>
    public bool TryGetSelectedNormalRunStartGlobalIndex(out int index)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        index =
            save.CurrentGameMode == GameModeType.Normal
            && IsNormalStageSelectable(save.Progress.selectedNormalStageIndex)
                ? save.Progress.selectedNormalStageIndex
                : Automatic;
        return index != Automatic;
    }

    public bool TrySetSelectedNormalRunStartStage(int index, bool saveImmediately)
    {
        if (!IsNormalStageSelectable(index))
            return false;
        SaveLoadDataManager.Instance.Progress.selectedNormalStageIndex = index;
        RequestSave(saveImmediately);
        return true;
    }

    public void ClearSelectedNormalRunStartStage(bool saveImmediately)
    {
        if (SaveLoadDataManager.Instance.Progress is not { selectedNormalStageIndex: not Automatic } progress)
            return;
        progress.selectedNormalStageIndex = Automatic;
        RequestSave(saveImmediately);
    }

    public void SetSelectedGameMode(GameModeType mode, bool saveImmediately)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Progress.gameMode = mode;
        if (mode != GameModeType.Normal)
            save.Progress.selectedNormalStageIndex = Automatic;
        if (mode != GameModeType.Classic)
            save.Progress.classicRun = null;
        RequestSave(saveImmediately);
    }

    // Where the next run begins.

    public StageType GetUpcomingRunStartStage() =>
        ActiveGameMode switch
        {
            GameModeType.Normal when TryGetActiveCampaignRoute(out _, out StageSetting? onRoute) => onRoute.stageType,
            GameModeType.Normal => TryGetNormalStageSettingForGlobalIndex(
                GetUpcomingRunStartGlobalIndex(),
                out StageSetting? setting
            )
                ? setting.stageType
                : StageType.Prison,
            GameModeType.Classic => Segments.StageOf(ClassicSegments.Current),
            GameModeType other => GetDefaultStartStageForMode(other),
        };

    /// <summary>
    /// For a campaign stage its place in its own chapter: ask <see cref="GetSettingOfRun"/> what is played.
    /// </summary>
    public int GetUpcomingRunStartGlobalIndex()
    {
        if (IsClassicModeActive)
            return ClassicSegments.Current;
        if (ActiveGameMode != GameModeType.Normal)
            return 0;
        if (TryGetActiveCampaignRoute(out CampaignStageRoute? route, out _))
            return route.stageIndex;
        return GetListedStartIndex();
    }

    /// <summary>Where a run begins that takes no road through the campaign.</summary>
    public int GetListedStartIndex() =>
        TryGetSelectedNormalRunStartGlobalIndex(out int chosen)
            ? chosen
            : Math.Max(0, GetMaxSelectableNormalStageIndex());

    public StageType GetDefaultStartStageForMode(GameModeType mode) =>
        specialMapRegistry?.TryGetForMode(mode, out SpecialMapRegistry.Entry? map) == true ? map.key
        : mode == GameModeType.Tutorial ? StageType.Tutorial
        : mode == GameModeType.PvP ? StageType.PvP
        : StageType.Prison;

    // The run in progress.

    /// <summary>
    /// The place of the run's stage in the list; null for stages that aren't in it, whatever number their chapter gives
    /// them.
    /// </summary>
    public int? GetListedIndexOfRun()
    {
        if (ActiveGameMode != GameModeType.Normal)
            return null;
        int index =
            RouteOfRun is not { } route ? SaveLoadDataManager.Instance.ActiveRun.normalStageIndex
            : route is { chapterId: FirstChapterId, difficulty: CampaignDifficulty.Normal } ? route.stageIndex
            : -1;
        return TryGetNormalStageSettingForGlobalIndex(index, out _) ? index : null;
    }

    public bool TryGetNextStage(out StageType stage)
    {
        if (IsClassicModeActive)
            return Segments.TryPeekNext(out stage);
        stage =
            GetListedIndexOfRun() is { } index
            && TryGetNormalStageSettingForGlobalIndex(index + 1, out StageSetting? next)
                ? next.stageType
                : StageType.None;
        return stage != StageType.None;
    }

    public void MarkCurrentStageAsComplete()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (
            save.CurrentStage is (StageType.Tutorial or StageType.Camp)
            || IsCurrentStageEvent
            || GetListedIndexOfRun() is not { } index
        )
            return;
        if (!save.Progress.completedStageIndices.Contains(index))
            save.Progress.completedStageIndices.Add(index);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }
}
