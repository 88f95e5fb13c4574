using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>How a try to keep an account that was to be deleted has ended.</summary>
public enum AccountDeletionRecoveryOutcome
{
    Recovered = 0,
    WrongAccount = 1,
    Canceled = 2,
    AccountUnavailable = 3,
    Failed = 4,
}

/// <summary>
/// Deletes an account a month after its owner has asked for it. Until then he may come back. This device leaves the
/// account at once, and keeps its key and its save.
/// </summary>
sealed class AccountDeletion(AuthManager auth)
{
    static IdentityService Identity => Game.Of<IdentityService>();

    /// <summary>True when the server has taken the wish, and a new game begins.</summary>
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
    /// Leaves the account to its deletion. The account that has played on this device before it comes back, or a new
    /// one begins. False when nothing has changed.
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
            // The account is signed out now, so the way goes on whatever fails.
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

    /// <summary>Takes back the wish to delete the account that is signed in.</summary>
    public async Task<bool> Cancel()
    {
        if (!BackendFeatureFlags.UseAccountDeletionGrace)
            return false;
        auth.LetPress(false);
        auth.Tell("account.keeping");
        try
        {
            string uid = AuthRuntimeContext.Uid;
            return uid.Length > 0 && uid == IdentityService.LiveUid && await TakeBack(uid);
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
        bool hasLeft = await LetGo(new(uid, provider, answer.deletionScheduledAt, ""));
        if (hasLeft)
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

    /// <summary>Also brings back the account before, unless it is still signed in.</summary>
    static async Task<AccountDeletionRecoveryOutcome> Explain(Exception problem, string? before)
    {
        if (problem is AuthCanceledException)
        {
            await LateSignIns.BringBack(before);
            return AccountDeletionRecoveryOutcome.Canceled;
        }
        Log.Warning($"[account] it could not be kept: {problem.GetType().Name}");
        // The account is looked at before anybody is signed in.
        if (
            problem
            is AuthExistingAccountPreflightException { InnerException: null }
                or AuthExistingAccountNoDataException
        )
            return AccountDeletionRecoveryOutcome.WrongAccount;
        // A sign-in that is still under way is settled when it has ended.
        if (problem is not (AuthCommitPendingException or AuthCommitTimeoutException))
            await LateSignIns.BringBack(before);
        return AccountDeletionRecoveryOutcome.Failed;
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
            beforeSuccess: Keep
        );
        if (entry != AutoSignInResult.Success)
            return AccountDeletionRecoveryOutcome.Failed;
        AuthManager.ClearSkipAutoSignInOnceFlag();
        return AccountDeletionRecoveryOutcome.Recovered;

        async Task<bool> Keep()
        {
            bool stays = !mustCancel || await TakeBack(marker.TargetUid);
            return stays && AccountDeletionRecoveryState.Clear();
        }
    }

    /// <summary>Takes back the wish at the server. True when the account stays.</summary>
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
