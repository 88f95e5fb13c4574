/// <summary>
/// The stages of the normal mode, counted through from 0 over all chapters. The save and the server know them by this
/// number. Stages of the campaign that aren't in the list have none.
/// </summary>
public sealed class NormalStages(StageManager stage)
{
    const int Automatic = -1;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public int Count => stage.gameChapters.Sum(chapter => chapter.stages.Count);

    /// <summary>The one after the highest that was cleared; -1 when there are none.</summary>
    public int LastSelectable => Math.Min(Count - 1, Save.Server.highestNormalStageCleared + 1);

    /// <summary>Where a run begins that isn't a stage of the campaign.</summary>
    public int Start => TryGetSelected(out int chosen) ? chosen : Math.Max(0, LastSelectable);

    /// <summary>
    /// The place of the run's stage in the list; null for stages that aren't in it, whatever number their chapter gives
    /// them.
    /// </summary>
    public int? IndexOfRun
    {
        get
        {
            if (stage.ActiveGameMode != GameModeType.Normal)
                return null;
            int index = Save.ActiveRun.normalStageIndex;
            if (stage.Settings.RouteOfRun is { } route)
            {
                // The list holds the stages of the first chapter, in the same order.
                if (route is not { chapterId: StageManager.FirstChapterId, difficulty: CampaignDifficulty.Normal })
                    return null;
                index = route.stageIndex;
            }
            return Find(index) is null ? null : index;
        }
    }

    public StageSetting? Find(int index) =>
        Locate(index) is var (chapter, place) ? stage.gameChapters[chapter].stages[place] : null;

    public int? ChapterOf(int index) => Locate(index)?.Chapter;

    public bool IsSelectable(int index) => index >= 0 && index <= LastSelectable;

    /// <summary>False when the player leaves the choice to the game.</summary>
    public bool TryGetSelected(out int index)
    {
        index =
            Save.CurrentGameMode == GameModeType.Normal && IsSelectable(Save.Progress.selectedNormalStageIndex)
                ? Save.Progress.selectedNormalStageIndex
                : Automatic;
        return index != Automatic;
    }

    public bool TrySelect(int index, bool saveImmediately)
    {
        if (!IsSelectable(index))
            return false;
        Save.Progress.selectedNormalStageIndex = index;
        stage.RequestSave(saveImmediately);
        return true;
    }

    /// <summary>Lets the game choose again.</summary>
    public void ClearSelection(bool saveImmediately)
    {
        if (Save.Progress.selectedNormalStageIndex == Automatic)
            return;
        Save.Progress.selectedNormalStageIndex = Automatic;
        stage.RequestSave(saveImmediately);
    }

    /// <summary>The number under which the save keeps a stage.</summary>
    public int? IndexOf(StageType stageType)
    {
        if (stage.ActiveGameMode != GameModeType.Normal)
            return null;
        if (stage.TryGetActiveCampaignRoute(out _, out _))
            return IndexOfRun;
        // A stage can stand in the list more than once: first those where the run is, or should be.
        foreach (
            int index in (ReadOnlySpan<int>)
                [Save.ActiveRun.normalStageIndex, stage.GetUpcomingRunStartGlobalIndex(), Save.CurrentStageIndex]
        )
            if (Find(index)?.stageType == stageType)
                return index;
        for (int index = 0; Find(index) is { } setting; index++)
            if (setting.stageType == stageType)
                return index;
        return null;
    }

    public void MarkRunAsComplete()
    {
        if (
            Save.CurrentStage is (StageType.Tutorial or StageType.Camp)
            || stage.IsCurrentStageEvent
            || IndexOfRun is not { } index
        )
            return;
        if (!Save.Progress.completedStageIndices.Contains(index))
            Save.Progress.completedStageIndices.Add(index);
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>The chapter of a stage and its place there, both from 0. Null when there is no such stage.</summary>
    (int Chapter, int Place)? Locate(int index)
    {
        if (index < 0)
            return null;
        int place = index;
        for (int chapter = 0; chapter < stage.gameChapters.Count; chapter++)
        {
            int stages = stage.gameChapters[chapter].stages.Count;
            if (place < stages)
                return (chapter, place);
            place -= stages;
        }
        return null;
    }
}
