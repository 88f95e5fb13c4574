using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Takes back a sign-in that has led into the wrong account: the previous one is signed in again. That needs no login,
/// since this device keeps the key of each account. No save is touched, nor any call that waits for the server.
/// </summary>
static class SessionRecovery
{
    static IdentityService Identity => Game.Of<IdentityService>();

    /// <summary>
    /// Only changes who is signed in. That is enough at the title, where nobody plays yet, and before the game begins
    /// anew. Without a previous account nobody is left signed in, or the next try would let him in.
    /// </summary>
    /// <param name="before">The previous account; null when there was none.</param>
    public static async Task SignBackIn(string? before)
    {
        string? refused = IdentityService.LiveUid;
        if (refused == before)
            return;
        IdentityKey? key = refused is null ? null : Identity.KeyOf(refused);
        if (before is not null)
            await TryKey(before);
        // A new try must not find the refused account signed in while the server is asked.
        if (IdentityService.LiveUid == refused)
            Identity.SignOut();
        // If that sign-in has made a new account and nobody has played in it, the server removes it.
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

    /// <summary>Lets the previous account play on. If that can't be, the game begins anew.</summary>
    /// <param name="before">The account that played before the change; null when nobody did.</param>
    /// <param name="reason">What has failed, for the log.</param>
    public static async Task PlayOn(AuthManager auth, AuthResult? before, string reason)
    {
        string? uid = before?.FirebaseUser?.UserId;
        await SignBackIn(uid);
        if (await TryResume(auth, uid))
        {
            // The other account had already been let in. Since then this game saves nothing, not even a new run.
            if (AccountScopedCacheCoordinator.IsOver)
                AuthRestarts.FromBoot("previous_session_back");
            return;
        }
        AuthRuntimeContext.Instance.ClearSession();
        Log.Warning($"[account] the previous account could not be signed in again ({reason})");
        if (before is not null)
            AuthRestarts.FromBoot("previous_session_lost");
    }

    static async Task TryKey(string uid)
    {
        try
        {
            await Identity.SignInAgainAsync(uid, CancellationToken.None);
        }
        catch (Exception problem)
        {
            Log.Warning(
                $"[account] the key of {DurableOutboundQueue.UidSuffix(uid)} has failed: {problem.GetType().Name}"
            );
        }
    }

    /// <summary>Makes the account the one that plays again. False when it isn't signed in.</summary>
    static async Task<bool> TryResume(AuthManager auth, string? uid)
    {
        if (uid is null || IdentityService.LiveUid != uid)
            return false;
        AuthResult? restored = await auth.Service.BuildRestoredSessionResultAsync(Identity.CurrentUser);
        // Another account may play by now.
        if (restored is null || IdentityService.LiveUid != uid)
            return false;
        AuthRuntimeContext.Instance.SetSession(restored, auth.PlayerData.UpsertAuthRecord(restored).Record);
        return true;
    }
}
