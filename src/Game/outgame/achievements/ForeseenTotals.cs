/// <summary>Totals that follow from what the account has done, as the server reckons them, too.</summary>
public static class ForeseenTotals
{
    public const int ChapterStages = 50;

    const string SecondChapter = "main_002";
    const int SecondChapterStages = 25,
        AstraLevels = 500,
        Ghouls = 10,
        Challenges = 15,
        Breakthroughs = 5;

    /// <summary>Null for what is counted as it happens.</summary>
    public static int? Of(ServerAuthorityData server, AchievementTriggerType counts) =>
        counts switch
        {
            AchievementTriggerType.ClearStage => Stages(server),
            AchievementTriggerType.ClearChapter => Stages(server) / ChapterStages,
            AchievementTriggerType.ClearStageChapter2 => StagesOfSecond(),
            AchievementTriggerType.ClearChapterChapter2 => StagesOfSecond() / SecondChapterStages,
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
            AchievementTriggerType.ReachAstraLevel => Math.Clamp(server.astraAttackLevel, 0, AstraLevels)
                + Math.Clamp(server.astraHpLevel, 0, AstraLevels),
            AchievementTriggerType.ClearGoldenGhoulStage => Math.Clamp(
                server.highestGoldenGhoulCleared > 0
                    ? server.highestGoldenGhoulCleared
                    : server.goldenGhoulRewardLevel - 1,
                0,
                Ghouls
            ),
            AchievementTriggerType.ClearChallengeMode => Math.Clamp(
                server.highestClassicChallengeCleared,
                0,
                Challenges
            ),
            AchievementTriggerType.OwnHeroCount => server
                .characterProgress.Where(static hero => hero is { isUnlocked: true, type: >= 0 and < PlayerType.Total })
                .DistinctBy(static hero => hero.type)
                .Count(),
            AchievementTriggerType.OwnMaxBreakthroughHeroCount => server.characterProgress.Count(static hero =>
                hero.breakthroughLevel >= Breakthroughs
            ),
            AchievementTriggerType.UseSatietyTotal => Math.Max(0, server.achievementLifetimeSatietySpent),
            _ => null,
        };

    static int Stages(ServerAuthorityData server) => Math.Clamp(server.highestNormalStageCleared + 1, 0, ChapterStages);

    static int StagesOfSecond() =>
        CampaignProgressService.TryGetTrack(SecondChapter, CampaignDifficulty.Normal, out CampaignTrackProgress? track)
            ? Math.Clamp(track.highestClearedStageIndex + 1, 0, SecondChapterStages)
            : 0;
}
