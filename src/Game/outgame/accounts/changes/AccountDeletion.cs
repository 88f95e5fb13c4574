using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>How it ended when somebody wanted to keep an account that was to be deleted.</summary>
public enum AccountDeletionRecoveryOutcome
{
    Recovered = 0,
    WrongAccount = 1,
    Canceled = 2,
    AccountUnavailable = 3,
    Failed = 4,
}

/// <summary>
/// An account goes a month after its owner has asked for it, and until then he may come back. On this device it is left
/// at once; its key and its save stay for him.
/// </summary>
sealed class AccountDeletion(AuthManager auth)
{
    static IdentityService Identity => Game.Of<IdentityService>();

    /// <summary>True when the server has taken it and a new game begins.</summary>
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

    async Task<bool> Request()
    {
        AuthRuntimeContext account = AuthRuntimeContext.Instance;
        string? uid = account.FirebaseUid;
        AuthProviderType provider = AuthService.InferProviderForUi(account.CurrentAuth?.FirebaseUser);
        // A guest could never come back.
        if (
            string.IsNullOrWhiteSpace(uid)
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
            return Refuse("an odd answer");
        account.OverrideAccountStatus(AccountStatusValues.DeletionRequested, null, answer.deletionScheduledAt);
        if (await LetGo(new(uid, provider, answer.deletionScheduledAt, "")))
        {
            Game.Own<AccountPassage>().GoesAt = answer.deletionScheduledAt;
            return true;
        }
        bool stays = await TakeBack(uid);
        if (!stays)
            Log.Warning("[account] the wish to delete it stands, and he is still here");
        auth.Tell(stays ? "account.delete_no_new" : "account.keep_failed");
        return false;
    }

    bool Refuse(string why)
    {
        Log.Warning($"[account] the account stays: {why}");
        auth.Tell("account.delete_failed");
        return false;
    }

    /// <summary>
    /// The account goes in its time, and somebody else plays here: who has played before him on this device, or else
    /// somebody new. False when nothing has changed.
    /// </summary>
    public async Task<bool> LetGo(AccountDeletionRecoveryState.Marker marker)
    {
        if (AuthService.HasPendingCredentialCommit || !AuthManager.TryBeginAccountChange())
            return false;
        try
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            // Closing would write it for somebody else.
            if (save.CanSave && !await save.SaveToDisk())
                return false;
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.DeleteReturn,
                marker.TargetUid,
                requiresCloudSnapshot: false
            );
            StartScene.AskFirst();
            auth.Service.SignOut();
            // From here on there is no way back without him, so whatever fails, he goes on.
            await Guard("coming back to the one before", async () =>
            {
                if (marker.SourceUid.Length > 0 && marker.SourceUid != marker.TargetUid)
                    await Identity.SignInAgainAsync(marker.SourceUid, CancellationToken.None);
            });
            await Guard("forgetting the account", () =>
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

    /// <summary>Whoever is signed in keeps his account.</summary>
    public async Task<bool> Cancel()
    {
        if (!BackendFeatureFlags.UseAccountDeletionGrace)
            return false;
        auth.LetPress(false);
        auth.Tell("account.keeping");
        try
        {
            return AuthRuntimeContext.Uid is { Length: > 0 } uid
                && uid == IdentityService.LiveUid
                && await TakeBack(uid);
        }
        finally
        {
            auth.LetPress(true);
        }
    }

    /// <summary>Signs in to the account that was to be deleted, and keeps it.</summary>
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
            AccountDeletionRecoveryOutcome outcome = await Return(marker);
            if (
                outcome
                is AccountDeletionRecoveryOutcome.WrongAccount
                    or AccountDeletionRecoveryOutcome.AccountUnavailable
            )
                await LateSignIns.BringBack(before);
            return outcome;
        }
        catch (AuthCanceledException)
        {
            await LateSignIns.BringBack(before);
            return AccountDeletionRecoveryOutcome.Canceled;
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] it could not be kept: {problem.GetType().Name}");
            // Nobody else was let in: the account is looked at first.
            if (
                problem
                is AuthExistingAccountPreflightException { InnerException: null }
                    or AuthExistingAccountNoDataException
            )
                return AccountDeletionRecoveryOutcome.WrongAccount;
            if (problem is not (AuthCommitPendingException or AuthCommitTimeoutException))
                await LateSignIns.BringBack(before);
            return AccountDeletionRecoveryOutcome.Failed;
        }
        finally
        {
            auth.LetPress(true);
            AuthManager.EndAccountChange();
        }
    }

    async Task<AccountDeletionRecoveryOutcome> Return(AccountDeletionRecoveryState.Marker marker)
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
        if (await AccountRestoring.AskStatus(marker.TargetUid) is not { } status)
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
            beforeSuccess: Keep
        );
        if (entry != AutoSignInResult.Success)
            return AccountDeletionRecoveryOutcome.Failed;
        AuthManager.ClearSkipAutoSignInOnceFlag();
        return AccountDeletionRecoveryOutcome.Recovered;

        async Task<bool> Keep() =>
            (!mustCancel || await TakeBack(marker.TargetUid)) && AccountDeletionRecoveryState.Clear();
    }

    /// <summary>True when the account stays for good.</summary>
    static async Task<bool> TakeBack(string uid)
    {
        ServerAnswer<AccountCancelDeletionResponse> said = await BackendClient.Ask(
            BackendClients.Account.CancelDeletionAsync(CancellationToken.None)
        );
        if (said.Granted is not { status: AccountStatusValues.Normal } answer || answer.uid != uid)
            return false;
        AuthRuntimeContext.Instance.OverrideAccountStatus(answer.status, "", "");
        return true;
    }

    static async Task Guard(string what, Func<Task> work)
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
