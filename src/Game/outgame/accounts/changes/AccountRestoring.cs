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

/// <summary>Signs this device in to an account that exists already, which is checked before anything changes.</summary>
/// <param name="from">The account that plays until then.</param>
sealed class AccountRestoring(AuthManager auth, AuthProviderType target, string? from)
    : AccountChange<RestoreExistingAccountOutcome>(auth, AccountRestartFlow.RestoreExistingAccount, from)
{
    protected override string Doing => "UI_Auth_RequestInProgress_Info";
    protected override RestoreExistingAccountOutcome Failed => RestoreExistingAccountOutcome.Failed;
    protected override string FailedWords => "account.restore_failed";
    protected override RestoreExistingAccountOutcome Busy => RestoreExistingAccountOutcome.DuplicateInFlight;
    protected override bool IsLeaving => true;
    protected override bool NeedsSaveOfTarget => true;

    protected override async Task<AccountEnd<RestoreExistingAccountOutcome>> Go()
    {
        OpenChange.Mark(AccountRestartStage.CredentialCommit, $"target={target}");
        AuthResult result = await Auth.Service.SignInWithExistingCredentialAsync(
            target,
            requireRestorableDataPreflight: true,
            expectedSourceUid: From,
            deletionRecoveryTargetUid: null
        );
        string uid = result.FirebaseUser?.UserId ?? throw new InvalidOperationException("Nobody was signed in.");
        if (uid == From)
        {
            OpenChange.Complete("same_uid_noop");
            return new(RestoreExistingAccountOutcome.SameAccountNoop, Auth.Tell("UI_Auth_AlreadyCurrentAccount_Info"));
        }
        OpenChange.Aim(uid);
        if (result.IsFirebaseUserNew)
            return GiveUp(RestoreExistingAccountOutcome.NoRestorableData, OtherAccount.NoGame, "new_uid");
        AccountStatusGetResponse? status = await OtherAccount.AskStatus(uid);
        if (await WhyNot(status, uid) is { } refusal)
            return refusal;
        await ServerSignIn.TryRegister(result);
        if (await OtherAccount.WhyNoGame() is { } lacking)
        {
            // Without an answer, the account may still have a game.
            if (lacking == OtherAccount.NotChecked)
                return Unanswered(lacking, "summary_probe_failed");
            await OtherAccount.Report(From, uid);
            return GiveUp(RestoreExistingAccountOutcome.NoRestorableData, lacking, "no_restorable_data");
        }
        await OtherAccount.Enter(Auth, result, status);
        await OtherAccount.Report(From, uid);
        await HandOn(uid);
        return BeginAnew(RestoreExistingAccountOutcome.Success, "account.restored", () =>
            AuthRestarts.AfterAccountChange(From)
        );
    }

    protected override RestoreExistingAccountOutcome OutcomeOf(Exception problem) =>
        problem switch
        {
            AuthExistingAccountNoDataException => RestoreExistingAccountOutcome.NoRestorableData,
            AuthCanceledException => RestoreExistingAccountOutcome.Canceled,
            AuthCommitPendingException => RestoreExistingAccountOutcome.CommitPending,
            AuthNativeCallbackTimeoutException or AuthCommitTimeoutException => RestoreExistingAccountOutcome.Timeout,
            _ => Failed,
        };

    /// <summary>
    /// Null when the account may play. One that is to be deleted stays signed in, since the title asks the player
    /// whether he keeps it.
    /// </summary>
    async Task<AccountEnd<RestoreExistingAccountOutcome>?> WhyNot(AccountStatusGetResponse? status, string uid)
    {
        if (status is null)
            return Unanswered("account.status_unknown", "status_probe_failed");
        if (
            status.status == AccountStatusValues.DeletionRequested
            && AccountDeletionRecoveryState.TrySave(uid, target, status.deletionScheduledAt, From)
        )
            return GoOnAtTitle(RestoreExistingAccountOutcome.PendingDeletion, static () =>
                AuthRestarts.FromBoot("restore_pending_deletion")
            );
        if (status.status == AccountStatusValues.Normal)
            return null;
        await OtherAccount.Report(From, uid);
        return GiveUp(Failed, "UI_Auth_AccountUnavailable_Info", "inactive_status");
    }

    /// <summary>
    /// A guest who has reached the other account isn't sent back only because the server didn't answer a question about
    /// it. The title of the next game repeats that.
    /// </summary>
    AccountEnd<RestoreExistingAccountOutcome> Unanswered(string told, string reason) =>
        AuthRuntimeContext.Instance.CurrentAuth is { Provider: AuthProviderType.Guest }
            ? GoOnAtTitle(Failed, static () => AuthRestarts.AfterAccountChange(null))
            : GiveUp(Failed, told, reason);

    /// <summary>Tells the next game what the server has just said, so that it needn't ask again.</summary>
    async Task HandOn(string uid)
    {
        string? token = await Auth.Service.TryGetCurrentIdTokenAsync(timeoutSeconds: 5);
        var terms = new TermsInForce();
        await terms.Read();
        bool? areAccepted = await terms.AreAcceptedAtServer();
        RestoreVerifiedSession.Arm(uid, token, termsAccepted: areAccepted == true);
        OpenChange.Mark(AccountRestartStage.ArmRestoreCarryover, $"hasIdToken={!string.IsNullOrEmpty(token)}");
    }
}
