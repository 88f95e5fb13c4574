using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The gift of each day, as the server counts it.</summary>
public static class DailyService
{
    static State Known => Game.Own<State>();

    /// <summary>Whoever asks at the same time shares one answer, and it serves for a minute. Null without one.</summary>
    public static async Task<DailyStatusResponse?> GetDailyGiftStatusAsync(string? seasonId, bool forceRefresh)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        var request = new DailyStatusRequest { seasonId = seasonId ?? "" };
        DailyStatusResponse answer = await Known.Status.GetAsync(request.seasonId, () => BackendClients.Daily.GetStatusAsync(request, CancellationToken.None), forceRefresh, CancellationToken.None);
        if (account != AccountScopedCacheCoordinator.CurrentGeneration || !answer.ok) return null;
        SaveLoadDataManager.Instance?.ApplyDailyGiftServerCache(answer.seasonId, answer.currentDay, answer.lastClaimDate, answer.claimedIndices, save: true);
        return answer;
    }

    /// <summary>All seasons that run now, the one shown first before the others. Empty without an answer.</summary>
    public static async Task<List<DailyStatusEntryFb>> GetDailyGiftOverviewAsync(bool forceRefresh)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        DailyOverviewResponse answer = await Known.Overview.GetAsync("", () => BackendClients.Daily.GetOverviewAsync(CancellationToken.None), forceRefresh, CancellationToken.None);
        return account == AccountScopedCacheCoordinator.CurrentGeneration && answer.ok ? answer.seasons : [];
    }

    /// <summary>Since the game began, on this day of the server.</summary>
    public static bool HasSessionClaimedToday(string? seasonId) => Known.Claimed.Contains((DailyResetPolicy.DayKey(), (seasonId ?? "").ToLowerInvariant()));

    public static void MarkSessionClaimedToday(string? seasonId) => Known.Claimed.Add((DailyResetPolicy.DayKey(), (seasonId ?? "").ToLowerInvariant()));

    /// <summary>A gift was taken.</summary>
    public static void InvalidateDailyGiftCachesPublic(string? seasonId) => Known.Forget();

    /// <summary>Another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        Known.Forget();
        Known.Claimed.Clear();
    }

    sealed class State
    {
        public KeyedReadCache<DailyStatusResponse> Status { get; } = new(TimeSpan.FromSeconds(60), static answer => answer.ok);
        public KeyedReadCache<DailyOverviewResponse> Overview { get; } = new(TimeSpan.FromSeconds(60), static answer => answer.ok);
        public HashSet<(string Day, string Season)> Claimed { get; } = [];

        public void Forget()
        {
            Status.Invalidate();
            Overview.Invalidate();
        }
    }
}
