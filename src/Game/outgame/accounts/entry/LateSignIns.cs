using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Takes care of a sign-in that took too long, was given up, and has ended after all. By then the player may be in
/// another account, and the late one must not take its place unasked.
/// </summary>
sealed class LateSignIns(AuthManager auth)
{
    static IdentityService Identity => Game.Of<IdentityService>();

    /// <summary>Called in each step. It waits while another change of the account is under way.</summary>
    public void Look()
    {
        if (
            AuthService.PeekCompletedCredentialCommit() is { } late
            && !auth.Automatic.IsUnderWay
            && AuthManager.TryBeginAccountChange()
        )
            Settle(late).Watch("settling a late sign-in");
    }

    async Task Settle(CompletedCredentialCommit late)
    {
        Log.Warning($"[auth] a late {late.Mode} has ended: {late.Task.Status}");
        try
        {
            if (late.Purpose == SignInPurpose.Proof)
                SettleProof(late);
            else
                await SettleSignIn(late);
        }
        catch (Exception problem)
        {
            Log.Warning($"[auth] a late sign-in could not be settled: {problem.GetType().Name}");
        }
        finally
        {
            AuthService.ClearCommitPendingIfMatch(late.Task);
            AuthManager.EndAccountChange();
        }
    }

    /// <summary>
    /// The player was to prove that the remembered account is his. He is asked again, so nothing of this try may
    /// remain.
    /// </summary>
    void SettleProof(CompletedCredentialCommit late)
    {
        if (IdentityService.LiveUid is { } live && live != late.ExpectedTargetUid)
            auth.Service.SignOut();
        OpenChange.Complete("late_reauth");
    }

    async Task SettleSignIn(CompletedCredentialCommit late)
    {
        string? live = IdentityService.LiveUid;
        string? playing = AuthRuntimeContext.Instance.FirebaseUid ?? late.SourceUid;
        if (playing is null)
        {
            // The player was told that the sign-in has failed, and may begin with a new account.
            if (late.Purpose == SignInPurpose.Login && live != late.ExpectedTargetUid)
                await SessionRecovery.SignBackIn(null);
            return;
        }
        if (live != playing)
        {
            await BeginAnew(late, playing, live);
            return;
        }
        if (late is { Purpose: SignInPurpose.Link, Task.IsCompletedSuccessfully: true })
            await Adopt(playing);
    }

    /// <summary>
    /// Begins the game anew with the late account if it is the expected one, or else with the one that has played until
    /// now.
    /// </summary>
    async Task BeginAnew(CompletedCredentialCommit late, string playing, string? live)
    {
        auth.LetPress(false);
        bool isConfirmed = late.Task.IsCompletedSuccessfully && live is not null && live == late.ExpectedTargetUid;
        OpenChange.Begin(AccountRestartFlow.RestoreExistingAccount, playing, needsSaveOfTarget: true);
        OpenChange.Aim(isConfirmed ? live : playing);
        if (!isConfirmed)
            await SessionRecovery.SignBackIn(playing);
        AuthRestarts.AfterAccountChange(null);
    }

    /// <summary>Takes over a login that was linked late.</summary>
    async Task Adopt(string uid)
    {
        AuthResult? linked = await auth.Service.BuildRestoredSessionResultAsync(Identity.CurrentUser);
        // Another account may play by now.
        if (linked is null || IdentityService.LiveUid != uid)
            return;
        AuthRuntimeContext.Instance.UpdateAuth(linked);
        auth.PlayerData.SetAuth(linked, null);
        Game.Current.Scenes.Find<PlayerCard>()?.RefreshAccountButtonsForAuthState();
        await BackendClient.Ask(
            BackendClients.Auth.LinkProviderAsync(
                new() { linkedProvider = AuthService.MapFirebaseProvider(linked.Provider) },
                CancellationToken.None
            )
        );
        OpenChange.Complete("late_link_reconciled");
    }
}
