using Engine;

/// <summary>
/// The stages of a classic run, each with its own boss: one of each theme, or those of a challenge chapter. The save
/// keeps them. If those in the save can't be right, new ones are drawn.
/// </summary>
public sealed class ClassicSegments(StageManager stage)
{
    const int Floors = StageManager.ClassicSegmentFloorCount;

    static ProgressSave Progress => SaveLoadDataManager.Instance.Progress;

    /// <summary>How many there are.</summary>
    public static int Count => ChallengeChapterRuntime.GetSegmentCount(Progress.classicRun);

    /// <summary>Counts from 0.</summary>
    public static int Current => Math.Clamp(Progress.classicRun?.currentSegmentIndex ?? 0, 0, Count - 1);

    /// <summary>Those of the run that was prepared.</summary>
    static IReadOnlyList<StageType> Stages => Progress.classicRun?.selectedStages ?? [];

    /// <summary>
    /// Makes sure that the save has stages for a classic run. Those that can be played stay as they are.
    /// </summary>
    /// <param name="forceReset">Draws new stages in any case.</param>
    public ClassicRunState Prepare(bool forceReset = false)
    {
        ClassicRunState run = Progress.classicRun = forceReset ? new() : Progress.classicRun ?? new();
        List<StageType> stages = run.selectedStages;
        if (ChallengeChapterRuntime.IsAdditionalChapter(run) && stages.Count > 0)
        {
            run.currentSegmentIndex = Current;
            run.currentGlobalFloorIndex = Math.Clamp(
                run.currentGlobalFloorIndex,
                0,
                ChallengeChapterRuntime.GetTotalFloors(run) - 1
            );
            return run;
        }
        // If the last stages of a run under way are missing, they are added, so that the run can go on.
        if (run.currentSegmentIndex >= 1 && stages.Count > 0)
            while (stages.Count < StageManager.ClassicSegmentCount)
                stages.Add(CandidatesFor(stages.Count)[0]);
        if (!HaveOneOfEachTheme(stages))
        {
            Begin(run, StageSeeds.Create());
            run.selectedStages = DrawStages(run.selectionSeed);
            stage.RequestSave(immediate: false);
        }
        return run;
    }

    /// <summary>Prepares a run through a challenge chapter. False for a chapter that can't be played.</summary>
    public bool Prepare(ChallengeChapterDefinition? chapter, bool forceReset)
    {
        string mistake = "there is none";
        if (chapter is null || !chapter.TryValidate(out mistake))
        {
            Log.Warning($"[ChallengeChapter] the chapter can't be played: {mistake}");
            return false;
        }
        int seed = StageSeeds.Create();
        ClassicRunState run = Progress.classicRun = forceReset ? new() : Progress.classicRun ?? new();
        Begin(run, seed);
        run.chapterId = chapter.ChapterId;
        run.rewardClaimId = $"challenge:{Guid.NewGuid():N}";
        run.selectedStages = ChallengeChapterRuntime.BuildStages(chapter, seed);
        run.highestCheckpointFloorClearedThisRun = 0;
        stage.RequestSave(immediate: false);
        return true;
    }

    public static StageType StageOf(int segment) => segment < Stages.Count ? Stages[segment] : StageType.Prison;

    /// <summary>False on the last one, and in all other modes.</summary>
    public bool TryPeekNext(out StageType next)
    {
        next = stage.IsClassicModeActive && Current + 1 < Stages.Count ? Stages[Current + 1] : StageType.None;
        return next != StageType.None;
    }

    /// <summary>Goes on with the stage that <see cref="TryPeekNext"/> has found.</summary>
    public void Advance()
    {
        ClassicRunState run = Prepare();
        int left = StageManager.GetStableRoomSaveKeyForLinearFloor(Floors - 1, Progress);
        run.currentSegmentIndex = Current + 1;
        run.currentGlobalFloorIndex = run.currentSegmentIndex * Floors;
        KarmaManager.Instance.AdvanceNegativeKarmaClassicSegment(left);
        stage.RequestSave(immediate: false);
    }

    /// <summary>Goes to the last floor of that stage at once.</summary>
    public void GoTo(int segment)
    {
        ClassicRunState run = Prepare();
        run.currentSegmentIndex = segment;
        run.currentGlobalFloorIndex = (segment + 1) * Floors - 1;
        stage.RequestSave(immediate: false);
    }

    /// <summary>
    /// A boss with further stages behind it is a checkpoint: the floor counted through the whole run, from 1.
    /// </summary>
    public bool TryGetBossCheckpoint(out int floor)
    {
        floor = stage.IsLastFloor(Progress.currentFloorInStage) && TryPeekNext(out _) ? (Current + 1) * Floors : 0;
        return floor > 0;
    }

    /// <summary>Brings what the run says of its progress in line with the stage and floor in play.</summary>
    internal void Follow(StageType played, int floor)
    {
        ClassicRunState run = Prepare();
        // A chapter may lead through the same stage twice.
        if (StageOf(Current) != played && run.selectedStages.IndexOf(played) is >= 0 and var segment)
            run.currentSegmentIndex = segment;
        run.currentGlobalFloorIndex = Math.Clamp(
            floor + Current * Floors,
            0,
            ChallengeChapterRuntime.GetTotalFloors(run) - 1
        );
    }

    static bool HaveOneOfEachTheme(List<StageType> stages) =>
        stages.Count == StageManager.ClassicSegmentCount
        && stages.Index().All(known => CandidatesFor(known.Index).Contains(known.Item));

    static List<StageType> DrawStages(int seed)
    {
        var chance = new SeededChance(seed);
        var stages = new List<StageType>();
        for (int segment = 0; segment < StageManager.ClassicSegmentCount; segment++)
            stages.Add(CandidatesFor(segment) is [var only] ? only : chance.Pick(CandidatesFor(segment)));
        return stages;
    }

    static void Begin(ClassicRunState run, int seed)
    {
        run.selectionSeed = seed;
        run.currentSegmentIndex = 0;
        run.currentGlobalFloorIndex = 0;
    }

    static IReadOnlyList<StageType> CandidatesFor(int segment) =>
        StageTypeConverter.GetClassicCandidates(ThemeGroup.Theme1 + segment);
}
