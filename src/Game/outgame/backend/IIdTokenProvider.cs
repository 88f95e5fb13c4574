namespace OutGame.Backend;

/// <summary>Knows who asks the server, and proves it.</summary>
public interface IIdTokenProvider
{
    /// <summary>The account that is signed in at the identity service; null for none.</summary>
    string? CurrentUid { get; }

    /// <summary>The account whose game this is; null while nobody plays.</summary>
    string? SessionUid { get; }

    /// <summary>Null or empty when there is none.</summary>
    /// <param name="forceRefresh">The known proof was refused.</param>
    Task<string?> GetAsync(bool forceRefresh, CancellationToken ct);
}
