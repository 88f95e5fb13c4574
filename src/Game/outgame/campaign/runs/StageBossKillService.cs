using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// How often the account has beaten the boss of each stage. The save keeps that with the progress of the campaign, and
/// a count that was once confirmed never falls.
/// </summary>
public static class StageBossKillService
{
    const string Retry = "BOSS_KILL_RETRY: ";

    /// <summary>Whether the server has told the counts, for this account and since the save was last read.</summary>
    public static bool HasAuthoritativeCounts => Game.Own<Told>().For == SaveLoadDataManager.Instance.Server;

    public static void InvalidateCache() => Game.Own<Told>().For = null;

    public static int GetCount(
        IReadOnlyList<StageBossKillCount>? counts,
        string? chapterId,
        CampaignDifficulty difficulty,
        int stageIndex
    ) =>
        (counts ?? [])
            .Where(count =>
                count.stageIndex == stageIndex && count.difficulty == difficulty && count.chapterId == chapterId
            )
            .Select(static count => count.bossKillCount)
            .DefaultIfEmpty()
            .Max();

    public static int GetCount(string chapterId, CampaignDifficulty difficulty, int stageIndex) =>
        GetCount(GetCountsSnapshot(), chapterId, difficulty, stageIndex);

    /// <summary>Empty until the server has told them.</summary>
    public static List<StageBossKillCount> GetCountsSnapshot() =>
        HasAuthoritativeCounts
            ?
            [
                .. from stage in SaveLoadDataManager.Instance.Server.campaignProgress.stageStates
                where stage.bossKillCount > 0
                select new StageBossKillCount
                {
                    chapterId = stage.chapterId,
                    difficulty = stage.difficulty,
                    stageIndex = stage.stageIndex,
                    bossKillCount = stage.bossKillCount,
                },
            ]
            : [];

    public static bool MeetsRequirement(
        IReadOnlyList<StageBossKillCount>? counts,
        string? chapterId,
        CampaignDifficulty difficulty,
        int stageIndex,
        int requiredCount
    ) => requiredCount >= 1 && GetCount(counts, chapterId, difficulty, stageIndex) >= requiredCount;

    public static bool MeetsRequirement(
        string chapterId,
        CampaignDifficulty difficulty,
        int stageIndex,
        int requiredCount
    ) => requiredCount >= 1 && GetCount(chapterId, difficulty, stageIndex) >= requiredCount;

    public static bool WasBossDefeated(string runId) =>
        SaveLoadDataManager.Instance.ActiveRun is { stageBossDefeated: true } run && run.runId == runId;

    /// <summary>
    /// Called when an older save of the same run replaces a newer one. A defeated boss stays defeated.
    /// </summary>
    public static void PreserveObservedKill(ActiveRunData previous, ActiveRunData incoming)
    {
        if (
            previous is { runInProgress: true, runId.Length: > 0, stageBossDefeated: true }
            && incoming is { runInProgress: true }
            && incoming.runId == previous.runId
        )
            incoming.stageBossDefeated = true;
    }

    /// <summary>Null while nobody is signed in.</summary>
    public static async Task<StageBossKillResponse?> RefreshAsync(CancellationToken ct = default)
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return null;
        ServerAuthorityData owner = SaveLoadDataManager.Instance.Server;
        StageBossKillResponse answer = await BackendClients.StageBossKills.GetCountsAsync(ct);
        Apply(answer, owner);
        return answer;
    }

    /// <summary>
    /// Tells the server of a defeated boss before the run is settled, since it wouldn't count later. It may unlock
    /// blessings.
    /// </summary>
    /// <exception cref="InvalidOperationException">
    /// Nobody is signed in, or the server refuses, perhaps because it doesn't know the run yet.
    /// </exception>
    public static async Task RecordBeforeSettlementAsync(string runId, bool bossDefeated, CancellationToken ct)
    {
        if (!bossDefeated)
            return;
        if (AuthRuntimeContext.Uid.Length == 0)
            throw new InvalidOperationException(Retry + "authentication required");
        ServerAuthorityData owner = SaveLoadDataManager.Instance.Server;
        StageBossKillResponse answer = await BackendClients.StageBossKills.RecordAsync(runId, ct);
        Apply(answer, owner);
    }

    /// <summary>Settles a run after telling the server of its boss.</summary>
    public static async Task<T> BeforeSettlementAsync<T>(
        string runId,
        bool bossDefeated,
        Func<Task<T>> settlement,
        CancellationToken ct
    )
    {
        await RecordBeforeSettlementAsync(runId, bossDefeated, ct);
        return await settlement();
    }

    /// <summary>Called before this progress takes the place of the one in the save.</summary>
    public static void PreserveConfirmedCounts(CampaignProgressData progress) =>
        MergeConfirmedCounts(progress, GetCountsSnapshot());

    public static void MergeConfirmedCounts(CampaignProgressData progress, IReadOnlyList<StageBossKillCount> counts)
    {
        foreach (StageBossKillCount count in counts)
        {
            if (count.bossKillCount <= 0)
                continue;
            CampaignStageState? state = progress.stageStates.Find(one =>
                one.stageIndex == count.stageIndex
                && one.difficulty == count.difficulty
                && one.chapterId == count.chapterId
            );
            if (state is null)
            {
                state = new()
                {
                    chapterId = count.chapterId,
                    difficulty = count.difficulty,
                    stageIndex = count.stageIndex,
                };
                progress.stageStates.Add(state);
            }
            state.bossKillCount = Math.Max(state.bossKillCount, count.bossKillCount);
        }
    }

    /// <param name="owner">The part of the save for which the server was asked.</param>
    static void Apply(StageBossKillResponse answer, ServerAuthorityData owner)
    {
        if (answer is not { ok: true, counts: { } counts })
            throw new InvalidOperationException(Retry + "invalid server response");
        // The save may have been read anew while the server was asked.
        if (owner != SaveLoadDataManager.Instance.Server)
            throw new OperationCanceledException("Boss kill account context changed");
        MergeConfirmedCounts(owner.campaignProgress, counts);
        Game.Own<Told>().For = owner;
        ApplyBlessUnlocks(answer);
    }

    static void ApplyBlessUnlocks(StageBossKillResponse answer)
    {
        // The server repeats its answer to a kill that it knows, since the first answer may have been lost. So the save
        // decides what is really new.
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        int[] news = [.. (answer.newlyUnlockedBlessingItemIds ?? []).Except(save.Server.unlockedBlessingItemIds)];
        if (answer.unlockedBlessingItemIds is { } unlocked)
            save.ApplyBlessUnlockSnapshot(unlocked, null, save: true);
        // The cached list of blessings doesn't have the new ones.
        if (news.Length > 0)
            BackendClients.Bless.InvalidateUnlocksCache();
        save.CampPriorities.Add(news);
    }

    sealed class Told : IForgetsAnswers
    {
        /// <summary>The part of the save for which the server has told the counts; null before that.</summary>
        public ServerAuthorityData? For { get; set; }

        void IForgetsAnswers.ForgetAnswers() => For = null;
    }
}
