namespace Server;

/// <summary>Totals that follow from what the account has done here, so that no device need tell them.</summary>
static class AchievedTotals
{
    const string SecondChapter = "main_002";

    public static int Of(Account account, AchievementTriggerType counts) =>
        counts switch
        {
            AchievementTriggerType.ClearStage => Campaign.HighestNormal(account) + 1,
            AchievementTriggerType.ClearChapter => Chapters(account, Campaign.FirstChapterId),
            AchievementTriggerType.ClearStageChapter2 => Campaign.HighestNormal(account, SecondChapter) + 1,
            AchievementTriggerType.ClearChapterChapter2 => Chapters(account, SecondChapter),
            AchievementTriggerType.TutorialClear => HasLearned(account) ? 1 : 0,
            AchievementTriggerType.RegisterBlessingCodex => account.Get<KnownBlessings>().discovered.Distinct().Count(),
            AchievementTriggerType.ReachAstraLevel => account.Get<AstraUpgrades>().attack
                + account.Get<AstraUpgrades>().health,
            AchievementTriggerType.ClearGoldenGhoulStage => account.Get<SpecialModes>().highestGoldenGhoul,
            AchievementTriggerType.ClearChallengeMode => account.Get<SpecialModes>().highestClassic,
            AchievementTriggerType.OwnHeroCount => Enumerable
                .Range(0, (int)PlayerType.Total)
                .Count(hero => Heroes.IsWon(account, (PlayerType)hero)),
            AchievementTriggerType.OwnMaxBreakthroughHeroCount => Enumerable
                .Range(0, (int)PlayerType.Total)
                .Count(hero => Heroes.LevelOf(account, (PlayerType)hero) >= HeroPrices.MostBreakthroughs),
            AchievementTriggerType.UseSatietyTotal => account.Get<Stamina>().spentInAll,
            _ => 0,
        };

    static int Chapters(Account account, string id) => Campaign.IsChapterCleared(account, id) ? 1 : 0;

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
