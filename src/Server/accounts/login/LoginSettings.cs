namespace Server;

/// <summary>A provider with which players sign in.</summary>
public sealed class LoginSettings
{
    public string? Issuer { get; init; }

    /// <summary>The id of the game as a client of the provider.</summary>
    public string ClientId { get; init; } = "game";

    internal static LoginSettings Of(string? issuer, string? client) =>
        client is null ? new() { Issuer = issuer } : new() { Issuer = issuer, ClientId = client };
}
