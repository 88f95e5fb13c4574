using OutGame.Backend;

/// <summary>How often the account has beaten the boss of each stage.</summary>
public static class StageBossKillService
{
    public static void InvalidateCache() { }

    /// <summary>Told before the run is settled, or the kill would be lost with it. Blessings may come of it.</summary>
    /// <exception cref="InvalidOperationException">The server doesn't know the run yet.</exception>
    public static async Task RecordBeforeSettlementAsync(string? runId, bool bossDefeated, CancellationToken ct)
    {
        if (!bossDefeated) return;
        StageBossKillResponse answer = await BackendClients.StageBossKills.RecordAsync(runId, ct);
        if (!answer.ok) throw new InvalidOperationException("BOSS_KILL_RETRY: invalid server response");
        if (SaveLoadDataManager.Instance is not { } save) return;
        // The first answer may have been lost, so it isn't enough whether the server has heard of the kill before.
        int[] news = [.. (answer.newlyUnlockedBlessingItemIds ?? []).Except(save.Server.unlockedBlessingItemIds)];
        if (answer.unlockedBlessingItemIds is { } unlocked) save.ApplyBlessUnlockSnapshot(unlocked, null, save: true);
        save.CampPriorities.Add(news);
    }
}
