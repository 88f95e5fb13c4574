/// <summary>Newcomers are spared some of what bosses do.</summary>
static class FirstChapter
{
    /// <summary>Whether this stage of it is played, and not the hard one.</summary>
    public static bool IsPlayed(int stageIndex) =>
        SaveLoadDataManager.Instance.CurrentStageIndex == stageIndex
        && CampaignProgressService.TryGetActiveRoute(out CampaignStageRoute? route)
        && route is { chapterId: CampaignProgressService.Chapter1Id, difficulty: CampaignDifficulty.Normal }
        && route.stageIndex == stageIndex;
}
