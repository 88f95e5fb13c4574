/// <summary>What a star of a stage is given for.</summary>
public enum CampaignStageObjectiveType
{
    ClearStage = 0,
    DefeatBossWithinSeconds = 1,
    HitCountAtMost = 2,
    Custom = 99,
}
