/// <summary>A chapter of the challenge opens with a stage of the campaign.</summary>
public static class ChallengeChapterUnlockEvaluator
{
    public static bool IsUnlocked(ChallengeChapterDefinition? definition) =>
        definition?.UnlockCondition is { } needed
        && SaveLoadDataManager.Instance.Server.campaignProgress.tracks.Find(track =>
            track.chapterId == needed.CampaignChapterId && track.difficulty == CampaignDifficulty.Normal
        )
            is { unlocked: true } track
        && track.highestClearedStageIndex + 1 >= needed.RequiredNormalStageNumber;
}
