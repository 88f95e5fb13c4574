using Engine;
using OutGame.Backend;
using OutGame.Boot;
using OutGame.IAP;

namespace OutGame.Auth;

/// <summary>Where everything ends that was remembered of an account.</summary>
public static class AccountScopedCacheCoordinator
{
    /// <summary>Whoever waits for the server compares it before and after: an answer belongs to the account that asked.</summary>
    public static int CurrentGeneration => Game.Own<Boundary>().Generation;

    /// <summary>That account plays from now on. Whoever signs in again finds all as it was.</summary>
    public static void Enter(string uid)
    {
        Boundary boundary = Game.Own<Boundary>();
        if (boundary.Owner is { } before && before != uid) ClearAll();
        boundary.Owner = uid;
    }

    /// <summary>Another account plays from now on.</summary>
    public static void ClearAll()
    {
        Game.Own<Boundary>().Generation++;
        BackendClients.ResetAccountScopedReadCaches();
        KarmaManager.ClearAccountScopedCache();
        ClaimPendingOverlay.ClearAccountScopedCache();
        MailService.ClearAccountScopedCache();
        DailyService.ClearAccountScopedCache();
        ExchangePendingOverlay.ClearAccountScopedCache();
        EquipmentService.ClearAccountScopedCache();
        StoneManager.InstanceOrNone?.ForgetUnconfirmed();
        ShopManager.ClearAccountScopedCache();
        BorderBlockadeService.ClearAccountScopedCache();
        LeaderboardService.ClearAccountScopedCache();
        LimitedPackageCampService.ClearAccountScopedCache();
        DailyQuestService.ClearAccountScopedCache();
        PassService.ClearAccountScopedCache();
        DailyQuestManager.InstanceOrNone?.Forget();
        UserProfileService.ClearAccountScopedCache();
        PreloadSessionCache.Instance.Clear();
    }

    sealed class Boundary
    {
        public int Generation { get; set; }

        /// <summary>Null until somebody has signed in.</summary>
        public string? Owner { get; set; }
    }
}
