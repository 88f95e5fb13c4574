namespace OutGame.Backend;

/// <summary>Knows who is asking the server, and provides the token that proves it.</summary>
public interface IIdTokenProvider
{
    /// <summary>The account that is signed in at the identity service; null for none.</summary>
    string? CurrentUid { get; }

    /// <summary>The account whose game this is; null while nobody plays.</summary>
    string? SessionUid { get; }

    /// <summary>The proof of who is asking; null or empty if there is none.</summary>
    /// <param name="forceRefresh">True when the server has refused the known proof.</param>
    Task<string?> GetAsync(bool forceRefresh, CancellationToken ct);
}
