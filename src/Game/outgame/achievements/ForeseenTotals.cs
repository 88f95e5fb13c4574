/// <summary>
/// Totals that follow from the account's progress. The server calculates them in the same way, from its own numbers.
/// Those in a save could be anything, so they are limited here.
/// </summary>
public static class ForeseenTotals
{
    const string First = CampaignProgressService.Chapter1Id,
        Second = CampaignProgressService.Chapter2Id;

    /// <summary>Null for what <see cref="AchievementManager"/> counts while it happens.</summary>
    public static int? Of(ServerAuthorityData server, AchievementTriggerType counts) =>
        counts switch
        {
            AchievementTriggerType.ClearStage => Cleared(server),
            AchievementTriggerType.ClearChapter => Cleared(server) == StagesOf(First) ? 1 : 0,
            AchievementTriggerType.ClearStageChapter2 => ClearedOfSecond(),
            AchievementTriggerType.ClearChapterChapter2 => ClearedOfSecond() == StagesOf(Second) ? 1 : 0,
            AchievementTriggerType.TutorialClear => IsPastTutorial(server) ? 1 : 0,
            AchievementTriggerType.RegisterBlessingCodex => server
                .discoveredBlessingItemIds.Distinct()
                .Count(static id => id > 0),
            AchievementTriggerType.ReachAstraLevel => Math.Clamp(server.astraAttackLevel, 0, AstraLevels.MostOfOne)
                + Math.Clamp(server.astraHpLevel, 0, AstraLevels.MostOfOne),
            AchievementTriggerType.ClearGoldenGhoulStage => GoldenGhoulLevels(server),
            AchievementTriggerType.ClearChallengeMode => Math.Clamp(
                server.highestClassicChallengeCleared,
                0,
                EventModeData.GetMaxLevelForMode(GameModeType.Classic)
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

    /// <summary>Any later progress also shows that the tutorial is over.</summary>
    static bool IsPastTutorial(ServerAuthorityData server) =>
        server.tutorialDone
        || server.deathTutorialStarted
        || server.deathTutorialDone
        || server.clearCount > 0
        || server.highestNormalStageCleared >= 0;

    static int GoldenGhoulLevels(ServerAuthorityData server)
    {
        int cleared =
            server.highestGoldenGhoulCleared > 0 ? server.highestGoldenGhoulCleared : server.goldenGhoulRewardLevel - 1;
        return Math.Clamp(cleared, 0, EventModeData.GetMaxLevelForMode(GameModeType.GoldenGhoul));
    }

    static int Cleared(ServerAuthorityData server) => Math.Min(server.highestNormalStageCleared + 1, StagesOf(First));

    static int ClearedOfSecond() =>
        CampaignProgressService.TryGetTrack(Second, CampaignDifficulty.Normal, out CampaignTrackProgress? track)
            ? Math.Clamp(track.highestClearedStageIndex + 1, 0, StagesOf(Second))
            : 0;

    /// <param name="chapter">The first or the second, which the game always has.</param>
    static int StagesOf(string chapter) =>
        StageManager.Instance.CampaignCatalog.GetChapter(chapter)!.GetStageCount(CampaignDifficulty.Normal);
}
