namespace OutGame.Backend;

/// <summary>Who plays best.</summary>
public interface ILeaderboardBackendClient
{
    /// <param name="contextRadius">How many players above and below this one are told.</param>
    Task<LeaderboardGetResponse> GetAsync(
        string category,
        string seasonId,
        string viewMode,
        int contextRadius,
        CancellationToken ct
    );

    /// <summary>The board of a raid season.</summary>
    Task<LeaderboardGetResponse> GetBorderBlockadeAsync(
        string contentSeasonId,
        int contextRadius,
        CancellationToken ct
    );

    Task<LeaderboardSubmitResponse> SubmitAsync(LeaderboardSubmitRequest request, CancellationToken ct);
}
