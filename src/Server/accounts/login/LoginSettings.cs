namespace Server;

/// <summary>A provider that knows the players' names and passwords.</summary>
public sealed class LoginSettings
{
    public string? Issuer { get; init; }

    /// <summary>What the game is called there.</summary>
    public string ClientId { get; init; } = "game";

    internal static LoginSettings Of(string? issuer, string? client) =>
        client is null ? new() { Issuer = issuer } : new() { Issuer = issuer, ClientId = client };
}
