namespace Server;

/// <summary>Which bosses were defeated, and how often.</summary>
static class BossKills
{
    [Function("gameStageBossKillGetCounts")]
    static StageBossKillResponse GetCounts(Account account) => Tell(account);

    /// <summary>It counts once for a run, before that one is settled.</summary>
    [Function("gameStageBossKillRecord", "runId")]
    static StageBossKillResponse Record(Account account, StageBossKillRequest asked)
    {
        if (Journey.Of(account).Find(account, asked.runId) is not { state: not RunState.GivenUp } run) return new();
        List<int> before = Blessings.Unlocked(account);
        if (!run.isBossDefeated) Campaign.State(Campaign.Of(account), run.route).bossKillCount++;
        run.isBossDefeated = true;
        StageBossKillResponse answer = Tell(account);
        answer.newlyUnlockedBlessingItemIds = [.. Blessings.Unlocked(account).Except(before)];
        return answer;
    }

    /// <summary>On any difficulty.</summary>
    public static int Count(Account account, string chapterId, int stageIndex) =>
        Campaign.Of(account).stageStates.Where(stage => stage.chapterId == chapterId && stage.stageIndex == stageIndex).Sum(stage => stage.bossKillCount);

    static StageBossKillResponse Tell(Account account) => new()
    {
        ok = true, unlockedBlessingItemIds = Blessings.Unlocked(account),
        counts = [.. from stage in Campaign.Of(account).stageStates
            where stage.bossKillCount > 0
            select new StageBossKillCount { chapterId = stage.chapterId, difficulty = stage.difficulty, stageIndex = stage.stageIndex, bossKillCount = stage.bossKillCount }],
    };
}
