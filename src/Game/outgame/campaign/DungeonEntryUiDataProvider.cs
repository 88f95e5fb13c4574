/// <summary>
/// What screens show about entering a stage: which one comes next, how far the player got there, and what it pays.
/// "Lesson" means the tutorial, which may be the first stage. "Legacy" in a name means stages that are numbered without
/// regard to chapters.
/// </summary>
public static partial class DungeonEntryUiDataProvider
{
    public const int LegacyStageNavigationUnlockHnsc = CampaignProgressService.StageSelectionUnlockHighestIndex,
        FullRewardPreviousStageCount = OldStages.FullyPaid;
    public const float LegacyStageRewardScale = OldStages.Scale;

    /// <summary>The same places come again after this many stages.</summary>
    const int StagesOfCycle = 10;

    static StageManager Stages => StageManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static int HighestCleared => Save.Server.highestNormalStageCleared;

    // The stages of the normal mode, numbered from 0 without regard to chapters.

    public static StageType GetUpcomingStage() => Stages.GetUpcomingRunStartStage();

    public static int GetUpcomingStageGlobalIndex() => Stages.GetUpcomingRunStartGlobalIndex();

    /// <summary>The first stage that isn't cleared yet; -1 without stages.</summary>
    public static int GetMaxSelectableNormalStageIndex() => Stages.GetMaxSelectableNormalStageIndex();

    public static int GetFrontierNormalStageIndex() => Math.Max(0, GetMaxSelectableNormalStageIndex());

    /// <summary>Leaves out the lesson, to which the player can't go back.</summary>
    public static int GetMinPreviewNormalStageIndex() => BeginsWithLesson ? 1 : 0;

    public static bool TrySelectNormalStage(int globalStageIndex, bool saveImmediately) =>
        Stages.TrySetSelectedNormalRunStartStage(globalStageIndex, saveImmediately);

    public static void ClearNormalStageSelection(bool saveImmediately) =>
        Stages.ClearSelectedNormalRunStartStage(saveImmediately);

    // Stages that were cleared before, which may pay less.

    public static bool IsLegacyStageNavigationUnlocked() => HighestCleared >= LegacyStageNavigationUnlockHnsc;

    /// <summary>Whether the player has cleared so many later stages that this one pays less.</summary>
    public static bool IsLegacyStageReplay(int globalStageIndex) =>
        IsLegacyStageNavigationUnlocked()
        && globalStageIndex >= 0
        && OldStages.ScaleAtGate(globalStageIndex, GetFrontierNormalStageIndex()) < 1;

    public static float GetRewardScaleForStageIndex(int globalStageIndex) =>
        IsLegacyStageReplay(globalStageIndex) ? LegacyStageRewardScale : 1;

    // One stage.

    /// <param name="chapterOrder">The stage's number; 0 for the lesson.</param>
    /// <param name="repeatRoman">Empty for the lesson.</param>
    public static bool TryGetStagePreviewDisplay(
        int globalStageIndex,
        out StageType stageType,
        out int chapterOrder,
        out string repeatRoman
    )
    {
        stageType = StageType.Prison;
        chapterOrder = 1;
        repeatRoman = "I";
        if (SettingAt(globalStageIndex) is not { } setting)
            return false;
        stageType = setting.stageType;
        bool isLesson = stageType == StageType.Tutorial;
        chapterOrder = isLesson ? 0 : globalStageIndex + (BeginsWithLesson ? 0 : 1);
        repeatRoman = isLesson ? "" : ToRomanNumeral(globalStageIndex / StagesOfCycle + 1);
        return true;
    }

    public static int GetRecommendedCombatPowerForStageIndex(int globalStageIndex) =>
        Stages.CampaignCatalog.CalculateRecommendedCombatPower(SettingAt(globalStageIndex));

    /// <summary>Counted from 1; 0 when the player was never there. In a cleared stage it is the last floor.</summary>
    public static int GetHighestSurviveFloorForStageAtIndex(StageType stageType, int globalStageIndex)
    {
        int best = Save.GetLocalBestSurviveFloor1Based(stageType, globalStageIndex);
        // Runs that began on the map are kept under another key.
        var route = new CampaignStageRoute { chapterId = StageManager.FirstChapterId, stageIndex = globalStageIndex };
        if (BestFloors.KeyOf(route) is { } key)
            best = Math.Max(best, Save.GetLocalBestSurviveFloor1Based(stageType, key));
        return WithClear(best, HighestCleared >= globalStageIndex, SettingAt(globalStageIndex));
    }

    /// <summary>The best floor of the stage that the next run begins with.</summary>
    public static int GetHighestSurviveFloorForStage(StageType stageType)
    {
        if (
            TryGetUpcomingCampaignStageContext(out CampaignStageRoute? route, out _, out StageSetting? setting)
            && setting.stageType == stageType
        )
            return BestFloorOf(route, setting);
        int next = GetUpcomingStageGlobalIndex();
        int? key = Save.CurrentGameMode == GameModeType.Normal ? next : null;
        return WithClear(
            Save.GetLocalBestSurviveFloor1Based(stageType, key),
            HighestCleared >= next,
            Stages.GetStageSetting(stageType)
        );
    }

    internal static int BestFloorOf(CampaignStageRoute route, StageSetting setting) =>
        WithClear(
            Save.GetLocalBestSurviveFloor1Based(setting.stageType, BestFloors.KeyOf(route)),
            CampaignProgressService.IsStageCleared(route),
            setting
        );

    // The next run.

    /// <param name="stageType">Changes nothing: the next run has one stage.</param>
    public static int GetDisplayStageOrder(StageType stageType) =>
        GetUpcomingStage() == StageType.Tutorial ? 0 : GetUpcomingStageGlobalIndex() + (BeginsWithLesson ? 0 : 1);

    /// <inheritdoc cref="GetDisplayStageOrder"/>
    public static int GetDisplayRepeatCycleOneBased(StageType stageType) =>
        GetUpcomingStageGlobalIndex() / StagesOfCycle + 1;

    public static string GetDisplayRepeatCycleRoman(StageType stageType) =>
        stageType == StageType.Tutorial ? "" : ToRomanNumeral(GetDisplayRepeatCycleOneBased(stageType));

    static bool BeginsWithLesson => SettingAt(0) is { stageType: StageType.Tutorial };

    static StageSetting? SettingAt(int globalStageIndex) =>
        Stages.TryGetNormalStageSettingForGlobalIndex(globalStageIndex, out StageSetting? setting) ? setting : null;

    static int WithClear(int best, bool isCleared, StageSetting? setting) =>
        Math.Max(best, isCleared ? setting?.totalFloors ?? 1 : 0);
}
