using Engine;

namespace OutGame.Auth;

/// <summary>How a sign-in that the player asked for has ended.</summary>
public enum ManualSignInOutcome
{
    Success,
    Canceled,

    /// <inheritdoc cref="AutoSignInResult.BlockedByInitialization"/>
    BlockedByInitialization,
    Failed,
}

/// <summary>Signs in when the player asks for it. Failures are told to him and never thrown.</summary>
sealed class ManualSignIn(AuthManager auth)
{
    public const string FailedWords = "UI_Auth_SignInFailedRetry_Info";

    public bool IsKnown => Known is not null;

    /// <summary>The account that this device remembers, if a login opens it.</summary>
    (AuthProviderType Provider, string Uid)? Known =>
        auth.Known is { } known && AuthService.HasLogin(known.Provider) && auth.PlayerData.CachedFirebaseUid is { } uid
            ? (known.Provider, uid)
            : null;

    /// <summary>Signs in with any login.</summary>
    public async Task<AccountEnd<ManualSignInOutcome>> Try(AuthProviderType provider, string? debugId, bool isAuto)
    {
        auth.LetPress(false);
        auth.Tell("signin.preparing");
        auth.RaiseSignInStarted(isAuto);
        SignInEvents.TellAttempt(provider, isAuto);
        try
        {
            return await LetIn(await auth.Service.SignInAsync(provider, debugId), isAuto);
        }
        catch (Exception problem)
        {
            return Explain(problem, provider, isAuto);
        }
        finally
        {
            auth.LetPress(true);
        }
    }

    /// <summary>Signs in to the account that this device remembers, if a login opens it.</summary>
    public async Task<AccountEnd<ManualSignInOutcome>> TryAgain() =>
        Known is var (provider, uid)
            ? await new KnownAccountSignIn(auth, provider, uid).Run()
            : new(ManualSignInOutcome.Failed, AuthUiMessages.SignInFailedRetry);

    public async Task<AccountEnd<ManualSignInOutcome>> LetIn(AuthResult result, bool isAuto)
    {
        (AutoSignInResult entry, string told) = await auth.Finalization.Run(new(result, isAuto));
        return new(entry == AutoSignInResult.Success ? ManualSignInOutcome.Success : ManualSignInOutcome.Failed, told);
    }

    /// <summary>Tells the player why he could not sign in.</summary>
    public AccountEnd<ManualSignInOutcome> Explain(Exception problem, AuthProviderType provider, bool isAuto)
    {
        Log.Warning($"[auth] signing in has ended: {problem.GetType().Name}");
        if (problem is AuthCanceledException)
            return new(ManualSignInOutcome.Canceled, auth.Tell("signin.cancelled"));
        string told = auth.Tell(WordsFor(problem));
        auth.RaiseSignInFailed(problem.Message, isAuto);
        SignInEvents.TellFailure(provider, isAuto, problem.Message);
        return new(ManualSignInOutcome.Failed, told);
    }

    static string WordsFor(Exception problem) =>
        problem switch
        {
            // Nobody plays yet, so he can't read that he is still in his account.
            AuthExistingAccountPreflightException { IsWrongAccount: true } => "signin.wrong_account",
            AuthExistingAccountPreflightException => "UI_Auth_ServerCheckFailed_Info",
            AuthNativeCallbackTimeoutException => "signin.too_late",
            _ => AuthException.WordsFor(problem, FailedWords),
        };
}
