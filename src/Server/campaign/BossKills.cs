/*
 * Counts defeated bosses per stage and difficulty in the campaign's stage states, and reports
 * which blessings the kills unlock. Record finds the run, raises the count once and keeps the won
 * blessings on the run, so that a repeated request gets the same list. Blessings calls back into
 * Count to decide what is unlocked.
 */
namespace Server;

/// <summary>Counts how often each boss was defeated.</summary>
static class BossKills
{
    [Function("gameStageBossKillGetCounts")]
    static StageBossKillResponse GetCounts(Account account) => Tell(account);

    /// <summary>Counts the boss of a run once, even before the run has ended.</summary>
    [Function("gameStageBossKillRecord")]
    static StageBossKillResponse Record(Account account, StageBossKillRequest asked)
    {
        // An unknown run or one that was given up changes nothing and gets an empty answer.
        if (Journey.Of(account).Find(account, asked.runId) is not { state: not RunState.GivenUp } run)
            return new();
        bool isKnown = run.isBossDefeated;
        if (!isKnown)
        {
            // Has to be read before the count goes up, since unlocks follow from it. If a blessing
            // needs 3 kills and this is the third, it is missing here and present afterwards, so
            // Except leaves just that one.
            List<int> before = Blessings.Unlocked(account);
            Campaign.EnsureState(Campaign.Of(account), run.route).bossKillCount++;
            run.isBossDefeated = true;
            run.wonBlessings = [.. Blessings.Unlocked(account).Except(before)];
        }
        StageBossKillResponse answer = Tell(account);
        answer.idempotent = isKnown;
        answer.newlyUnlockedBlessingItemIds = run.wonBlessings;
        return answer;
    }

    /// <summary>How often a boss was defeated, on all difficulties together.</summary>
    public static int Count(Account account, string chapterId, int stageIndex) =>
        Campaign
            .Of(account)
            .stageStates.Where(stage => stage.chapterId == chapterId && stage.stageIndex == stageIndex)
            .Sum(stage => stage.bossKillCount);

    /// <summary>
    /// States also exist for stages without a kill, for instance to hold stars; those are left out
    /// of the counts.
    /// </summary>
    static StageBossKillResponse Tell(Account account) =>
        new()
        {
            ok = true,
            unlockedBlessingItemIds = Blessings.Unlocked(account),
            counts =
            [
                .. from stage in Campaign.Of(account).stageStates
                where stage.bossKillCount > 0
                select new StageBossKillCount
                {
                    chapterId = stage.chapterId,
                    difficulty = stage.difficulty,
                    stageIndex = stage.stageIndex,
                    bossKillCount = stage.bossKillCount,
                },
            ],
        };
}
