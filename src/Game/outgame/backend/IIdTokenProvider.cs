namespace OutGame.Backend;

/// <summary>Who asks the server, and his proof.</summary>
public interface IIdTokenProvider
{
    /// <summary>Who is signed in at the identity service; null for nobody.</summary>
    string? CurrentUid { get; }

    /// <summary>Whose game this is; null while nobody plays.</summary>
    string? SessionUid { get; }

    /// <summary>Null or empty when there is none.</summary>
    /// <param name="forceRefresh">The known proof was refused.</param>
    Task<string?> GetAsync(bool forceRefresh, CancellationToken ct);
}
