/*
 * Supplies raid seasons and boards to LeaderboardService.Read, which, when FindSeason yields null,
 * lets IsPausing decide between an unsupported answer and an exception.
 */
using OutGame.Backend;

/// <summary>The ranking of the border. Each of its seasons has a board of its own.</summary>
sealed record RaidBoard() : RankedBoard(RankingNames.Raid)
{
    public override bool HasSeasons => true;
    public override string? KnownSeason => Raid.GetRankingDisplayContentSeasonId(null);
    /// <summary>
    /// Without a usable overview, a null season is merely unknown, not a pause.
    /// </summary>
    public override bool IsPausing => KnownSeason is null && Raid.HasUsableCachedOverview(allowStale: true);

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public override async Task<string?> FindSeason(CancellationToken ct) =>
        Raid.GetRankingDisplayContentSeasonId(await Raid.GetActiveEventsAsync(forceRefresh: false, ct));

    /// <summary>
    /// Ignores the view. Callers may share this request, so no single caller's token can cancel it.
    /// </summary>
    public override Task<LeaderboardGetResponse> Ask(ILeaderboardBackendClient client, string season, string? view) =>
        client.GetBorderBlockadeAsync(season, LeaderboardService.DefaultContextRadius, CancellationToken.None);
}
