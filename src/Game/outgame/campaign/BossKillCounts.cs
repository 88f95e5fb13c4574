/*
 * Merges boss kill counts from several sources into one list, where the highest count of a stage
 * wins. Take starts the list anew for an account and fills it from the given counts, the known
 * ones if they must not fall, and the progress in the owner's save. Learn adds the counts of
 * further progress. Both go through Raise, which keeps one entry per stage, until Forget empties
 * the list.
 */
using OutGame.Auth;

/// <summary>How often one account has beaten the boss of each stage, as far as this device knows.</summary>
sealed class BossKillCounts : IForgetsAnswers
{
    readonly List<StageBossKillCount> _all = [];

    public IReadOnlyList<StageBossKillCount> All => _all;
    public string? Uid { get; private set; }

    /// <summary>The part of the save that the counts belong to.</summary>
    public ServerAuthorityData? Owner { get; private set; }

    /// <summary>
    /// A stage that is listed twice, with 3 and 5, gives 5. A null list or a stage that isn't
    /// listed gives 0.
    /// </summary>
    public static int Find(
        IReadOnlyList<StageBossKillCount>? counts,
        string? chapterId,
        CampaignDifficulty difficulty,
        int stageIndex
    )
    {
        int most = 0;
        foreach (StageBossKillCount count in counts ?? [])
            if (IsOf(count, chapterId, difficulty, stageIndex))
                most = Math.Max(most, count.bossKillCount);
        return most;
    }

    public static StageBossKillCount Copy(StageBossKillCount count) =>
        new()
        {
            chapterId = count.chapterId,
            difficulty = count.difficulty,
            stageIndex = count.stageIndex,
            bossKillCount = count.bossKillCount,
        };

    void IForgetsAnswers.ForgetAnswers() => Forget();

    public void Forget()
    {
        _all.Clear();
        Uid = null;
        Owner = null;
    }

    /// <param name="keepsHigher">The known counts belong to the same account, so none of them may fall.</param>
    public void Take(List<StageBossKillCount> told, string uid, ServerAuthorityData owner, bool keepsHigher)
    {
        // Copied first, because the list is cleared next and then grows while the loop reads
        // these.
        List<StageBossKillCount> known = keepsHigher ? [.. _all] : [];
        _all.Clear();
        Uid = uid;
        Owner = owner;
        foreach (StageBossKillCount count in told.Concat(known))
            Raise(count.chapterId, count.difficulty, count.stageIndex, count.bossKillCount);
        Learn(owner.campaignProgress);
    }

    public void Learn(CampaignProgressData progress)
    {
        foreach (CampaignStageState state in progress.stageStates)
            Raise(state.chapterId, state.difficulty, state.stageIndex, state.bossKillCount);
    }

    static bool IsOf(StageBossKillCount count, string? chapterId, CampaignDifficulty difficulty, int stageIndex) =>
        count.stageIndex == stageIndex && count.difficulty == difficulty && count.chapterId == chapterId;

    void Raise(string chapterId, CampaignDifficulty difficulty, int stageIndex, int kills)
    {
        // Nothing is lost by leaving out zeros, since Find gives 0 for a missing stage.
        if (kills <= 0)
            return;
        StageBossKillCount? known = _all.Find(one => IsOf(one, chapterId, difficulty, stageIndex));
        // New entries are made here, so raising one never changes an object of the caller's. A
        // known 5 stays 5 when 3 is told.
        if (known is null)
            _all.Add(
                new()
                {
                    chapterId = chapterId,
                    difficulty = difficulty,
                    stageIndex = stageIndex,
                    bossKillCount = kills,
                }
            );
        else
            known.bossKillCount = Math.Max(known.bossKillCount, kills);
    }
}
