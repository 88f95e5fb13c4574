namespace OutGame.Auth;

/// <summary>Whom the identity service knows as the player of this device.</summary>
public sealed class IdentityUser(string userId, Func<bool, Task<string?>> token)
{
    public string UserId => userId;

    /// <summary>A guest: no login of his own proves who he is, only this device.</summary>
    public bool IsAnonymous { get; init; } = true;

    public string? Email { get; init; }
    public string? DisplayName { get; init; }

    /// <summary>His own logins.</summary>
    public IReadOnlyList<LinkedLogin> ProviderData { get; init; } = [];

    /// <summary>Null where nobody knows.</summary>
    public SignInTimes? Metadata { get; init; }

    /// <summary>Proves to the server who asks.</summary>
    /// <param name="forceRefresh">The last one was refused.</param>
    public Task<string?> TokenAsync(bool forceRefresh) => token(forceRefresh);
}

/// <param name="ProviderId">Who checks that login.</param>
/// <param name="UserId">How he is called there.</param>
/// <param name="Name">By which he knows it again; empty where nobody tells.</param>
public sealed record LinkedLogin(string ProviderId, string UserId, string Name = "");

/// <summary>Both times are the same only for an account that this very program has made.</summary>
public sealed record SignInTimes(DateTimeOffset Created, DateTimeOffset LastSignIn);
