using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Settles a sign-in that was given up and has ended after all. Nobody is put into an account that he didn't choose,
/// and whoever plays isn't left between two.
/// </summary>
sealed class LateSignIns(AuthManager auth)
{
    /// <summary>Why it was done: to sign in with a login, to link one, or to prove again who plays.</summary>
    public const string Login = "signin",
        Link = "link",
        Again = "known_account_reauth";

    static IdentityService Identity => Game.Of<IdentityService>();

    /// <summary>Looked at in each step, as long as nobody else changes the account.</summary>
    public void Look()
    {
        if (
            AuthService.PeekCompletedCredentialCommit() is { } late
            && !auth.Automatic.IsUnderWay
            && AuthManager.TryBeginAccountChange()
        )
            Settle(late).Watch("settling a late sign-in");
    }

    /// <summary>
    /// Whoever was refused is signed out, or the next try would let him in. The one before him is back.
    /// </summary>
    public static async Task BringBack(string? first)
    {
        string? refused = IdentityService.LiveUid;
        if (refused is null || refused == first)
            return;
        IdentityKey? key = Identity.KeyOf(refused);
        if (first is not null)
            await Identity.SignInAgainAsync(first, CancellationToken.None);
        // Whoever tries again while the server is asked must not find him signed in.
        if (IdentityService.LiveUid == refused)
            Identity.SignOut();
        // Made by that sign-in alone, and of no use to anybody.
        if (key is { logins.Count: > 0 })
            await BackendClient.Ask(
                IdentityService.Ask<IdentityForgetResponse>(
                    key.server,
                    "identityForgetNew",
                    new IdentitySignInRequest { secret = key.secret, uid = key.uid },
                    CancellationToken.None
                )
            );
    }

    async Task Settle(CompletedCredentialCommit late)
    {
        try
        {
            string? live = IdentityService.LiveUid;
            string? playing = AuthRuntimeContext.Instance.FirebaseUid ?? late.SourceUid;
            if (late.Mode.StartsWith(Again, StringComparison.Ordinal))
            {
                if (live is not null && live != late.ExpectedTargetUid)
                    auth.Service.SignOut();
                // The player tries again, and nothing of this one may stand in his way.
                AccountRestartCoordinator.Complete("late_reauth");
                return;
            }
            AccountRestartCoordinator.OnLateCommitCompletion(
                late.Generation,
                late.Mode,
                $"{late.Task.Status}",
                live,
                playing
            );
            if (playing is null)
            {
                // He was told that it has failed, and may begin as somebody new.
                if (late.Mode == Login && live != late.ExpectedTargetUid)
                    await BringBack(null);
            }
            else if (live != playing)
                await BeginAnew(late, playing, live);
            else
            {
                AccountRestartCoordinator.ClearBrokenAuth();
                if (late is { Mode: Link, Task.IsCompletedSuccessfully: true })
                    await Adopt(playing);
            }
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

    /// <summary>With whom was confirmed, or else with whoever has played until now.</summary>
    async Task BeginAnew(CompletedCredentialCommit late, string playing, string? live)
    {
        auth.LetPress(false);
        bool isConfirmed = late.Task.IsCompletedSuccessfully && live is not null && live == late.ExpectedTargetUid;
        AccountRestartCoordinator.BeginTransition(
            AccountRestartFlow.RestoreExistingAccount,
            playing,
            requiresCloudSnapshot: true
        );
        AccountRestartCoordinator.SetTargetUid(isConfirmed ? live : playing);
        if (!isConfirmed)
            await BringBack(playing);
        auth.Restarts.AfterAccountChange(null);
    }

    /// <summary>His account has that login by now, whoever waited for it or not.</summary>
    async Task Adopt(string uid)
    {
        AuthResult? linked = await auth.Service.BuildRestoredSessionResultAsync(Identity.CurrentUser);
        // Somebody else may play by now.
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
        AccountRestartCoordinator.Complete("late_link_reconciled");
    }
}
