using Engine;
using OutGame.Backend;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>The result of signing this device in to an existing account.</summary>
public enum RestoreExistingAccountOutcome
{
    Success = 0,
    SameAccountNoop = 1,
    DuplicateInFlight = 2,
    CommitPending = 3,
    Timeout = 4,
    NoRestorableData = 5,
    PendingDeletion = 6,
    Canceled = 7,
    Failed = 8,
}

/// <summary>
/// Signs this device in to an account that exists already. The account is checked before anything changes. After a
/// failure, the previous account is signed in again.
/// </summary>
sealed class AccountRestoring(AuthManager auth)
{
    /// <summary>The server doesn't say whether the account has a game.</summary>
    internal const string NotChecked = "account.data_unknown";

    const string NoGame = "UI_Auth_RestoreNoData_Info",
        NoGameInAccount = "account.no_game_in_account";

    public async Task<RestoreExistingAccountOutcome> Run(AuthProviderType target, string? fromUid)
    {
        if (!BackendFeatureFlags.UseAccountLinking || !BackendFeatureFlags.UseAccountRestoreLogin)
            return RestoreExistingAccountOutcome.Failed;
        if (AuthService.HasPendingCredentialCommit || !AuthManager.TryBeginAccountChange())
            return RestoreExistingAccountOutcome.DuplicateInFlight;
        var before = PreviousSession.Of(AuthRuntimeContext.Instance);
        try
        {
            AuthManager.ClearAccountBoundaryProcessCaches("restore_begin", clearRestoreVerifiedSession: true);
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.RestoreExistingAccount,
                fromUid,
                requiresCloudSnapshot: true
            );
            auth.LetPress(false);
            auth.Tell("UI_Auth_RequestInProgress_Info");
            return await Go(target, fromUid, before);
        }
        catch (Exception problem)
        {
            return await Explain(problem, before);
        }
        finally
        {
            AuthManager.EndAccountChange();
            auth.LetPress(true);
        }
    }

    /// <summary>
    /// Makes that account the one that plays. The save of the previous account is written first, and not changed any
    /// more. Its calls that still wait for the server are dropped.
    /// </summary>
    /// <param name="left">The account that has played until now.</param>
    internal async Task Enter(AuthResult result, AccountStatusGetResponse? status, string? left)
    {
        AccountScopedCacheCoordinator.ClearDurableQueueForUid(left);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CanSave)
        {
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
            await save.SaveToDisk();
            save.HoldBackForGood();
        }
        (PlayerDataService.AuthRecord record, bool isNew) = auth.PlayerData.UpsertAuthRecord(result);
        AccountScopedCacheCoordinator.End();
        AuthRuntimeContext.Instance.SetSession(result, record);
        AuthRuntimeContext.Instance.SetAccountStatus(status);
        AccountRestartCoordinator.Mark(AccountRestartStage.PersistTarget, $"isNew={isNew}");
        GameCloudSaveAdapter.RequestForceCloudPullOnNextBoot("existing_account_login");
    }

    /// <summary>Null when the server doesn't say whether the account may play.</summary>
    internal static async Task<AccountStatusGetResponse?> AskStatus(string uid)
    {
        ServerAnswer<AccountStatusGetResponse> answer = await BackendClient.Ask(
            BackendClients.Account.GetAccountStatusAsync(CancellationToken.None)
        );
        bool isKnown = answer.Granted?.uid == uid && !string.IsNullOrWhiteSpace(answer.Granted.status);
        return isKnown ? answer.Granted : null;
    }

    /// <summary>The key of what the player reads if nobody has played in that account; null otherwise.</summary>
    internal static string? TextIfEmpty(RestorableAccountSummaryResponse summary) =>
        summary.hasRestorableState || summary.hasAnyAuthorityData ? null
        : summary.hasLinkedAuth ? NoGameInAccount
        : NoGame;

    /// <summary>Tells the server of the change. Its answer doesn't matter.</summary>
    internal static Task Report(string? fromUid, string toUid) =>
        BackendClient.Ask(
            BackendClients.Auth.SwapToExistingUidAsync(
                new() { fromUid = fromUid ?? "", toUid = toUid },
                CancellationToken.None
            )
        );

    async Task<RestoreExistingAccountOutcome> Go(AuthProviderType target, string? fromUid, PreviousSession before)
    {
        if (!await auth.Restarts.MayLeave(fromUid))
        {
            AccountRestartCoordinator.FailAndRollback("pending_claims");
            return RestoreExistingAccountOutcome.Failed;
        }
        AccountRestartCoordinator.Mark(AccountRestartStage.CredentialCommit, $"target={target}");
        AuthResult result = await auth.Service.SignInWithExistingCredentialAsync(
            target,
            requireRestorableDataPreflight: true,
            expectedSourceUid: before.Uid,
            deletionRecoveryTargetUid: null
        );
        string uid = result.FirebaseUser?.UserId ?? throw new InvalidOperationException("Nobody was signed in.");
        if (uid == fromUid)
        {
            AccountRestartCoordinator.Complete("same_uid_noop");
            auth.Tell("UI_Auth_AlreadyCurrentAccount_Info");
            return RestoreExistingAccountOutcome.SameAccountNoop;
        }
        AccountRestartCoordinator.SetTargetUid(uid);
        if (result.IsFirebaseUserNew)
        {
            await GiveUp("new_uid", before);
            auth.Tell(NoGame);
            return RestoreExistingAccountOutcome.NoRestorableData;
        }
        AccountStatusGetResponse? status = BackendFeatureFlags.UseAccountStatus ? await AskStatus(uid) : new();
        if (await WhyNot(status, target, uid, fromUid, before) is { } refusal)
            return refusal;
        await ServerSignIn.TryRegister(result);
        if (await WhyNoGame(uid, fromUid, before) is { } lacking)
            return lacking;
        await Enter(result, status, before.Uid);
        await Report(fromUid, uid);
        string? token = await auth.Service.TryGetCurrentIdTokenAsync(timeoutSeconds: 5);
        var terms = new TermsInForce();
        await terms.Read();
        bool? areAccepted = await terms.AreAcceptedAtServer();
        RestoreVerifiedSession.Arm(uid, token, termsAccepted: areAccepted == true);
        AccountRestartCoordinator.Mark(
            AccountRestartStage.ArmRestoreCarryover,
            $"hasIdToken={!string.IsNullOrEmpty(token)}"
        );
        auth.Tell("account.restored");
        return RestoreExistingAccountOutcome.Success;
    }

    /// <summary>
    /// Null when the account may play. Otherwise the change has ended, and the player was told why. Only an account
    /// that is to be deleted stays signed in, since the title asks the player whether he keeps it.
    /// </summary>
    async Task<RestoreExistingAccountOutcome?> WhyNot(
        AccountStatusGetResponse? status,
        AuthProviderType target,
        string uid,
        string? fromUid,
        PreviousSession before
    )
    {
        if (status is null)
        {
            await GiveUp(SessionRecovery.StatusUnknown, before);
            auth.Tell("account.status_unknown");
            return RestoreExistingAccountOutcome.Failed;
        }
        if (
            status.status == AccountStatusValues.DeletionRequested
            && AccountDeletionRecoveryState.TrySave(uid, target, status.deletionScheduledAt, before.Uid ?? fromUid)
        )
            return RestoreExistingAccountOutcome.PendingDeletion;
        if (status.status is "" or AccountStatusValues.Normal)
            return null;
        auth.Tell("UI_Auth_AccountUnavailable_Info");
        await Report(fromUid, uid);
        await GiveUp("inactive_status", before);
        return RestoreExistingAccountOutcome.Failed;
    }

    /// <summary>
    /// Null when somebody has played in the account. Otherwise the change has ended, and the player was told why.
    /// </summary>
    async Task<RestoreExistingAccountOutcome?> WhyNoGame(string uid, string? fromUid, PreviousSession before)
    {
        ServerAnswer<RestorableAccountSummaryResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.GetRestorableAccountSummaryAsync(CancellationToken.None)
        );
        if (answer.Granted is not { } summary)
        {
            // Without an answer, the account may still have a game.
            await GiveUp(SessionRecovery.SummaryUnknown, before);
            auth.Tell(NotChecked);
            return RestoreExistingAccountOutcome.Failed;
        }
        if (TextIfEmpty(summary) is not { } told)
            return null;
        await Report(fromUid, uid);
        await GiveUp("no_restorable_data", before);
        auth.Tell(told);
        return RestoreExistingAccountOutcome.NoRestorableData;
    }

    async Task<RestoreExistingAccountOutcome> Explain(Exception problem, PreviousSession before)
    {
        Log.Warning($"[account] the existing account could not be opened: {problem.GetType().Name}");
        (string reason, string told, RestoreExistingAccountOutcome outcome) = problem switch
        {
            AuthExistingAccountNoDataException none => (
                "no_restorable_data_preflight",
                none.HasLinkedAuth ? NoGameInAccount : NoGame,
                RestoreExistingAccountOutcome.NoRestorableData
            ),
            AuthExistingAccountPreflightException => (
                "existing_account_preflight_failed",
                NotChecked,
                RestoreExistingAccountOutcome.Failed
            ),
            AuthCanceledException => ("canceled", "signin.cancelled", RestoreExistingAccountOutcome.Canceled),
            AuthCommitPendingException => (
                "commit_pending",
                "UI_Auth_RequestAlreadyInFlight_Info",
                RestoreExistingAccountOutcome.CommitPending
            ),
            AuthNativeCallbackTimeoutException => (
                "apple_native_callback_timeout",
                "UI_Auth_RequestDelayed_Info",
                RestoreExistingAccountOutcome.Timeout
            ),
            AuthCommitTimeoutException => (
                SessionRecovery.TooLate,
                "UI_Auth_RequestDelayed_Info",
                RestoreExistingAccountOutcome.Timeout
            ),
            _ => (
                $"exception:{problem.GetType().Name}",
                "account.restore_failed",
                RestoreExistingAccountOutcome.Failed
            ),
        };
        AccountRestartCoordinator.FailAndRollback(reason);
        auth.Tell(told);
        bool isStillHere =
            problem is AuthNativeCallbackTimeoutException
            && IdentityService.LiveUid is not null
            && IdentityService.LiveUid == before.Uid;
        // An earlier sign-in that took too long may still succeed. LateSignIns takes care of it then.
        if (problem is not AuthCommitPendingException && !isStillHere)
            await auth.Recovery.Run(before, reason);
        return outcome;
    }

    Task GiveUp(string reason, PreviousSession before)
    {
        AccountRestartCoordinator.FailAndRollback(reason);
        return auth.Recovery.Run(before, reason);
    }
}
