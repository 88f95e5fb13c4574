using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Signs the previous account in again after a change to another one has failed. It begins with what disturbs the
/// player least, and never touches a save or the calls that wait for the server.
/// </summary>
sealed class SessionRecovery(AuthManager auth)
{
    static IdentityService Identity => Game.Of<IdentityService>();

    /// <param name="before">The account that played before the change; null when nobody did.</param>
    /// <param name="reason">What has failed, for the log.</param>
    public async Task Run(AuthResult? before, string reason)
    {
        if (await SignInAgain(before))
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

    /// <summary>Tries the key on this device first, and then the account's login. False when neither works.</summary>
    async Task<bool> SignInAgain(AuthResult? before)
    {
        string? uid = before?.FirebaseUser?.UserId;
        await TryKey(uid);
        if (await TryResume(uid))
            return true;
        return uid is not null
            && before is { Provider: var login }
            && AuthService.HasLogin(login)
            && await TryLogin(login, uid);
    }

    static async Task TryKey(string? uid)
    {
        try
        {
            if (IdentityService.LiveUid is null && uid is not null)
                await Identity.SignInAgainAsync(uid, CancellationToken.None);
            else
                await LateSignIns.BringBack(uid);
        }
        catch (Exception problem)
        {
            Log.Warning(
                $"[account] the key of {DurableOutboundQueue.UidSuffix(uid)} has failed: {problem.GetType().Name}"
            );
        }
    }

    /// <summary>Makes the account the one that plays again. False when it isn't signed in.</summary>
    async Task<bool> TryResume(string? uid)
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

    /// <summary>Asks for the login of an account whose key this device has lost.</summary>
    async Task<bool> TryLogin(AuthProviderType provider, string uid)
    {
        auth.Tell("account.prove_again");
        try
        {
            await auth.Service.ReauthenticateKnownAccountAsync(provider, uid);
            return await TryResume(uid);
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] the login has failed, too: {problem.GetType().Name}");
            return false;
        }
    }
}
