/// <summary>A challenge chapter opens when a certain stage of the campaign is cleared.</summary>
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
