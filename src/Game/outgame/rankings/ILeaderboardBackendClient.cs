namespace OutGame.Backend;

/// <summary>The server's functions for the rankings.</summary>
public interface ILeaderboardBackendClient
{
    /// <param name="contextRadius">How many players above and below this one the answer has.</param>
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
