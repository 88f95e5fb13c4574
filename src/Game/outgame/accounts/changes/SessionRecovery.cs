using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Signs the previous account in again after a change to another one has failed. That needs no login, since this device
/// keeps the key of each account. No save is touched, nor any call that waits for the server.
/// </summary>
sealed class SessionRecovery(AuthManager auth)
{
    static IdentityService Identity => Game.Of<IdentityService>();

    /// <param name="before">The account that played before the change; null when nobody did.</param>
    /// <param name="reason">What has failed, for the log.</param>
    public async Task Run(AuthResult? before, string reason)
    {
        string? uid = before?.FirebaseUser?.UserId;
        await TryKey(uid);
        if (await TryResume(uid))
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
}
