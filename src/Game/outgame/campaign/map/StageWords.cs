using Engine;

/// <summary>The texts of the map about a stage.</summary>
public static class StageWords
{
    /// <summary>The usual goals: seconds for the boss, and hits that the hero may take.</summary>
    const int Minute = 60,
        HitsAtMost = 7;

    public static string Chapter(CampaignChapterDefinition? chapter) =>
        chapter is null
            ? ""
            : UiLocalizationHelper.Find(chapter.displayNameLocalizationKey)
                ?? (string.IsNullOrWhiteSpace(chapter.displayName) ? chapter.chapterId : chapter.displayName);

    /// <param name="row">
    /// Counted from 0. Our own content has a goal for each row; when a server tells fewer, the usual one is named.
    /// </param>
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
        int value = goal.intValue;
        string key = !Enum.IsDefined(goal.type)
            ? "" // A newer server may tell of others.
            : goal.type switch
            {
                CampaignStageObjectiveType.ClearStage => "UI_BatchSweep_ClearStage_Condition",
                CampaignStageObjectiveType.DefeatBossWithinSeconds when value == Minute =>
                    "UI_BatchSweep_DefeatBossWithin1Min_Condition",
                CampaignStageObjectiveType.DefeatBossWithinSeconds => "stage.boss_within",
                CampaignStageObjectiveType.HitCountAtMost => "UI_BatchSweep_HitCount5OrLess_Condition",
                CampaignStageObjectiveType.Custom => "",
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
