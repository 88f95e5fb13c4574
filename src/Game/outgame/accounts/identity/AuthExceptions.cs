namespace OutGame.Auth;

/// <summary>The player has closed the page on which he was to sign in.</summary>
public sealed class AuthCanceledException(string message, Exception? inner = null) : Exception(message, inner);

/// <summary>The identity service took too long. It goes on, and may still let him in.</summary>
public sealed class AuthCommitTimeoutException(string message) : Exception(message);

/// <summary>The account of a login could not be looked at, or isn't the one that was meant.</summary>
public sealed class AuthExistingAccountPreflightException(string message, Exception? inner = null) : Exception(message, inner);

/// <summary>An earlier sign-in is still on its way.</summary>
public sealed class AuthCommitPendingException(string message) : Exception(message);
