using Engine;
using OutGame.Backend;

/// <summary>The last answer about a board, as one account sees it, and the request that is under way.</summary>
sealed class KeptBoard
{
    /// <summary>How long an answer is new enough. Boards with a `boardId` change quickly.</summary>
    static readonly TimeSpan _lifetime = TimeSpan.FromHours(24),
        _lifetimeWithId = TimeSpan.FromSeconds(60);

    public LeaderboardGetResponse? Response;
    public Task<LeaderboardGetResponse>? InFlight;
    public TimeSpan FetchedAt;

    /// <summary>The radius of the answer, and that of the last request.</summary>
    public int Radius,
        AskedRadius;

    /// <summary>The number of the request that was answered, and that of the last one.</summary>
    public int Number,
        Asked;

    /// <summary>The answer, if it is new enough.</summary>
    public LeaderboardGetResponse? Fresh =>
        Response is { } known
        && Game.Current.Clock.SinceStart - FetchedAt < (known.boardId.Length == 0 ? _lifetime : _lifetimeWithId)
            ? known
            : null;

    /// <summary>The answer, if it is new enough and has that many players around this one.</summary>
    public LeaderboardGetResponse? FindFresh(int radius) =>
        Radius >= radius && Fresh is { } known && !LeaderboardService.NeedsContextRefresh(known) ? known : null;
}
