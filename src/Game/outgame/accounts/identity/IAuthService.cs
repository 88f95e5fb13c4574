namespace OutGame.Auth;

/// <summary>Signs players in and out. Whoever fails to says so by the kind of exception.</summary>
public interface IAuthService
{
    /// <param name="debugId">Who a developer wants to be; null for everybody else.</param>
    /// <exception cref="AuthCommitPendingException">An earlier one is still on its way.</exception>
    /// <exception cref="AuthCommitTimeoutException">It took too long, and goes on.</exception>
    Task<AuthResult> SignInAsync(AuthProviderType providerType, string? debugId);

    /// <summary>Brings back whom the device remembers. Null when his login is lost; nobody else is made in his place.</summary>
    Task<AuthResult?> TryRestoreSessionAsync(AuthResult? cachedAuth);

    void SignOut();

    /// <summary>Null when nobody is signed in on this device.</summary>
    Task<AuthResult?> TryRestoreCurrentFirebaseUserAsync();

    /// <summary>For somebody who is signed in already.</summary>
    Task<AuthResult?> BuildRestoredSessionResultAsync(IdentityUser? user);

    /// <summary>Null when there is none in time.</summary>
    Task<string?> TryGetCurrentIdTokenAsync(double timeoutSeconds);

    /// <summary>Fetches the proof before it is needed; false when none came.</summary>
    Task<bool> WarmUpCurrentIdTokenAsync(bool forceRefresh, double timeoutSeconds, string diagTag);
}
