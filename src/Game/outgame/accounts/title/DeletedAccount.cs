using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Asks a player whether he keeps an account that is to be deleted. He may have left that question open when the game
/// was closed.
/// </summary>
sealed class DeletedAccount(AuthUiController title)
{
    /// <summary>
    /// Asks until the player has decided. False when the title needn't look for another account: he is in, or the game
    /// begins anew.
    /// </summary>
    public async Task<bool> Settle()
    {
        string? problem = null;
        bool isWrong = false;
        AuthManager auth = AuthManager.Instance;
        while (AccountDeletionRecoveryState.TryLoad(out AccountDeletionRecoveryState.Marker? marker))
        {
            bool isSettled = await TrySettle(marker);
            if (isSettled)
                return true;
            title.indicator.Stop();
            AccountDeletionRecoveryDecision decision = await title.deletion.RequestDecisionAsync(
                marker,
                isWrong,
                problem
            );
            title.indicator.Start("UI_Loading_CheckAccount_Info");
            if (decision == AccountDeletionRecoveryDecision.KeepDeletion)
            {
                // The player may have kept the account on another device meanwhile.
                if (await TrySettle(marker))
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

    /// <summary>
    /// Asks a player who has just signed in. True when he keeps his account, false when a new game begins.
    /// </summary>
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
        // If the game is closed now, the next start asks again. A guest needs no marker, since this device knows him
        // anyway.
        if (AuthManager.IsSupportedDeletionRecoveryProvider(provider))
            AccountDeletionRecoveryState.TrySave(marker.TargetUid, provider, marker.DeletionScheduledAt, null);
        string? problem = null;
        AuthManager auth = AuthManager.Instance;
        while (true)
        {
            title.indicator.Stop();
            AccountDeletionRecoveryDecision decision = await title.deletion.RequestDecisionAsync(
                marker,
                wrongAccount: false,
                problem
            );
            bool goes = decision == AccountDeletionRecoveryDecision.KeepDeletion;
            title.indicator.Start("UI_Loading_CheckAccount_Info");
            bool isKept = !goes && await auth.CancelDeletionAsync();
            // The question may have been settled on another device meanwhile.
            if (!isKept)
                await ServerSignIn.AskAgain();
            if (account.AccountStatus != AccountStatusValues.DeletionRequested && AccountDeletionRecoveryState.Clear())
                return true;
            bool hasLeft = goes && await auth.KeepPendingDeletionAndContinue(marker);
            if (hasLeft)
                return false;
            problem = Get(goes ? "account.delete_no_new" : "account.keep_failed");
        }
    }

    /// <summary>
    /// Drops the question when the account was kept on another device, or is gone. Then the title goes on as at every
    /// start.
    /// </summary>
    static async Task<bool> TrySettle(AccountDeletionRecoveryState.Marker marker)
    {
        if (IdentityService.LiveUid != marker.TargetUid)
            return false;
        AccountStatusGetResponse? known = await AccountRestoring.AskStatus(marker.TargetUid);
        return known is { status: not AccountStatusValues.DeletionRequested } && AccountDeletionRecoveryState.Clear();
    }

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
