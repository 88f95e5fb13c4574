/// <summary>Totals that follow from what the account has done, as the server reckons them, too.</summary>
public static class ForeseenTotals
{
    const string First = CampaignProgressService.Chapter1Id,
        Second = CampaignProgressService.Chapter2Id;

    /// <summary>Null for what is counted as it happens.</summary>
    public static int? Of(ServerAuthorityData server, AchievementTriggerType counts) =>
        counts switch
        {
            AchievementTriggerType.ClearStage => Cleared(server),
            AchievementTriggerType.ClearChapter => Cleared(server) == StagesOf(First) ? 1 : 0,
            AchievementTriggerType.ClearStageChapter2 => ClearedOfSecond(),
            AchievementTriggerType.ClearChapterChapter2 => ClearedOfSecond() == StagesOf(Second) ? 1 : 0,
            AchievementTriggerType.TutorialClear => server.tutorialDone
            || server.deathTutorialStarted
            || server.deathTutorialDone
            || server.clearCount > 0
            || server.highestNormalStageCleared >= 0
                ? 1
                : 0,
            AchievementTriggerType.RegisterBlessingCodex => server
                .discoveredBlessingItemIds.Distinct()
                .Count(static id => id > 0),
            AchievementTriggerType.ReachAstraLevel => Math.Clamp(server.astraAttackLevel, 0, AstraLevels.MostOfOne)
                + Math.Clamp(server.astraHpLevel, 0, AstraLevels.MostOfOne),
            AchievementTriggerType.ClearGoldenGhoulStage => Math.Clamp(
                server.highestGoldenGhoulCleared > 0
                    ? server.highestGoldenGhoulCleared
                    : server.goldenGhoulRewardLevel - 1,
                0,
                EventModeData.GoldenGhoulMaxLevel
            ),
            AchievementTriggerType.ClearChallengeMode => Math.Clamp(
                server.highestClassicChallengeCleared,
                0,
                EventModeData.ClassicMaxLevel
            ),
            AchievementTriggerType.OwnHeroCount => server
                .characterProgress.Where(static hero => hero is { isUnlocked: true, type: >= 0 and < PlayerType.Total })
                .DistinctBy(static hero => hero.type)
                .Count(),
            AchievementTriggerType.OwnMaxBreakthroughHeroCount => server.characterProgress.Count(static hero =>
                hero.breakthroughLevel >= HeroPrices.MostBreakthroughs
            ),
            AchievementTriggerType.UseSatietyTotal => Math.Max(0, server.achievementLifetimeSatietySpent),
            _ => null,
        };

    static int Cleared(ServerAuthorityData server) => Math.Min(server.highestNormalStageCleared + 1, StagesOf(First));

    static int ClearedOfSecond() =>
        CampaignProgressService.TryGetTrack(Second, CampaignDifficulty.Normal, out CampaignTrackProgress? track)
            ? Math.Clamp(track.highestClearedStageIndex + 1, 0, StagesOf(Second))
            : 0;

    static int StagesOf(string chapter) =>
        StageManager.Instance.CampaignCatalog.GetChapter(chapter)?.GetStageCount(CampaignDifficulty.Normal) ?? 0;
}
