using OutGame.Backend;

namespace OutGame.Auth;

/// <summary>Why a sign-in or a link has ended without a success.</summary>
/// <param name="words">
/// The key of what the player reads of it, unless whoever has asked for the sign-in knows better.
/// </param>
public abstract class AuthException(string words, string message, Exception? inner = null) : Exception(message, inner)
{
    public string Words => words;

    /// <summary>The key of what the player reads when that has ended a sign-in or a change of his account.</summary>
    /// <param name="otherwise">The key for a problem that says nothing to him.</param>
    internal static string WordsFor(Exception problem, string otherwise) =>
        problem switch
        {
            AuthException known => known.Words,
            BackendCallException => "UI_Auth_ServerConnectionFailed_Info",
            _ => otherwise,
        };
}

/// <summary>The player has closed the page on which he was to sign in.</summary>
public sealed class AuthCanceledException(string message, Exception? inner = null)
    : AuthException("signin.cancelled", message, inner);

/// <summary>The page on which the player was to sign in has failed.</summary>
public sealed class GoogleSignInException(string code, string message)
    : AuthException("signin.no_page", $"GoogleSignIn[{code}]: {message}")
{
    public string Code => code;
}

/// <summary>The player has not come back from the page on which he was to sign in.</summary>
public sealed class AuthNativeCallbackTimeoutException(string message)
    : AuthException("UI_Auth_RequestDelayed_Info", message);

/// <summary>The identity service took too long. It goes on, and may still sign the player in.</summary>
public sealed class AuthCommitTimeoutException(string message) : AuthException("UI_Auth_RequestDelayed_Info", message);

/// <summary>An earlier sign-in is still on its way.</summary>
public sealed class AuthCommitPendingException(string message)
    : AuthException("UI_Auth_RequestAlreadyInFlight_Info", message);

/// <summary>The account of a login could not be looked at, or isn't the one that was meant.</summary>
public sealed class AuthExistingAccountPreflightException(string message, Exception? inner = null)
    : AuthException(OtherAccount.NotChecked, message, inner)
{
    /// <summary>The login opens another account than the one that was meant.</summary>
    public bool IsWrongAccount { get; init; }
}

/// <summary>No game was found for that login.</summary>
/// <param name="hasLinkedAuth">The login has an account, but nobody has played there.</param>
public sealed class AuthExistingAccountNoDataException(string message, bool hasLinkedAuth)
    : AuthException(hasLinkedAuth ? OtherAccount.NoGameInAccount : OtherAccount.NoGame, message)
{
    /// <inheritdoc cref="AuthExistingAccountNoDataException"/>
    public bool HasLinkedAuth => hasLinkedAuth;
}

/// <summary>The login already belongs to another account.</summary>
/// <param name="target">The kind of login.</param>
/// <param name="providerUserId">The provider's own id of the login's owner; null when it isn't known.</param>
public sealed class LinkConflictException(
    AuthProviderType target,
    string message,
    Exception inner,
    string? providerUserId
) : AuthException("account.link_taken", message, inner)
{
    public AuthProviderType Target => target;
    public string? ProviderUserId => providerUserId;
}
