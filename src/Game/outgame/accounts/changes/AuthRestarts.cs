using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Each change of the account ends with a game that begins anew: nothing of the one before can be left in it then.
/// </summary>
sealed class AuthRestarts(AuthManager auth)
{
    /// <summary>For what the player was promised and the server hasn't heard of.</summary>
    public const int DeliveryMilliseconds = 4000;

    const string Waiting = "account.rewards_wait";

    /// <summary>True when nothing would be lost by leaving that account; otherwise he reads why he stays.</summary>
    public async Task<bool> MayLeave(string? uid)
    {
        int untold = await AccountScopedCacheCoordinator.TryPrepareAccountBoundaryAsync(uid, DeliveryMilliseconds);
        if (untold == 0 && await DurableOutboundQueue.TryDeliverAsync(uid, DeliveryMilliseconds))
            return true;
        auth.Tell(DurableOutboundQueue.IsWaitingForRoom(uid) ? "account.rewards_need_room" : Waiting);
        return false;
    }

    /// <param name="previousUid">Whoever is left for good; null when the same one goes on.</param>
    public void AfterAccountChange(string? previousUid)
    {
        // What was just found out about the account is asked no second time.
        bool isVerified =
            AccountRestartCoordinator.CurrentFlow
            is AccountRestartFlow.RestoreExistingAccount
                or AccountRestartFlow.SwapExistingAccount;
        AuthManager.ClearAccountBoundaryProcessCaches(
            "restart_after_account_change",
            clearRestoreVerifiedSession: !isVerified
        );
        AccountScopedCacheCoordinator.ClearAll();
        AccountScopedCacheCoordinator.ClearDurableQueueForUid(previousUid);
        // Only the guest before him had skipped the lessons.
        if (previousUid is not null)
            Game.Own<UntaughtPresses>().Forget();
        FromBoot("account_changed");
    }

    public async Task SignOut()
    {
        string? uid = AuthRuntimeContext.Instance.FirebaseUid;
        if (!await MayLeave(uid))
        {
            auth.LetPress(true);
            return;
        }
        // What he has played since the last copy waits for him on all his machines.
        await SaveLoadDataManager.Instance.Copies.Finish();
        AuthManager.ClearAccountBoundaryProcessCaches("logout_begin", clearRestoreVerifiedSession: true);
        AccountRestartCoordinator.BeginTransition(AccountRestartFlow.Logout, uid, requiresCloudSnapshot: false);
        try
        {
            Leave(uid);
        }
        catch (Exception problem)
        {
            AccountRestartCoordinator.FailAndRollback($"logout_exception:{problem.GetType().Name}");
            throw;
        }
        StartScene.AskWho();
        AccountRestartCoordinator.Complete("logout_signed_out");
        FromBoot("signed_out");
    }

    /// <summary>For those who build the game. Players have a month to think again.</summary>
    /// <exception cref="InvalidOperationException">He is no developer.</exception>
    public async Task Reset(bool resetCloudSave, bool requireDevConfirmation)
    {
        if (requireDevConfirmation && !ReleaseChannelGate.AllowCheatMenu())
            throw new InvalidOperationException(
                "AccountResetAsync is dev/admin only. Use RequestDeletionAsync for end-user grace flow."
            );
        auth.Tell("account.resetting");
        auth.LetPress(false);
        string? uid = AuthRuntimeContext.Instance.FirebaseUid;
        try
        {
            if (!await MayLeave(uid))
            {
                auth.LetPress(true);
                return;
            }
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.DeleteReturn,
                uid,
                requiresCloudSnapshot: false
            );
            if (resetCloudSave)
                await Erase();
            Leave(uid);
            ReleaseChannelContext.Clear();
            Game.Of<KeyValueStore>().Delete(BackendEtagCache.Key);
            AuthManager.SetSkipAutoSignInOnceFlag();
            AccountRestartCoordinator.Complete("account_reset_signed_out");
            FromBoot("account_reset");
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] the account could not be reset: {problem.GetType().Name}");
            AccountRestartCoordinator.FailAndRollback("account_reset_exception");
            auth.Tell("account.reset_failed");
            auth.LetPress(true);
        }
    }

    /// <summary>At the server, and then here.</summary>
    static async Task Erase()
    {
        ServerAnswer<AuthDeleteCurrentUserResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.DeleteCurrentUserAsync(CancellationToken.None)
        );
        if (answer.Granted is null)
            throw answer.Problem ?? new InvalidOperationException($"{answer}");
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.ResetLocalToDefault(validate: true, writeToDisk: false);
        // Closing would write it for somebody who is gone.
        save.SetAutoCommitSuppressed(true);
    }

    /// <summary>A fresh game, and nothing else changes.</summary>
    public static void FromBoot(string reason)
    {
        AccountRestartCoordinator.Mark(AccountRestartStage.PrepareCleanRestart, reason);
        ConnectionNotices.RestartToTitle(reason);
    }

    /// <summary>Nobody is signed in any more. His key and his save wait for him on this device.</summary>
    void Leave(string? uid)
    {
        // Closed now, the next start must not take somebody new into this camp.
        StartScene.AskFirst();
        auth.Service.SignOut();
        auth.PlayerData.ClearLocalCache(saveImmediately: false);
        AuthManager.ClearManualReauthRequired();
        AccountScopedCacheCoordinator.ClearAll();
        AccountScopedCacheCoordinator.ClearDurableQueueForUid(uid);
    }
}
