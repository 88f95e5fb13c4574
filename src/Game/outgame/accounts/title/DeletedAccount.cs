using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Asks the player whether he wants to keep an account that is scheduled for deletion.</summary>
sealed class DeletedAccount(AuthUiController title)
{
    static AuthManager Auth => AuthManager.Instance;

    /// <summary>
    /// Repeats a question that was still open when the game was closed, until the player has decided. This comes before
    /// the automatic sign-in.
    /// </summary>
    /// <returns>
    /// True when the title has to find out who plays. False when the player is on his way in, or the game begins anew.
    /// </returns>
    public async Task<bool> Settle()
    {
        string? problem = null;
        while (AccountDeletionRecoveryState.TryLoad(out AccountDeletionRecoveryState.Marker? marker))
        {
            if (await TryDropQuestion(marker))
                return true;
            if (await WantsToKeep(marker, problem))
            {
                AccountEnd<AccountDeletionRecoveryOutcome> end = await new AccountKeeping(Auth, marker).Run();
                if (!title.IsAlive)
                    return false;
                if (end.Outcome == AccountDeletionRecoveryOutcome.Recovered)
                {
                    title.LetIn();
                    return false;
                }
                problem = end.Told;
                continue;
            }
            // The player may have kept the account on another device while the question was shown.
            if (await TryDropQuestion(marker))
                return true;
            AccountEnd<bool> leaving = await AccountDeletion.Leave(Auth, marker);
            if (leaving.Outcome)
                return false;
            problem = leaving.Told;
        }
        return true;
    }

    /// <summary>
    /// Asks a player who has just signed in. True when the account stays, false when a new game begins without it.
    /// </summary>
    public async Task<bool> Ask()
    {
        AuthRuntimeContext account = AuthRuntimeContext.Instance;
        AuthProviderType provider = AuthService.InferProviderForUi(account.CurrentAuth?.FirebaseUser);
        var marker = new AccountDeletionRecoveryState.Marker(
            AuthRuntimeContext.Uid,
            provider,
            account.DeletionScheduledAt ?? "",
            ""
        );
        // If the game is closed now, the next start asks again. A guest needs no marker, since this device knows him
        // anyway.
        if (AccountDeletionRecoveryState.IsSupportedProvider(provider))
            AccountDeletionRecoveryState.TrySave(marker.TargetUid, provider, marker.DeletionScheduledAt, null);
        string? problem = null;
        while (true)
        {
            bool wantsToKeep = await WantsToKeep(marker, problem);
            bool isKept = wantsToKeep && await Auth.CancelDeletionAsync();
            // The player may have kept the account on another device meanwhile. The answer changes its status here.
            if (!isKept)
                await ServerSignIn.AskAgain();
            if (account.AccountStatus != AccountStatusValues.DeletionRequested && AccountDeletionRecoveryState.Clear())
                return true;
            if (wantsToKeep)
            {
                problem = Game.Of<Texts>().Get("account.keep_failed");
                continue;
            }
            AccountEnd<bool> leaving = await AccountDeletion.Leave(Auth, marker);
            if (leaving.Outcome)
                return false;
            problem = leaving.Told;
        }
    }

    /// <param name="problem">Why the last answer had no effect, as the player reads it; null the first time.</param>
    async Task<bool> WantsToKeep(AccountDeletionRecoveryState.Marker marker, string? problem)
    {
        title.indicator.Stop();
        AccountDeletionRecoveryDecision decision = await title.deletion.RequestDecisionAsync(
            marker,
            wrongAccount: false,
            problem
        );
        title.indicator.Start("UI_Loading_CheckAccount_Info");
        return decision == AccountDeletionRecoveryDecision.Recover;
    }

    /// <summary>
    /// Drops the question if the account was kept on another device, or doesn't exist any more. Otherwise false.
    /// </summary>
    static async Task<bool> TryDropQuestion(AccountDeletionRecoveryState.Marker marker)
    {
        if (IdentityService.LiveUid != marker.TargetUid)
            return false;
        AccountStatusGetResponse? known = await OtherAccount.AskStatus(marker.TargetUid);
        return known is { status: not AccountStatusValues.DeletionRequested } && AccountDeletionRecoveryState.Clear();
    }
}
