using Engine;

namespace OutGame.Auth;

/// <summary>How a sign-in that the player asked for has ended.</summary>
public enum ManualSignInOutcome
{
    Success,
    Canceled,
    BlockedByInitialization,
    Failed,
}

/// <summary>Signs in when the player asks for it. Failures are told to him and never thrown.</summary>
sealed class ManualSignIn(AuthManager auth)
{
    public bool IsKnown => Known is not null;

    /// <summary>The account that this device remembers, if a login opens it.</summary>
    (AuthProviderType Provider, string Uid)? Known =>
        auth.Known is { Provider: AuthProviderType.Google or AuthProviderType.Apple } known
        && auth.PlayerData.CachedFirebaseUid is { } uid
            ? (known.Provider, uid)
            : null;

    public async Task<ManualSignInOutcome> Try(AuthProviderType provider, string? debugId, bool isAuto)
    {
        auth.LetPress(false);
        auth.Tell("signin.preparing");
        auth.RaiseSignInStarted(isAuto);
        SignInEvents.TellAttempt(provider, isAuto);
        try
        {
            AuthResult result = await auth.Service.SignInAsync(provider, debugId);
            return await LetIn(result, isAuto);
        }
        catch (Exception problem)
        {
            return Tell(problem, provider, isAuto);
        }
        finally
        {
            auth.LetPress(true);
        }
    }

    /// <summary>
    /// Signs in to the account that this device remembers, and to no other one. Until that has worked, the game doesn't
    /// sign in by itself any more.
    /// </summary>
    public async Task<ManualSignInOutcome> TryAgain()
    {
        if (
            Known is not var (provider, uid)
            || AuthService.HasPendingCredentialCommit
            || !AuthManager.TryBeginAccountChange()
        )
            return ManualSignInOutcome.Failed;
        try
        {
            auth.LetPress(false);
            auth.RaiseSignInStarted(isAuto: false);
            SignInMarks.Set(SignInMarks.MustProve);
            AccountRestartCoordinator.BeginTransition(
                AccountRestartFlow.RestoreExistingAccount,
                uid,
                requiresCloudSnapshot: false
            );
            AccountRestartCoordinator.SetTargetUid(uid);
            ManualSignInOutcome outcome = await TryEnter(provider, uid);
            // A sign-in that took too long may still succeed. LateSignIns takes care of it then.
            if (outcome != ManualSignInOutcome.Success && !AuthService.HasPendingCredentialCommit)
            {
                if (Game.Of<IdentityService>().CurrentUser is { } live && live.UserId != uid)
                    auth.Service.SignOut();
                AccountRestartCoordinator.Complete("known_account_reauth_retry");
            }
            return outcome;
        }
        finally
        {
            auth.LetPress(true);
            AuthManager.EndAccountChange();
        }
    }

    async Task<ManualSignInOutcome> TryEnter(AuthProviderType provider, string uid)
    {
        try
        {
            AuthResult result = await auth.Service.TryRestoreCurrentFirebaseUserAsync()
                ?? await auth.Service.ReauthenticateKnownAccountAsync(provider, uid);
            if (result.FirebaseUser?.UserId == uid)
                return await LetIn(result, isAuto: false);
            auth.Tell("signin.wrong_account");
            return ManualSignInOutcome.Failed;
        }
        catch (Exception problem)
        {
            return Tell(problem, provider, isAuto: false);
        }
    }

    async Task<ManualSignInOutcome> LetIn(AuthResult result, bool isAuto)
    {
        AutoSignInResult entry = await auth.Finalization.Run(result, isAuto);
        return entry == AutoSignInResult.Success ? ManualSignInOutcome.Success : ManualSignInOutcome.Failed;
    }

    ManualSignInOutcome Tell(Exception problem, AuthProviderType provider, bool isAuto)
    {
        Log.Warning($"[auth] signing in has ended: {problem.GetType().Name}");
        if (problem is AuthCanceledException)
        {
            auth.Tell("signin.cancelled");
            return ManualSignInOutcome.Canceled;
        }
        auth.Tell(WordsFor(problem));
        auth.RaiseSignInFailed(problem.Message, isAuto);
        SignInEvents.TellFailure(provider, isAuto, problem.Message);
        return ManualSignInOutcome.Failed;
    }

    static string WordsFor(Exception problem) =>
        problem switch
        {
            AuthExistingAccountNoDataException => "UI_Auth_RestoreNoData_Info",
            AuthExistingAccountPreflightException { InnerException: null } => "signin.wrong_account",
            AuthExistingAccountPreflightException => "UI_Auth_ServerCheckFailed_Info",
            AuthNativeCallbackTimeoutException => "signin.too_late",
            GoogleSignInException => "signin.no_page",
            AuthCommitTimeoutException => "UI_Auth_RequestDelayed_Info",
            AuthCommitPendingException => "UI_Auth_RequestAlreadyInFlight_Info",
            Backend.BackendCallException => "UI_Auth_ServerConnectionFailed_Info",
            _ => "UI_Auth_SignInFailedRetry_Info",
        };
}
