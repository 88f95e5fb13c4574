using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Brings back whoever played before a way to another account that has failed. It goes from mild to drastic, and never
/// touches a save or what waits for the server.
/// </summary>
sealed class SessionRecovery(AuthManager auth)
{
    public const string StatusUnknown = "status_probe_failed",
        SummaryUnknown = "summary_probe_failed",
        TooLate = "firebase_signin_timeout";

    static IdentityService Identity => Game.Of<IdentityService>();

    /// <param name="before">Null when nobody played.</param>
    /// <param name="reason">What has failed.</param>
    public async Task Run(AuthResult? before, PlayerDataService.AuthRecord? record, string? uid, string reason)
    {
        // That one is settled when it has ended.
        if (AuthService.HasPendingCredentialCommit)
            return;
        if (before is not null && IdentityService.LiveUid is null)
            AuthRuntimeContext.Instance.SetSession(before, record);
        if (!string.IsNullOrEmpty(uid) && IdentityService.LiveUid == uid)
        {
            if (before is not null)
                AuthRuntimeContext.Instance.SetSession(before, record);
            return;
        }
        if (
            before is { Provider: AuthProviderType.Guest }
            && reason is StatusUnknown or SummaryUnknown
            && IdentityService.LiveUid is { } target
            && AccountRestartCoordinator.TargetMatches(target)
        )
        {
            GoOn(uid, target);
            return;
        }
        await SignInAgain(uid);
        if (await IsBack(uid))
            return;
        if (
            before is { Provider: AuthProviderType.Google or AuthProviderType.Apple }
            && uid is not null
            && reason != TooLate
            && await ProvesHimself(before.Provider, uid)
        )
            return;
        AuthRuntimeContext.Instance.ClearSession();
        Log.Warning($"[account] the one before could not be brought back ({reason})");
        if (before is not null)
            AuthRestarts.FromBoot("previous_session_lost");
    }

    /// <summary>
    /// He wanted to go there, and only the last question had no answer. The title asks it again.
    /// </summary>
    void GoOn(string? uid, string target)
    {
        AccountRestartCoordinator.BeginTransition(
            AccountRestartFlow.RestoreExistingAccount,
            uid,
            requiresCloudSnapshot: true
        );
        AccountRestartCoordinator.SetTargetUid(target);
        auth.Restarts.AfterAccountChange(null);
    }

    static async Task SignInAgain(string? uid)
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
            Log.Warning($"[account] {DurableOutboundQueue.UidSuffix(uid)} is not back yet: {problem.GetType().Name}");
        }
    }

    async Task<bool> IsBack(string? uid)
    {
        if (
            uid is null
            || IdentityService.LiveUid != uid
            || await auth.Service.BuildRestoredSessionResultAsync(Identity.CurrentUser) is not { } restored
            || IdentityService.LiveUid != uid
        )
            return false;
        AuthRuntimeContext.Instance.SetSession(restored, auth.PlayerData.UpsertAuthRecord(restored).Record);
        return true;
    }

    /// <summary>This device has lost the key to an account that has a login.</summary>
    async Task<bool> ProvesHimself(AuthProviderType provider, string uid)
    {
        auth.Tell("account.prove_again");
        try
        {
            await auth.Service.ReauthenticateKnownAccountAsync(provider, uid);
            return await IsBack(uid);
        }
        catch (Exception problem)
        {
            Log.Warning($"[account] he did not prove who he is: {problem.GetType().Name}");
            return false;
        }
    }
}
