/*
 * Builds the wording that screens show about stages. Words are looked up by key; stage names and
 * titles also have a fallback made here for when the lookup gives null. For the campaign,
 * TryGetUpcomingCampaignStageContext finds the next stage, and both the camp line and the key of
 * the clear task start from it. Nothing is kept between calls: the save and the stage manager are
 * read anew each time.
 */
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using Engine;

/// <summary>The names of stages, and lines about floors and conditions, in the player's language.</summary>
public static partial class DungeonEntryUiDataProvider
{
    /// <summary>
    /// Must run from large to small, with pairs such as CM and IV in their places, because
    /// ToRomanNumeral uses up each step before it goes on. With 1 ahead of 4, the value 4 would
    /// come out as IIII.
    /// </summary>
    static readonly IReadOnlyList<(int Value, string Numeral)> _numerals =
    [
        (1000, "M"),
        (900, "CM"),
        (500, "D"),
        (400, "CD"),
        (100, "C"),
        (90, "XC"),
        (50, "L"),
        (40, "XL"),
        (10, "X"),
        (9, "IX"),
        (5, "V"),
        (4, "IV"),
        (1, "I"),
    ];

    public static string GetLocalizedStageName(StageType stage) =>
        UiLocalizationHelper.Find(StageNames.Of(stage).Key) ?? StageNames.Of(stage).English;

    /// <summary>
    /// The stage's number and name, and how often the place has come by now, in Roman numerals: "12. Sewer II".
    /// </summary>
    public static string GetLocalizedChapterTitleLine(StageType stage, int chapterOrder, string repeatCycleRoman) =>
        TitleLine(stage, $"{chapterOrder}", repeatCycleRoman);

    public static string GetLocalizedMaxSurvivalFloorLine(int bestFloor) =>
        Game.Of<Texts>().Format("UI_MaxSurvivalFloor_Format", Math.Max(0, bestFloor));

    public static string GetLocalizedRecommendedCombatPowerLine(int combatPower) =>
        $"{Game.Of<Texts>().Get("UI_RecommendedCP")}: {CombatPowerDisplayFormat.Format(combatPower)}";

    public static string GetLocalizedReqStageClearLine(int stageNumber) =>
        Game.Of<Texts>().Format("UI_ReqStageClear_Info", stageNumber);

    public static string GetLocalizedReqMembershipLine() => Game.Of<Texts>().Get("UI_ReqMembership_Info");

    public static string GetLocalizedPrevStageRewardReducedLine() =>
        Game.Of<Texts>().Get("UI_Desc_PrevStageRewardReduced");

    public static string GetLocalizedPastStageReward50Line() => Game.Of<Texts>().Get("UI_Desc_PastStageReward_50");

    // The next stage as a task.

    public static string ResolveCurrentStageClearQuestLocalizationKey()
    {
        // Other modes, and the game's Tutorial state in whatever mode, give an empty key, which
        // means that there is no task to show.
        if (
            Save.CurrentGameMode is not (GameModeType.Normal or GameModeType.Tutorial)
            || GameManager.Instance.CurrentState == GameManager.GameState.Tutorial
        )
            return "";
        // The campaign's next stage wins over the stage being played. It is found only in the
        // normal mode once stage selection is unlocked; otherwise the lines below decide.
        if (TryGetUpcomingCampaignStageContext(out _, out _, out StageSetting? setting))
            return StageNames.Of(setting.stageType).Task;
        // In camp, in the lesson or without a stage, the task is that of the coming run; elsewhere
        // it is that of the current stage.
        bool isAtHome =
            StageManager.Instance.IsInCampMode
            || Save.CurrentStage is StageType.None or StageType.Tutorial or StageType.Camp;
        return StageNames.Of(isAtHome ? GetUpcomingStage() : Save.CurrentStage).Task;
    }

    // The campaign.

    /// <summary>The camp's line about the next stage. False until the player can choose stages on the map.</summary>
    public static bool TryGetCampaignCampStageDisplay(out string title, out int bestFloor)
    {
        title = "";
        bestFloor = 0;
        if (
            !TryGetUpcomingCampaignStageContext(
                out CampaignStageRoute? route,
                out CampaignChapterDefinition? chapter,
                out StageSetting? setting
            )
        )
            return false;
        title = GetLocalizedCampaignStageTitleLine(chapter, route, setting);
        // A cleared stage counts with all its floors, even if the saved best is lower: 7 saved of
        // 10 gives 10.
        bestFloor = BestFloorOf(route, setting);
        return true;
    }

    /// <summary>
    /// Numbers the stage within its chapter from 1, with an H for hard ones: index 4 gives "5" or
    /// "H5". Empty without a chapter or a valid route; a missing setting is allowed.
    /// </summary>
    public static string GetLocalizedCampaignStageTitleLine(
        CampaignChapterDefinition? chapter,
        CampaignStageRoute? route,
        StageSetting? setting
    )
    {
        if (chapter is null || route is not { IsValid: true })
            return "";
        string order =
            route.difficulty == CampaignDifficulty.Hard ? $"H{route.stageIndex + 1}" : $"{route.stageIndex + 1}";
        StageType stage = setting?.stageType ?? StageType.None;
        string roman = ToRomanNumeral(
            GetCampaignStageRepeatCycleOneBased(chapter, route.difficulty, route.stageIndex, stage)
        );
        // A name set on the stage's node is shown as it stands, without a lookup, between the
        // number and the numeral. A blank one counts as not set.
        string? own = chapter.GetStageNode(route.difficulty, route.stageIndex)?.displayNameOverride;
        return string.IsNullOrWhiteSpace(own) ? TitleLine(stage, order, roman) : $"{order}. {own} {roman}";
    }

    /// <summary>
    /// Texts are there from the start, and labels that were filled once follow the language by themselves.
    /// </summary>
    public static void RunWhenLocalizationReady(Action callback) => callback.Invoke();

    /// <summary>
    /// The checks run in order and stop at the first that fails, so the outs are set to null
    /// beforehand. Use them only after true: when the route can't be resolved, the result is false
    /// though the route is already filled.
    /// </summary>
    static bool TryGetUpcomingCampaignStageContext(
        [NotNullWhen(true)] out CampaignStageRoute? route,
        [NotNullWhen(true)] out CampaignChapterDefinition? chapter,
        [NotNullWhen(true)] out StageSetting? setting
    )
    {
        route = null;
        chapter = null;
        setting = null;
        return CampaignProgressService.IsStageSelectionUnlocked()
            && Save.CurrentGameMode == GameModeType.Normal
            && (route = NextStage.Of(Stages.CampaignCatalog)) is not null
            && Stages.CampaignCatalog.TryResolve(route, out chapter, out setting);
    }

    /// <summary>How often the place has come in the chapter, up to this stage.</summary>
    static int GetCampaignStageRepeatCycleOneBased(
        CampaignChapterDefinition chapter,
        CampaignDifficulty difficulty,
        int stageIndex,
        StageType stageType
    )
    {
        // Without a known place there is nothing to count, so the index decides: 0 to 9 give 1, 10
        // to 19 give 2.
        if (stageType == StageType.None)
            return stageIndex / StagesOfCycle + 1;
        int times = 0;
        // Counts the stage itself too, so a place found at indices 0 and 4 gives 2 for index 4.
        // Stages without a setting are passed over.
        for (int stage = 0; stage <= stageIndex; stage++)
            if (
                chapter.TryGetStageSetting(difficulty, stage, out StageSetting? setting)
                && setting.stageType == stageType
            )
                times++;
        return Math.Max(1, times);
    }

    /// <summary>
    /// Takes the number as text so that "H5" fits as well. The lesson ignores both number and
    /// numeral.
    /// </summary>
    static string TitleLine(StageType stage, string order, string roman)
    {
        if (stage == StageType.Tutorial)
            return "0. " + GetLocalizedStageName(stage);
        string cycle = string.IsNullOrEmpty(roman) ? "I" : roman;
        // Without a text for the title, the line is put together here: order "3" and an empty
        // numeral give "3.", the stage's name and "I".
        return UiLocalizationHelper.Find(StageNames.Of(stage).Title, order, cycle)
            ?? $"{order}. {GetLocalizedStageName(stage)} {cycle}";
    }

    /// <summary>
    /// Takes the largest step that still fits, again and again: 14 gives X, then IV. Zero and less
    /// give an empty text, so callers pass at least 1.
    /// </summary>
    static string ToRomanNumeral(int value)
    {
        if (value > 3999)
            return value.ToString(CultureInfo.InvariantCulture);
        string text = "";
        int left = value;
        foreach ((int step, string numeral) in _numerals)
            while (left >= step)
            {
                text += numeral;
                left -= step;
            }
        return text;
    }
}
