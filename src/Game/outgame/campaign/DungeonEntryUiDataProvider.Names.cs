using Engine;

/// <summary>
/// Names for others to call: what screens show about entering a stage. The game itself asks <see cref="CampaignStage"/>
/// for one stage, <see cref="NextStage"/> for the next one, and <see cref="NormalStages"/> for the choice at the gate,
/// by whose numbers most of this goes. "Legacy" means stages that the player goes back to.
/// </summary>
public static class DungeonEntryUiDataProvider
{
    public const string OxStringTableName = "OxStringTable";
    public const int LegacyStageNavigationUnlockHnsc = CampaignProgressService.StageSelectionUnlockHighestIndex,
        FullRewardPreviousStageCount = OldStages.FullyPaid;
    public const float LegacyStageRewardScale = OldStages.Scale;

    static StageManager Stages => StageManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static Texts Texts => Game.Of<Texts>();

    // The choice at the gate.

    public static StageType GetUpcomingStage() => Stages.GetUpcomingRunStartStage();

    public static int GetUpcomingStageGlobalIndex() => Stages.GetUpcomingRunStartGlobalIndex();

    /// <summary>The first stage that isn't cleared yet; -1 without stages.</summary>
    public static int GetMaxSelectableNormalStageIndex() => Stages.GetMaxSelectableNormalStageIndex();

    public static int GetFrontierNormalStageIndex() => Math.Max(0, GetMaxSelectableNormalStageIndex());

    /// <summary>Leaves out the lesson, if the stages begin with it: the player can't go back there.</summary>
    public static int GetMinPreviewNormalStageIndex() => CampaignStage.AtGate(0).Place == StageType.Tutorial ? 1 : 0;

    public static List<int> GetSelectableNormalStageIndices() => Stages.GetSelectableNormalStageIndices();

    /// <summary>-1 when the choice is left to the game.</summary>
    public static int GetSelectedNormalStageIndexRaw() => Save.Progress.selectedNormalStageIndex;

    public static bool TrySelectNormalStage(int globalStageIndex, bool saveImmediately) =>
        Stages.TrySetSelectedNormalRunStartStage(globalStageIndex, saveImmediately);

    public static void ClearNormalStageSelection(bool saveImmediately) =>
        Stages.ClearSelectedNormalRunStartStage(saveImmediately);

    /// <inheritdoc cref="GateChoice.MayGoBack"/>
    public static bool IsLegacyStageNavigationUnlocked() => GateChoice.MayGoBack;

    public static bool IsLegacyStageReplay(int globalStageIndex) => GetRewardScaleForStageIndex(globalStageIndex) < 1;

    /// <inheritdoc cref="GateChoice.ScaleOf"/>
    public static float GetRewardScaleForStageIndex(int globalStageIndex) => GateChoice.ScaleOf(globalStageIndex);

    // What a run costs.

    public static int BaseSatietyCost => RunEntry.Price;

    public static int GetSatietyCost(int multiplier) => RunEntry.PriceOf(multiplier);

    public static bool IsNormalStage3ClearedForEntryMultiplier() => Stakes.HasReachedStage(Stakes.For(2));

    public static bool IsX2Unlocked() => Stakes.IsOpen(Stakes.For(2));

    public static bool IsX4Unlocked() => Stakes.IsOpen(Stakes.For(4));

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
        CampaignStage stage = CampaignStage.AtGate(globalStageIndex);
        (stageType, chapterOrder, repeatRoman) = stage.Place switch
        {
            StageType.None => (StageType.Prison, 1, "I"),
            StageType.Tutorial => (StageType.Tutorial, 0, ""),
            var place => (place, globalStageIndex + 1 - GetMinPreviewNormalStageIndex(), RomanNumeral.Of(stage.Times)),
        };
        return stage.Setting is not null;
    }

    public static int GetRecommendedCombatPowerForStageIndex(int globalStageIndex) =>
        CampaignStage.AtGate(globalStageIndex).Power;

    /// <param name="stageType">Changes nothing: each stage has its own place.</param>
    public static int GetHighestSurviveFloorForStageAtIndex(StageType stageType, int globalStageIndex) =>
        CampaignStage.AtGate(globalStageIndex).BestFloor;

    /// <summary>The best floor of the next run's stage, or else of any stage at that place.</summary>
    public static int GetHighestSurviveFloorForStage(StageType stageType)
    {
        CampaignStage next = NextStage.OnMap ?? CampaignStage.OfRun;
        return next.Place == stageType ? next.BestFloor : Save.BestFloors.Of(stageType);
    }

    public static string GetLocalizedChapterTitleLine(StageType stage, int chapterOrder, string repeatCycleRoman) =>
        stage == StageType.Tutorial
            ? $"0. {GetLocalizedStageName(stage)}"
            : StageNames.Of(stage).Numbered($"{chapterOrder}", repeatCycleRoman.Length == 0 ? "I" : repeatCycleRoman);

    /// <inheritdoc cref="CampaignStage.Title"/>
    public static string GetLocalizedCampaignStageTitleLine(
        CampaignChapterDefinition? chapter,
        CampaignStageRoute? route,
        StageSetting? setting
    ) => route is null ? "" : new CampaignStage(chapter, route, setting).Title;

    public static string GetStageDisplayName(StageType stageType) => StageNames.Of(stageType).English;

    public static string GetLocalizedStageName(StageType stage) => StageNames.Of(stage).Name;

    // The next run.

    /// <param name="stageType">Changes nothing: the next run has one stage.</param>
    public static int GetDisplayStageOrder(StageType stageType) =>
        GetUpcomingStage() == StageType.Tutorial
            ? 0
            : GetUpcomingStageGlobalIndex() + 1 - GetMinPreviewNormalStageIndex();

    /// <inheritdoc cref="GetDisplayStageOrder"/>
    public static int GetDisplayRepeatCycleOneBased(StageType stageType) =>
        CampaignStage.AtGate(GetUpcomingStageGlobalIndex()).Times;

    public static string GetDisplayRepeatCycleRoman(StageType stageType) =>
        stageType == StageType.Tutorial ? "" : RomanNumeral.Of(GetDisplayRepeatCycleOneBased(stageType));

    public static int GetDisplayFloorNumber(StageType stageType) => GetDisplayRepeatCycleOneBased(stageType);

    /// <summary>The camp's line about the next stage. False until the player can choose stages on the map.</summary>
    public static bool TryGetCampaignCampStageDisplay(out string title, out int bestFloor)
    {
        CampaignStage? next = NextStage.OnMap;
        title = next?.Title ?? "";
        bestFloor = next?.BestFloor ?? 0;
        return next is not null;
    }

    // The stage as a task.

    /// <summary>Empty for stages that needn't be cleared.</summary>
    public static string ResolveStageClearQuestLocalizationKey(StageType stage) => StageNames.Of(stage).Task;

    public static string ResolveCurrentStageClearQuestLocalizationKey() => StageTask.Key;

    /// <summary>The task of the campaign's next stage, in the player's language.</summary>
    public static bool TryGetCurrentCampaignStageClearQuestText(out string text)
    {
        text = NextStage.OnMap is { Place: var place }
            ? UiLocalizationHelper.Find(StageNames.Of(place).Task) ?? ""
            : "";
        return text.Length > 0;
    }

    // Special modes.

    public static bool IsSpecialDungeonHudMode(GameModeType mode) => SpecialMode.Of(mode) is { Title: not null };

    public static bool TryGetCurrentSpecialDungeonHudMode(out GameModeType mode) =>
        IsSpecialDungeonHudMode(mode = Save.CurrentGameMode);

    public static string GetLocalizedSpecialDungeonTitle(GameModeType mode) =>
        SpecialMode.Of(mode)?.Title is { } title ? Texts.Get(title) : $"{mode}";

    /// <summary>Empty for the campaign, which has no levels.</summary>
    public static string GetLocalizedSpecialDungeonLevelLine(GameModeType mode) =>
        SpecialMode.Of(mode)?.LevelLine ?? "";

    // Single lines.

    public static string GetLocalizedMaxSurvivalFloorLine(int bestFloor) =>
        Texts.Format("UI_MaxSurvivalFloor_Format", Math.Max(0, bestFloor));

    public static string GetLocalizedRecommendedCombatPowerLine(int combatPower) =>
        $"{Texts.Get("UI_RecommendedCP")}{Texts.Colon}{CombatPowerDisplayFormat.Format(combatPower)}";

    public static string GetLocalizedReqStageClearLine(int stageNumber) =>
        Texts.Format("UI_ReqStageClear_Info", stageNumber);

    public static string GetLocalizedReqMembershipLine() => Texts.Get("UI_ReqMembership_Info");

    public static string GetLocalizedPrevStageRewardReducedLine() => Texts.Get("UI_Desc_PrevStageRewardReduced");

    public static string GetLocalizedPastStageReward50Line() => Texts.Get("UI_Desc_PastStageReward_50");

    /// <summary>
    /// Texts are there from the start, and labels that were filled once follow the language by themselves.
    /// </summary>
    public static void RunWhenLocalizationReady(Action callback) => callback.Invoke();
}
