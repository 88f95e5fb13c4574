using Campaign = CampaignProgressService;

/// <summary>A challenge chapter opens when a certain stage of the campaign is cleared.</summary>
public static class ChallengeChapterUnlockEvaluator
{
    public static bool IsUnlocked(ChallengeChapterDefinition? definition) =>
        definition?.UnlockCondition is { CampaignChapterId: var campaign } needed
        && Campaign.TryGetTrack(campaign, CampaignDifficulty.Normal, out CampaignTrackProgress? track)
        && Campaign.IsTrackUnlocked(campaign, CampaignDifficulty.Normal, track)
        && track.highestClearedStageIndex + 1 >= needed.RequiredNormalStageNumber;
}
