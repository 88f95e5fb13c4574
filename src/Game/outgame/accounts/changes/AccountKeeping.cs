using OutGame.Backend;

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
/// Signs in to an account that is scheduled for deletion, and cancels that. The title does it before anybody plays.
/// </summary>
sealed class AccountKeeping(AuthManager auth, AccountDeletionRecoveryState.Marker marker)
    : AccountChange<AccountDeletionRecoveryOutcome>(
        auth,
        AccountRestartFlow.RestoreExistingAccount,
        IdentityService.LiveUid
    )
{
    const string WrongAccount = "UI_Account_DeletionRecoveryWrongAccount_Info";

    protected override string Doing => "account.looking";
    protected override AccountDeletionRecoveryOutcome Failed => AccountDeletionRecoveryOutcome.Failed;
    protected override string FailedWords => "account.keep_failed";
    protected override bool IsLeaving => false;
    protected override bool IsPlaying => false;
    protected override bool NeedsSaveOfTarget => true;

    /// <summary>Cancels the deletion at the server. True when the account stays.</summary>
    public static async Task<bool> Cancel(string? uid)
    {
        ServerAnswer<AccountCancelDeletionResponse> said = await BackendClient.Ask(
            BackendClients.Account.CancelDeletionAsync(CancellationToken.None)
        );
        if (said.Granted is not { status: AccountStatusValues.Normal } answer || answer.uid != uid)
            return false;
        AuthRuntimeContext.Instance.OverrideAccountStatus(answer.status, "", "");
        return true;
    }

    protected override async Task<AccountEnd<AccountDeletionRecoveryOutcome>> Go()
    {
        string uid = marker.TargetUid;
        OpenChange.Aim(uid);
        AuthResult? result =
            From == uid
                ? await Auth.Service.TryRestoreCurrentFirebaseUserAsync()
                : await Auth.Service.SignInWithExistingCredentialAsync(
                    marker.Provider,
                    requireRestorableDataPreflight: false,
                    expectedSourceUid: null,
                    deletionRecoveryTargetUid: uid
                );
        if (result?.FirebaseUser?.UserId != uid || result.IsFirebaseUserNew)
            return GiveUp(AccountDeletionRecoveryOutcome.WrongAccount, WrongAccount, "deletion_recovery_wrong_account");
        await ServerSignIn.TryRegister(result);
        // From here on the account stays signed in after a failure, so that the next try needs no login.
        AccountStatusGetResponse? status = await OtherAccount.AskStatus(uid);
        if (status is null)
            return GoOnLater(Failed, FailedWords);
        bool mustCancel = status.status == AccountStatusValues.DeletionRequested;
        if (!mustCancel && status.status != AccountStatusValues.Normal)
            return GiveUp(
                AccountDeletionRecoveryOutcome.AccountUnavailable,
                "account.keep_unavailable",
                "deletion_recovery_unavailable"
            );
        // What the account before has still to tell the server waits for its return, since this may still fail.
        AccountScopedCacheCoordinator.ClearAll();
        AccountEnd<AutoSignInResult> entry = await Auth.Finalization.Run(
            new(result, IsAuto: false)
            {
                NeedsSaveOfServer = true,
                BeforeSuccess = async () => (!mustCancel || await Cancel(uid)) && AccountDeletionRecoveryState.Clear(),
            }
        );
        return entry.Outcome == AutoSignInResult.Success
            ? new(AccountDeletionRecoveryOutcome.Recovered, entry.Told)
            : GoOnLater(Failed, FailedWords);
    }

    protected override AccountEnd<AccountDeletionRecoveryOutcome> Explain(Exception problem)
    {
        // Nobody plays yet, so most words of an AuthException, such as "You're still in your account", would be wrong.
        (AccountDeletionRecoveryOutcome outcome, string told) = problem switch
        {
            AuthCanceledException => (AccountDeletionRecoveryOutcome.Canceled, "account.keep_canceled"),
            AuthExistingAccountPreflightException { IsWrongAccount: true } or AuthExistingAccountNoDataException => (
                AccountDeletionRecoveryOutcome.WrongAccount,
                WrongAccount
            ),
            _ => (Failed, FailedWords),
        };
        return GiveUp(outcome, told, $"exception:{problem.GetType().Name}");
    }
}
