/// <summary>What a star of a stage is given for. `docs/recipes/chapter.md` says what another kind needs.</summary>
public enum CampaignStageObjectiveType
{
    ClearStage = 0,
    DefeatBossWithinSeconds = 1,
    HitCountAtMost = 2,
    Custom = 99,
}
