using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Begins the game anew after a change of the account, so that nothing of the last account is left in it.
/// </summary>
sealed class AuthRestarts(AuthManager auth)
{
    /// <summary>
    /// How long the player waits for his last rewards to reach the server, before he is told that he has to stay.
    /// </summary>
    const int DeliveryMilliseconds = 4000;

    /// <summary>True when nothing is lost by leaving the account. Otherwise the player reads why he stays.</summary>
    public async Task<bool> MayLeave(string? uid)
    {
        int untold = await AccountScopedCacheCoordinator.TryPrepareAccountBoundaryAsync(uid, DeliveryMilliseconds);
        bool isDelivered = untold == 0 && await DurableOutboundQueue.TryDeliverAsync(uid, DeliveryMilliseconds);
        if (isDelivered)
            return true;
        auth.Tell(DurableOutboundQueue.IsWaitingForRoom(uid) ? "account.rewards_need_room" : "account.rewards_wait");
        return false;
    }

    /// <param name="previousUid">
    /// The account that is left for good, whose waiting calls to the server are dropped. Null keeps them.
    /// </param>
    public void AfterAccountChange(string? previousUid)
    {
        // After these changes, the new game needs what was just found out about the account.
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
        // The last player may have skipped the lessons. The next one has learnt to play elsewhere, and isn't reminded.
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
        // The server gets the newest save, since the player may go on with another device.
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

    /// <summary>
    /// Deletes the account at once. This is only for those who build the game: players have a month to think again.
    /// </summary>
    /// <param name="resetCloudSave">False keeps the account, and only signs out.</param>
    /// <exception cref="InvalidOperationException">The player has to be a developer, and isn't.</exception>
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

    /// <summary>Begins the game anew, and changes nothing else.</summary>
    public static void FromBoot(string reason)
    {
        AccountRestartCoordinator.Mark(AccountRestartStage.PrepareCleanRestart, reason);
        ConnectionNotices.RestartToTitle(reason);
    }

    /// <summary>Deletes the account at the server, and then its save on this device.</summary>
    static async Task Erase()
    {
        ServerAnswer<AuthDeleteCurrentUserResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.DeleteCurrentUserAsync(CancellationToken.None)
        );
        if (answer.Granted is null)
            throw answer.Problem ?? new InvalidOperationException($"{answer}");
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.ResetLocalToDefault(validate: true, writeToDisk: false);
        // Otherwise the end of the game would write a save for the deleted account.
        save.HoldBackForGood();
    }

    /// <summary>Signs out. The account's key and save stay on this device.</summary>
    void Leave(string? uid)
    {
        // If the game is closed now, the next start must not lead a new player into this camp.
        StartScene.AskFirst();
        auth.Service.SignOut();
        auth.PlayerData.ClearLocalCache(saveImmediately: false);
        AuthManager.ClearManualReauthRequired();
        AccountScopedCacheCoordinator.ClearAll();
        AccountScopedCacheCoordinator.ClearDurableQueueForUid(uid);
    }
}
