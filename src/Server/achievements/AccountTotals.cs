/*
 * Reads the figures for achievements from the account's own records: its special modes, upgrades,
 * stamina, campaign and heroes. Each member looks its figure up anew when it is asked, so a change
 * to the account shows in the next total without any refresh.
 */
namespace Server;

/// <summary>The account's progress as the server has recorded it, whatever a device reports.</summary>
sealed class AccountTotals(Account account) : AchievedTotals
{
    /// <summary>
    /// One sign is enough: a tutorial flag, a cleared run or a cleared stage. HighestNormal is -1
    /// before the first stage, so 0 already counts.
    /// </summary>
    protected override bool HasLearned
    {
        get
        {
            SaveSnapshotTutorialFlags lessons = account.Get<SaveSnapshotTutorialFlags>();
            return lessons.dungeonTutorialDone
                || lessons.deathTutorialStarted
                || lessons.deathTutorialDone
                || Journey.Of(account).clearCount > 0
                || Campaign.HighestNormal(account) >= 0;
        }
    }

    protected override int GoldenGhoulLevel => account.Get<SpecialModes>().highestGoldenGhoul;
    protected override int ChallengeLevel => account.Get<SpecialModes>().highestClassic;
    protected override int Blessings => account.Get<KnownBlessings>().discovered.Count;
    protected override int AstraLevel => account.Get<AstraUpgrades>().InAll;
    protected override int SatietySpent => account.Get<Stamina>().spentInAll;

    /// <summary>
    /// Stages count from 0 and -1 means none, so 4 gives 5 stages and -1 gives 0.
    /// </summary>
    protected override int StagesOf(string chapter) => Campaign.HighestNormal(account, chapter) + 1;

    protected override bool IsCleared(string chapter) => Campaign.IsChapterCleared(account, chapter);

    protected override bool IsWon(PlayerType hero) => Heroes.IsWon(account, hero);

    protected override int BreakthroughsOf(PlayerType hero) => Heroes.LevelOf(account, hero);
}
