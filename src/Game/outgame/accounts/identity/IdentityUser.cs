namespace OutGame.Auth;

/// <summary>Whom the identity service knows as the player of this device.</summary>
public sealed class IdentityUser(string userId, Func<bool, Task<string?>> token)
{
    public string UserId => userId;

    /// <summary>Proves to the server who asks.</summary>
    /// <param name="forceRefresh">The last one was refused.</param>
    public Task<string?> TokenAsync(bool forceRefresh) => token(forceRefresh);
}
