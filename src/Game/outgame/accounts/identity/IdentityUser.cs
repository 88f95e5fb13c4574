namespace OutGame.Auth;

/// <summary>The player of this device, as the identity service knows him.</summary>
public sealed class IdentityUser(string userId, Func<bool, Task<string?>> token)
{
    public string UserId => userId;

    /// <summary>True for a guest: no login proves who he is, only this device.</summary>
    public bool IsAnonymous { get; init; } = true;

    /// <summary>The game's own identity service knows neither this nor the name below, so both are null.</summary>
    public string? Email { get; init; }
    public string? DisplayName { get; init; }

    /// <summary>The logins that open the account.</summary>
    public IReadOnlyList<LinkedLogin> ProviderData { get; init; } = [];

    /// <summary>Null when the times aren't known.</summary>
    public SignInTimes? Metadata { get; init; }

    /// <summary>Gets the token that proves to the server who asks.</summary>
    /// <param name="forceRefresh">Gets a new token, since the last one was refused.</param>
    public Task<string?> TokenAsync(bool forceRefresh) => token(forceRefresh);
}

/// <param name="UserId">The provider's own id of the player.</param>
/// <param name="Name">The name by which the player recognises the login; empty when the provider tells none.</param>
public sealed record LinkedLogin(string ProviderId, string UserId, string Name = "");

/// <summary>
/// When the account was made, and when it has last signed in. Equal times mean that this start of the game has made it.
/// </summary>
public sealed record SignInTimes(DateTimeOffset Created, DateTimeOffset LastSignIn);
