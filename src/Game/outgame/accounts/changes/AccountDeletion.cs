using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>The result of trying to keep an account that is scheduled for deletion.</summary>
public enum AccountDeletionRecoveryOutcome
{
    Recovered = 0,
    WrongAccount = 1,
    Canceled = 2,
    AccountUnavailable = 3,
    Failed = 4,
}

/// <summary>
/// The deletion of an account. The server carries it out a month after the owner has asked for it, and until then he
/// may change his mind. This device signs out at once, but keeps the key and the save of the account.
/// </summary>
sealed class AccountDeletion(AuthManager auth)
{
    static IdentityService Identity => Game.Of<IdentityService>();

    /// <summary>True when the server has accepted the request. The game then begins anew.</summary>
    public async Task<bool> Ask()
    {
        if (
            AuthService.HasPendingCredentialCommit
            || AuthManager.IsAccountChangeUnderWay
            || !BackendFeatureFlags.UseAccountDeletionGrace
        )
            return false;
        auth.LetPress(false);
        auth.Tell("account.deleting");
        try
        {
            return await Request();
        }
        catch (Exception problem)
        {
            AccountRestartCoordinator.FailAndRollback($"delete_return_exception:{problem.GetType().Name}");
            return Refuse(problem.GetType().Name);
        }
        finally
        {
            auth.LetPress(true);
        }
    }

    /// <summary>
    /// Signs out and leaves the account to its deletion. The previous account of this device is signed in again, or a
    /// new one begins. False when nothing has changed.
    /// </summary>
    public async Task<bool> LetGo(AccountDeletionRecoveryState.Marker marker)
    {
        if (AuthService.HasPendingCredentialCommit || !AuthManager.TryBeginAccountChange())
            return false;
        try
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            // Written later, the save would belong to another account.
            bool isSaved = !save.CanSave || await save.SaveToDisk();
            if (!isSaved)
                return false;
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.DeleteReturn,
                marker.TargetUid,
                requiresCloudSnapshot: false
            );
            StartScene.AskFirst();
            auth.Service.SignOut();
            // There is no way back after signing out, so the next steps are taken even if one of them fails.
            await Try("signing in the previous account", async () =>
            {
                if (marker.SourceUid.Length > 0 && marker.SourceUid != marker.TargetUid)
                    await Identity.SignInAgainAsync(marker.SourceUid, CancellationToken.None);
            });
            await Try("forgetting the account", () =>
            {
                auth.PlayerData.ClearLocalCache(saveImmediately: false);
                ReleaseChannelContext.Clear();
                AccountScopedCacheCoordinator.ClearAll();
                AccountScopedCacheCoordinator.ClearDurableQueueForUid(marker.TargetUid);
                Game.Of<KeyValueStore>().Delete(BackendEtagCache.Key);
                return Task.CompletedTask;
            });
            AccountDeletionRecoveryState.Clear();
            AuthManager.ClearSkipAutoSignInOnceFlag();
            AuthManager.ClearManualReauthRequired();
            AccountRestartCoordinator.Complete("keep_pending_deletion_start_fresh");
            AuthRestarts.FromBoot("deletion_kept");
            return true;
        }
        finally
        {
            AuthManager.EndAccountChange();
        }
    }

    /// <summary>Cancels the deletion of the account that is signed in.</summary>
    public async Task<bool> Cancel()
    {
        if (!BackendFeatureFlags.UseAccountDeletionGrace)
            return false;
        auth.LetPress(false);
        auth.Tell("account.keeping");
        try
        {
            string uid = AuthRuntimeContext.Uid;
            return uid.Length > 0 && uid == IdentityService.LiveUid && await CancelAtServer(uid);
        }
        finally
        {
            auth.LetPress(true);
        }
    }

    /// <summary>Signs in to an account that is scheduled for deletion, and cancels that.</summary>
    public async Task<AccountDeletionRecoveryOutcome> Recover(AccountDeletionRecoveryState.Marker marker)
    {
        if (
            !BackendFeatureFlags.UseAccountDeletionGrace
            || AuthService.HasPendingCredentialCommit
            || !AuthManager.TryBeginAccountChange()
        )
            return AccountDeletionRecoveryOutcome.Failed;
        string? before = IdentityService.LiveUid;
        try
        {
            auth.LetPress(false);
            auth.Tell("account.looking");
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.RestoreExistingAccount,
                AuthRuntimeContext.Instance.FirebaseUid,
                requiresCloudSnapshot: true
            );
            AccountRestartCoordinator.SetTargetUid(marker.TargetUid);
            AccountDeletionRecoveryOutcome outcome = await SignInAndKeep(marker);
            // After any other failure the account may stay signed in, so that the next try needs no login.
            if (
                outcome
                is AccountDeletionRecoveryOutcome.WrongAccount
                    or AccountDeletionRecoveryOutcome.AccountUnavailable
            )
                await LateSignIns.BringBack(before);
            return outcome;
        }
        catch (Exception problem)
        {
            return await Explain(problem, before);
        }
        finally
        {
            auth.LetPress(true);
            AuthManager.EndAccountChange();
        }
    }

    async Task<bool> Request()
    {
        AuthRuntimeContext account = AuthRuntimeContext.Instance;
        string? uid = account.FirebaseUid;
        AuthProviderType provider = AuthService.InferProviderForUi(account.CurrentAuth?.FirebaseUser);
        // A guest could never come back to his account.
        if (
            uid is null
            || uid != IdentityService.LiveUid
            || !AccountDeletionRecoveryState.IsSupportedProvider(provider)
        )
            return Refuse($"not for {provider}");
        ServerAnswer<AccountRequestDeletionResponse> said = await BackendClient.Ask(
            BackendClients.Account.RequestDeletionAsync(CancellationToken.None)
        );
        if (said.Granted is not { } answer)
            return Refuse($"{said}");
        if (
            answer.uid != uid
            || answer.status != AccountStatusValues.DeletionRequested
            || string.IsNullOrWhiteSpace(answer.deletionScheduledAt)
        )
            return Refuse("the answer names another account or no time");
        account.OverrideAccountStatus(AccountStatusValues.DeletionRequested, null, answer.deletionScheduledAt);
        bool hasLeft = await LetGo(new(uid, provider, answer.deletionScheduledAt, ""));
        if (hasLeft)
        {
            Game.Own<AccountPassage>().GoesAt = answer.deletionScheduledAt;
            return true;
        }
        bool stays = await CancelAtServer(uid);
        if (!stays)
            Log.Warning("[account] it is still scheduled for deletion, though this device could not sign out");
        auth.Tell(stays ? "account.delete_no_new" : "account.keep_failed");
        return false;
    }

    bool Refuse(string why)
    {
        Log.Warning($"[account] the account stays: {why}");
        auth.Tell("account.delete_failed");
        return false;
    }

    /// <summary>Finds the outcome for a failure, and signs the previous account in again unless it still is.</summary>
    static async Task<AccountDeletionRecoveryOutcome> Explain(Exception problem, string? before)
    {
        if (problem is AuthCanceledException)
        {
            await LateSignIns.BringBack(before);
            return AccountDeletionRecoveryOutcome.Canceled;
        }
        Log.Warning($"[account] it could not be kept: {problem.GetType().Name}");
        // These come from the check before the sign-in, so the previous account is still signed in.
        if (
            problem
            is AuthExistingAccountPreflightException { InnerException: null }
                or AuthExistingAccountNoDataException
        )
            return AccountDeletionRecoveryOutcome.WrongAccount;
        // A sign-in that took too long may still succeed. LateSignIns takes care of it then.
        if (problem is not (AuthCommitPendingException or AuthCommitTimeoutException))
            await LateSignIns.BringBack(before);
        return AccountDeletionRecoveryOutcome.Failed;
    }

    async Task<AccountDeletionRecoveryOutcome> SignInAndKeep(AccountDeletionRecoveryState.Marker marker)
    {
        AuthResult? result =
            IdentityService.LiveUid == marker.TargetUid
                ? await auth.Service.BuildRestoredSessionResultAsync(Identity.CurrentUser)
                : await auth.Service.SignInWithExistingCredentialAsync(
                    marker.Provider,
                    requireRestorableDataPreflight: false,
                    expectedSourceUid: null,
                    deletionRecoveryTargetUid: marker.TargetUid
                );
        if (result?.FirebaseUser?.UserId != marker.TargetUid || result.IsFirebaseUserNew)
            return AccountDeletionRecoveryOutcome.WrongAccount;
        await ServerSignIn.TryRegister(result);
        AccountStatusGetResponse? status = await AccountRestoring.AskStatus(marker.TargetUid);
        if (status is null)
            return AccountDeletionRecoveryOutcome.Failed;
        bool mustCancel = status.status == AccountStatusValues.DeletionRequested;
        if (!mustCancel && status.status != AccountStatusValues.Normal)
            return AccountDeletionRecoveryOutcome.AccountUnavailable;
        AuthManager.ClearAccountBoundaryProcessCaches("deletion_recovery_finalize", clearRestoreVerifiedSession: true);
        AccountScopedCacheCoordinator.ClearAll();
        if (marker.SourceUid != marker.TargetUid)
            AccountScopedCacheCoordinator.ClearDurableQueueForUid(marker.SourceUid);
        AutoSignInResult entry = await auth.Finalization.Run(
            result,
            isAuto: false,
            needsSaveOfServer: true,
            beforeSuccess: CancelDeletion
        );
        if (entry != AutoSignInResult.Success)
            return AccountDeletionRecoveryOutcome.Failed;
        AuthManager.ClearSkipAutoSignInOnceFlag();
        return AccountDeletionRecoveryOutcome.Recovered;

        async Task<bool> CancelDeletion()
        {
            bool stays = !mustCancel || await CancelAtServer(marker.TargetUid);
            return stays && AccountDeletionRecoveryState.Clear();
        }
    }

    /// <summary>Cancels the deletion at the server. True when the account stays.</summary>
    static async Task<bool> CancelAtServer(string uid)
    {
        ServerAnswer<AccountCancelDeletionResponse> said = await BackendClient.Ask(
            BackendClients.Account.CancelDeletionAsync(CancellationToken.None)
        );
        if (said.Granted is not { status: AccountStatusValues.Normal } answer || answer.uid != uid)
            return false;
        AuthRuntimeContext.Instance.OverrideAccountStatus(answer.status, "", "");
        return true;
    }

    static async Task Try(string what, Func<Task> work)
    {
        try
        {
            await work();
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] {what} has failed: {problem.GetType().Name}");
        }
    }
}
