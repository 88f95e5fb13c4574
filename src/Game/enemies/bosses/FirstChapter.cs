/// <summary>Lets bosses go easy on new players.</summary>
static class FirstChapter
{
    /// <summary>Whether this stage of the first chapter is being played, at normal difficulty.</summary>
    public static bool IsPlayed(int stageIndex) =>
        SaveLoadDataManager.Instance.CurrentStageIndex == stageIndex
        && CampaignProgressService.TryGetActiveRoute(out CampaignStageRoute? route)
        && route is { chapterId: CampaignProgressService.Chapter1Id, difficulty: CampaignDifficulty.Normal }
        && route.stageIndex == stageIndex;
}
