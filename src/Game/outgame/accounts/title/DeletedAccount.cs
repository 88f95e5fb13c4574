using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Somebody stands before the castle whose account is to be deleted, or who had to decide that when the game was
/// closed.
/// </summary>
sealed class DeletedAccount(AuthUiController title)
{
    /// <summary>
    /// Asks until he has decided. False when the title needn't look for anybody else: he is in, or the game begins
    /// anew.
    /// </summary>
    public async Task<bool> Settle()
    {
        string? problem = null;
        bool isWrong = false;
        AuthManager auth = AuthManager.Instance;
        while (
            AccountDeletionRecoveryState.TryLoad(out AccountDeletionRecoveryState.Marker? marker)
            && !await IsSettled(marker)
        )
        {
            title.indicator.Stop();
            AccountDeletionRecoveryDecision decision = await title.deletion.RequestDecisionAsync(
                marker,
                isWrong,
                problem
            );
            title.indicator.Start("UI_Loading_CheckAccount_Info");
            if (decision == AccountDeletionRecoveryDecision.KeepDeletion)
            {
                // He may have taken it back elsewhere while he was asked here.
                if (await IsSettled(marker))
                    return true;
                if (await auth.KeepPendingDeletionAndContinue(marker))
                    return false;
                isWrong = false;
                problem = Get("account.delete_no_new");
                continue;
            }
            AccountDeletionRecoveryOutcome outcome = await auth.RecoverPendingDeletionAsync(marker);
            if (outcome == AccountDeletionRecoveryOutcome.Recovered || !title.IsAlive)
                return false;
            isWrong = outcome == AccountDeletionRecoveryOutcome.WrongAccount;
            problem = Get(
                outcome switch
                {
                    AccountDeletionRecoveryOutcome.Canceled => "account.keep_canceled",
                    AccountDeletionRecoveryOutcome.AccountUnavailable => "account.keep_unavailable",
                    _ => "account.keep_failed",
                }
            );
        }
        return true;
    }

    /// <summary>He has just signed in. True when he keeps his account, false when a new game begins.</summary>
    public async Task<bool> Ask()
    {
        AuthRuntimeContext account = AuthRuntimeContext.Instance;
        AuthProviderType provider = AuthService.InferProviderForUi(account.CurrentAuth?.FirebaseUser);
        var marker = new AccountDeletionRecoveryState.Marker(
            account.FirebaseUid ?? "",
            provider,
            account.DeletionScheduledAt ?? "",
            ""
        );
        // Closed now, the next start asks again. A guest is known by this device anyway.
        if (AuthManager.IsSupportedDeletionRecoveryProvider(provider))
            AccountDeletionRecoveryState.TrySave(marker.TargetUid, provider, marker.DeletionScheduledAt, null);
        string? problem = null;
        AuthManager auth = AuthManager.Instance;
        while (true)
        {
            title.indicator.Stop();
            bool goes =
                await title.deletion.RequestDecisionAsync(marker, wrongAccount: false, problem)
                == AccountDeletionRecoveryDecision.KeepDeletion;
            title.indicator.Start("UI_Loading_CheckAccount_Info");
            // It may have been settled elsewhere meanwhile.
            if (goes || !await auth.CancelDeletionAsync())
                await ServerSignIn.AskAgain();
            if (account.AccountStatus != AccountStatusValues.DeletionRequested && AccountDeletionRecoveryState.Clear())
                return true;
            if (goes && await auth.KeepPendingDeletionAndContinue(marker))
                return false;
            problem = Get(goes ? "account.delete_no_new" : "account.keep_failed");
        }
    }

    /// <summary>
    /// He has taken it back on another device, or it is gone: there is nothing left to decide, and the title goes on as
    /// at every start.
    /// </summary>
    static async Task<bool> IsSettled(AccountDeletionRecoveryState.Marker marker) =>
        IdentityService.LiveUid == marker.TargetUid
        && await AccountRestoring.AskStatus(marker.TargetUid) is { status: not AccountStatusValues.DeletionRequested }
        && AccountDeletionRecoveryState.Clear();

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
