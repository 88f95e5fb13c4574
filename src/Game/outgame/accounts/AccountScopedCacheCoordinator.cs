using Engine;
using OutGame.Backend;
using OutGame.Boot;
using OutGame.IAP;

namespace OutGame.Auth;

/// <summary>Where everything ends that was remembered of an account.</summary>
public static class AccountScopedCacheCoordinator
{
    /// <summary>In this order, after those who have registered by themselves.</summary>
    static readonly IReadOnlyList<(string Name, Action Clear)> _known =
    [
        ("UserProfileService", UserProfileService.ClearAccountScopedCache),
        ("PreloadSessionCache", static () => PreloadSessionCache.Instance.Clear()),
        ("MailService", MailService.ClearAccountScopedCache),
        ("DailyService", DailyService.ClearAccountScopedCache),
        ("DailyQuestService", static () =>
        {
            DailyQuestService.ClearAccountScopedCache();
            DailyQuestManager.Instance.Forget();
        }),
        ("AchievementManager", static () => AchievementManager.Instance.Forget()),
        ("EquipmentService", EquipmentService.ClearAccountScopedCache),
        ("StoneManager", static () => StoneManager.Instance.ForgetUnconfirmed()),
        ("PersistentItemManager", PersistentItemManager.ClearAccountScopedCache),
        ("KarmaManager", KarmaManager.ClearAccountScopedCache),
        ("ClaimPendingOverlay", ClaimPendingOverlay.ClearAccountScopedCache),
        ("ExchangePendingOverlay", ExchangePendingOverlay.ClearAccountScopedCache),
        ("DeferredTermsConsent", DeferredTermsConsent.ClearPending),
        ("BackendReadCaches", BackendClients.ResetAccountScopedReadCaches),
        ("PassService", PassService.ClearAccountScopedCache),
        ("LeaderboardService", LeaderboardService.ClearAccountScopedCache),
        ("LimitedPackageCampService", LimitedPackageCampService.ClearAccountScopedCache),
        ("ShopManager", ShopManager.ClearAccountScopedCache),
        ("BorderBlockadeService", BorderBlockadeService.ClearAccountScopedCache),
        ("CheatManager", CheatManager.ClearAccountScopedCache),
    ];

    /// <summary>Another number for each account that plays in this game.</summary>
    public static int CurrentGeneration => Game.Own<Boundary>().Generation;

    /// <summary>Another account was entered, and plays in the next game.</summary>
    public static bool IsOver => Game.Own<Boundary>().IsOver;

    /// <summary>For a cache that the list above can't know. Once for each game.</summary>
    public static void Register(string? serviceName, Action? clearer)
    {
        if (clearer is not null)
            Game.Own<Boundary>().Registered.Add((serviceName ?? "<unnamed>", clearer));
    }

    /// <summary>That account plays from now on. Whoever signs in again finds all as it was.</summary>
    public static void Enter(string uid)
    {
        Boundary boundary = Game.Own<Boundary>();
        if (boundary.Owner is { } before && before != uid)
            ClearAll();
        boundary.Owner = uid;
    }

    /// <summary>An answer belongs to the account that asked. Whoever waits for it in vain is cancelled here.</summary>
    /// <param name="generation">As it was when he asked.</param>
    /// <exception cref="OperationCanceledException">Another account plays by now.</exception>
    public static void ThrowIfLeft(int generation)
    {
        if (generation != CurrentGeneration)
            throw new OperationCanceledException("Another account plays by now.");
    }

    /// <summary>
    /// The game goes on until the next one begins. What it holds belongs to the account before, and no longer reaches
    /// the server, where it would count for the other.
    /// </summary>
    public static void End()
    {
        ClearAll();
        Game.Own<Boundary>().IsOver = true;
    }

    /// <summary>Another account plays from now on.</summary>
    public static void ClearAll()
    {
        Boundary boundary = Game.Own<Boundary>();
        // First: an answer that comes meanwhile is for the one before.
        boundary.Generation++;
        foreach ((string name, Action clear) in boundary.Registered.Concat(_known).ToArray())
            try
            {
                clear();
            }
            catch (Exception problem)
            {
                Log.Warning(
                    $"[account] {name} may still remember the account before: {problem.GetType().Name}: "
                        + $"{problem.Message}"
                );
            }
    }

    /// <summary>
    /// Tries to deliver what the player was promised; answers with how much of it still waits. Until that is nothing,
    /// the account isn't left.
    /// </summary>
    public static async Task<int> TryPrepareAccountBoundaryAsync(string? uid, int timeoutMs)
    {
        if (DurableOutboundQueue.CountPendingClaimItemsForUid(uid) == 0)
            return 0;
        int left = await DurableOutboundQueue.TryDrainClaimItemsForAccountBoundaryAsync(uid, timeoutMs);
        Log.Info($"[account] {left} rewards of {DurableOutboundQueue.UidSuffix(uid)} still wait for the server");
        return left;
    }

    /// <summary>What the server has not heard of an account that is left.</summary>
    public static void ClearDurableQueueForUid(string? previousUid)
    {
        if (string.IsNullOrEmpty(previousUid))
            return;
        try
        {
            DurableOutboundQueue.ClearForUid(previousUid);
        }
        catch (Exception problem)
        {
            Log.Error("[account] what waits for the account before is still there", problem);
        }
    }

    sealed class Boundary
    {
        public int Generation { get; set; }
        public bool IsOver { get; set; }

        /// <summary>Null until somebody has signed in.</summary>
        public string? Owner { get; set; }

        public List<(string Name, Action Clear)> Registered { get; } = [];
    }
}
