namespace Server;

/// <summary>Totals that follow from what the account has done here, so that no device need tell them.</summary>
static class AchievedTotals
{
    const string SecondChapter = "main_002";
    const int ChapterStages = 50,
        SecondChapterStages = 25,
        AstraLevels = 500,
        Breakthroughs = 5;

    public static int Of(Account account, AchievementTriggerType counts) =>
        counts switch
        {
            AchievementTriggerType.ClearStage => Stages(account),
            AchievementTriggerType.ClearChapter => Stages(account) / ChapterStages,
            AchievementTriggerType.ClearStageChapter2 => StagesOfSecond(account),
            AchievementTriggerType.ClearChapterChapter2 => StagesOfSecond(account) / SecondChapterStages,
            AchievementTriggerType.TutorialClear => HasLearned(account) ? 1 : 0,
            AchievementTriggerType.RegisterBlessingCodex => account.Get<KnownBlessings>().discovered.Distinct().Count(),
            AchievementTriggerType.ReachAstraLevel => Math.Min(account.Get<AstraUpgrades>().attack, AstraLevels)
                + Math.Min(account.Get<AstraUpgrades>().health, AstraLevels),
            AchievementTriggerType.ClearGoldenGhoulStage => Math.Clamp(
                account.Get<SpecialModes>().highestGoldenGhoul,
                0,
                10
            ),
            AchievementTriggerType.ClearChallengeMode => Math.Clamp(account.Get<SpecialModes>().highestClassic, 0, 15),
            AchievementTriggerType.OwnHeroCount => Enumerable
                .Range(0, (int)PlayerType.Total)
                .Count(hero => Heroes.IsWon(account, (PlayerType)hero)),
            AchievementTriggerType.OwnMaxBreakthroughHeroCount => Enumerable
                .Range(0, (int)PlayerType.Total)
                .Count(hero => Heroes.LevelOf(account, (PlayerType)hero) >= Breakthroughs),
            AchievementTriggerType.UseSatietyTotal => account.Get<Stamina>().spentInAll,
            _ => 0,
        };

    static int Stages(Account account) => Math.Clamp(Campaign.HighestNormal(account) + 1, 0, ChapterStages);

    static int StagesOfSecond(Account account) =>
        Math.Clamp(Campaign.HighestNormal(account, SecondChapter) + 1, 0, SecondChapterStages);

    static bool HasLearned(Account account)
    {
        SaveSnapshotTutorialFlags lessons = account.Get<SaveSnapshotTutorialFlags>();
        return lessons.dungeonTutorialDone
            || lessons.deathTutorialStarted
            || lessons.deathTutorialDone
            || Journey.Of(account).clearCount > 0
            || Campaign.HighestNormal(account) >= 0;
    }
}
