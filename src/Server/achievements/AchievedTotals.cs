/*
 * Turns the type of an achievement into a number taken from the account's records. Of picks the
 * source: stages and chapters come from the campaign, heroes are counted one by one, and yes-or-no
 * facts become 1 or 0. Types without a case give 0. Nothing is stored here, so each call reflects
 * the account as it is.
 */
namespace Server;

/// <summary>
/// The totals for achievements that the server can count itself, so that it doesn't depend on what a device reports.
/// </summary>
static class AchievedTotals
{
    const string SecondChapter = "main_002";

    /// <summary>
    /// HighestNormal is an index from 0, or -1 for none, so adding 1 makes it a count: 6 becomes 7,
    /// and -1 becomes 0.
    /// </summary>
    public static int Of(Account account, AchievementTriggerType counts) =>
        counts switch
        {
            AchievementTriggerType.ClearStage => Campaign.HighestNormal(account) + 1,
            AchievementTriggerType.ClearChapter => Chapters(account, Campaign.FirstChapterId),
            AchievementTriggerType.ClearStageChapter2 => Campaign.HighestNormal(account, SecondChapter) + 1,
            AchievementTriggerType.ClearChapterChapter2 => Chapters(account, SecondChapter),
            AchievementTriggerType.TutorialClear => HasLearned(account) ? 1 : 0,
            AchievementTriggerType.RegisterBlessingCodex => account.Get<KnownBlessings>().discovered.Count,
            AchievementTriggerType.ReachAstraLevel => account.Get<AstraUpgrades>().InAll,
            AchievementTriggerType.ClearGoldenGhoulStage => account.Get<SpecialModes>().highestGoldenGhoul,
            AchievementTriggerType.ClearChallengeMode => account.Get<SpecialModes>().highestClassic,
            AchievementTriggerType.OwnHeroCount => CountHeroes(hero => Heroes.IsWon(account, hero)),
            AchievementTriggerType.OwnMaxBreakthroughHeroCount => CountHeroes(hero =>
                Heroes.LevelOf(account, hero) >= HeroPrices.MostBreakthroughs
            ),
            AchievementTriggerType.UseSatietyTotal => account.Get<Stamina>().spentInAll,
            _ => 0,
        };

    static int Chapters(Account account, string id) => Campaign.IsChapterCleared(account, id) ? 1 : 0;

    /// <summary>
    /// Goes through the values from 0 up to, but not including, Total.
    /// </summary>
    static int CountHeroes(Func<PlayerType, bool> isCounted) =>
        Enumerable.Range(0, (int)PlayerType.Total).Count(hero => isCounted((PlayerType)hero));

    /// <summary>
    /// Later progress also proves it: a cleared run or first stage counts even if no tutorial flag
    /// is set.
    /// </summary>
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
