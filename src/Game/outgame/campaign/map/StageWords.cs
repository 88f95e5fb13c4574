using Engine;
using Entry = DungeonEntryUiDataProvider;

/// <summary>What the map says of a stage.</summary>
public static class StageWords
{
    const int Minute = 60,
        HitsAtMost = 7;

    public static string Chapter(CampaignChapterDefinition? chapter) =>
        chapter is null
            ? ""
            : UiLocalizationHelper.Find(chapter.displayNameLocalizationKey)
                ?? (string.IsNullOrWhiteSpace(chapter.displayName) ? chapter.chapterId : chapter.displayName);

    public static string Title(StageChoice of, CampaignDifficulty difficulty, int stage) =>
        Entry.GetLocalizedCampaignStageTitleLine(
            of.Chapter,
            of.RouteOf(difficulty, stage),
            of.SettingOf(difficulty, stage)
        );

    /// <summary>How far the player came in the stage, or that it isn't ready yet; empty for hard ones.</summary>
    public static string Best(StageChoice of)
    {
        if (of.Setting is not { } setting)
            return Game.Of<Texts>().Get("stage.not_ready");
        if (of.Difficulty == CampaignDifficulty.Hard)
            return "";
        int best = Entry.BestFloorOf(of.Route, setting);
        return best > 0 ? Entry.GetLocalizedMaxSurvivalFloorLine(best) : Game.Of<Texts>().Get("entry.best_none");
    }

    /// <param name="row">Counted from 0. Where the stage has no goal of its own, the usual one is named.</param>
    public static string Goal(IReadOnlyList<CampaignStageObjectiveDefinition> goals, int row)
    {
        CampaignStageObjectiveDefinition goal =
            row < goals.Count
                ? goals[row]
                : row switch
                {
                    0 => new() { type = CampaignStageObjectiveType.ClearStage },
                    1 => new() { type = CampaignStageObjectiveType.DefeatBossWithinSeconds, intValue = Minute },
                    _ => new() { type = CampaignStageObjectiveType.HitCountAtMost, intValue = HitsAtMost },
                };
        int value = Math.Max(0, goal.intValue);
        string key = goal.type switch
        {
            CampaignStageObjectiveType.ClearStage => "UI_BatchSweep_ClearStage_Condition",
            CampaignStageObjectiveType.DefeatBossWithinSeconds when value == Minute =>
                "UI_BatchSweep_DefeatBossWithin1Min_Condition",
            CampaignStageObjectiveType.DefeatBossWithinSeconds => "stage.boss_within",
            CampaignStageObjectiveType.HitCountAtMost => "UI_BatchSweep_HitCount5OrLess_Condition",
            _ => "",
        };
        string? text = UiLocalizationHelper.Find(
            string.IsNullOrWhiteSpace(goal.localizedDescriptionKey) ? key : goal.localizedDescriptionKey,
            value
        );
        return text
            ?? (
                string.IsNullOrWhiteSpace(goal.displayTextOverride) ? goal.customObjectiveId : goal.displayTextOverride
            );
    }
}
