using Engine;
using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>
/// Brings back the last account after a change to another one has failed. It tries the mildest way first, and never
/// touches a save or calls that wait for the server.
/// </summary>
sealed class SessionRecovery(AuthManager auth)
{
    public const string StatusUnknown = "status_probe_failed",
        SummaryUnknown = "summary_probe_failed",
        TooLate = "firebase_signin_timeout";

    static IdentityService Identity => Game.Of<IdentityService>();

    /// <param name="before">Null when no account has played.</param>
    /// <param name="reason">What has failed.</param>
    public async Task Run(AuthResult? before, PlayerDataService.AuthRecord? record, string? uid, string reason)
    {
        // A sign-in that is still under way is settled when it has ended.
        if (AuthService.HasPendingCredentialCommit)
            return;
        string? live = IdentityService.LiveUid;
        bool isStillHere = !string.IsNullOrEmpty(uid) && live == uid;
        if (before is not null && (isStillHere || live is null))
            AuthRuntimeContext.Instance.SetSession(before, record);
        if (isStillHere)
            return;
        if (
            before is { Provider: AuthProviderType.Guest }
            && reason is StatusUnknown or SummaryUnknown
            && live is not null
            && AccountRestartCoordinator.TargetMatches(live)
        )
        {
            GoOn(uid, live);
            return;
        }
        await SignInAgain(uid);
        bool isBack = await IsBack(uid);
        if (
            !isBack
            && uid is not null
            && reason != TooLate
            && before is { Provider: (AuthProviderType.Google or AuthProviderType.Apple) and var login }
        )
            isBack = await ProvesHimself(login, uid);
        if (isBack)
            return;
        AuthRuntimeContext.Instance.ClearSession();
        Log.Warning($"[account] the one before could not be brought back ({reason})");
        if (before is not null)
            AuthRestarts.FromBoot("previous_session_lost");
    }

    /// <summary>
    /// Goes on to the target after all. Only the last question had no answer, and the title asks it again.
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
