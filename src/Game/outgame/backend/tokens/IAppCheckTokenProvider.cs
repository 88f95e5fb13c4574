namespace OutGame.Backend;

/// <summary>Provides the token that shows the server which program is calling.</summary>
public interface IAppCheckTokenProvider
{
    /// <summary>Null or empty when there is none.</summary>
    Task<string?> GetAsync(CancellationToken ct);

    /// <summary>Another token than the refused one; null or empty when there is none.</summary>
    Task<string?> RecoverAsync(string? rejectedToken, CancellationToken ct);
}
