namespace OutGame.Auth;

/// <summary>The player has closed the page on which he was to sign in.</summary>
public sealed class AuthCanceledException(string message, Exception? inner = null) : Exception(message, inner);

/// <summary>The identity service took too long. It goes on, and may still sign the player in.</summary>
public sealed class AuthCommitTimeoutException(string message) : Exception(message);

/// <summary>The account of a login could not be looked at, or isn't the one that was meant.</summary>
public sealed class AuthExistingAccountPreflightException(string message, Exception? inner = null)
    : Exception(message, inner);

/// <summary>An earlier sign-in is still on its way.</summary>
public sealed class AuthCommitPendingException(string message) : Exception(message);

/// <summary>The player has not come back from the page on which he was to sign in.</summary>
public sealed class AuthNativeCallbackTimeoutException(string message) : Exception(message);

/// <summary>No game was found for that login.</summary>
public sealed class AuthExistingAccountNoDataException(string message, bool hasLinkedAuth) : Exception(message)
{
    /// <summary>The login has an account, but nobody has played there.</summary>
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
) : Exception(message, inner)
{
    public AuthProviderType Target => target;
    public string? ProviderUserId => providerUserId;
}
