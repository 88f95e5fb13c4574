using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Begins the game anew after a change of the account, so that nothing of the last account is left in it.
/// </summary>
static class AuthRestarts
{
    /// <param name="previousUid">
    /// The account that is left for good, whose waiting calls to the server are dropped. Null keeps them.
    /// </param>
    public static void AfterAccountChange(string? previousUid)
    {
        // The new game needs what was just found out about the account.
        AuthManager.ClearAccountBoundaryProcessCaches("account_changed", clearRestoreVerifiedSession: false);
        AccountScopedCacheCoordinator.ClearAll();
        AccountScopedCacheCoordinator.ClearDurableQueueForUid(previousUid);
        // The last player may have skipped the lessons. The next one has learnt to play elsewhere, and isn't reminded.
        if (previousUid is not null)
            Game.Own<UntaughtPresses>().Forget();
        FromBoot("account_changed");
    }

    /// <summary>Begins the game anew, and changes nothing else.</summary>
    public static void FromBoot(string reason)
    {
        OpenChange.Mark(AccountRestartStage.PrepareCleanRestart, reason);
        ConnectionNotices.RestartToTitle(reason);
    }
}
