/*
 * Tests the leaderboard service on its own, with a backend that keeps each read open until the
 * test answers it. So the test decides which of two answers comes first, and counts how many
 * questions really went out. The driver supplies the signed-in player and the game time, which has
 * to run before answers are handed on and before kept ones grow old. Reading, the rule for
 * neighbours and the sending of scores are tested apart from each other.
 */
using OutGame.Backend;
using Xunit;

public sealed class LeaderboardServiceTests : IDisposable
{
    const string Power = LeaderboardService.CategoryCombatPower;

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly HeldBoards _server = new();
    /// <summary>
    /// Made after signing in, and separate from the shared instance, so its memory is empty for
    /// each test.
    /// </summary>
    readonly LeaderboardService _service;

    public LeaderboardServiceTests()
    {
        _driver.SignIn("somebody");
        _service = new(_server);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void All_who_ask_share_one_question_and_the_newest_answer_counts()
    {
        using var leaves = new CancellationTokenSource();
        Task<LeaderboardGetResponse> first = _service.GetAsync(Power, null, false, 1, leaves.Token),
            second = Get(),
            forced = Get(isForced: true);
        // The first two share read 0, while the forced one starts read 1 although the other is
        // still open.
        Assert.Equal(2, _server.Reads.Count);
        // Only the first caller leaves. The read that it shares goes on for the second.
        leaves.Cancel();
        _server.Answer(1, rank: 12);
        // The older read is answered last, with another rank. The second caller waits on it and
        // must still get 12, and so must the memory.
        _server.Answer(0, rank: 99);
        Settle();
        Assert.Equal(
            (true, 12, 12, 12),
            (first.IsCanceled, Rank(second), Rank(forced), _service.GetCached(Power, "all_time", true)?.myRank)
        );
        // One neighbour on each side, or fifty: the same answer serves both.
        Assert.Equal((12, 12, 2), (Rank(Get()), Rank(Get(radius: 50)), _server.Reads.Count));
        // A kept answer is gone after a minute, even for a caller who accepts a stale context.
        _driver.Run(61);
        Assert.Null(_service.GetCached(Power, "all_time", true));
    }

    [Fact]
    public void Without_a_line_there_is_nothing_to_show()
    {
        Task<LeaderboardGetResponse> lost = Get();
        // The failure of the backend must reach the caller as an answer that isn't ok, and not as
        // an exception.
        _server.Reads[0].SetException(new BackendCallException("gameLeaderboardGet", 0, "away"));
        Settle();
        Assert.False(_driver.Ask(_ => lost).ok);
    }

    [Theory]
    [InlineData(3, 0, 12, true)]
    [InlineData(3, 0, 2, false)]
    [InlineData(4, 9, 2, true)]
    [InlineData(3, 9, 12, false)]
    public void Who_is_below_the_steps_wants_to_see_his_neighbours(int entries, int around, int rank, bool isLacking) =>
        Assert.Equal(
            isLacking,
            LeaderboardService.NeedsContextRefresh(
                new()
                {
                    ok = true,
                    entries = [.. Enumerable.Repeat(new LeaderboardEntryDto(), entries)],
                    contextEntries = [.. Enumerable.Repeat(new LeaderboardEntryDto(), around)],
                    myRank = rank,
                }
            )
        );

    [Fact]
    public void A_score_is_sent_again_when_it_has_risen_or_after_five_minutes()
    {
        // The calls run in this order and build on each other: 5 is new, 5 again is held back, 6
        // has risen, 4 is lower, and the last 4 goes out because it is forced.
        Assert.Equal(
            [true, false, true, false, true],
            [Sent(5, false), Sent(5, false), Sent(6, false), Sent(4, false), Sent(4, true)]
        );
        // One second more than five minutes, after which even a lower score goes out unforced.
        _driver.Run(301);
        Assert.True(Sent(4, false));

        bool Sent(int score, bool isForced) =>
            _driver.Ask(ct => _service.SubmitScoreAsync(Power, score, 0, null, isForced, ct));
    }

    Task<LeaderboardGetResponse> Get(bool isForced = false, int radius = 1) =>
        _service.GetAsync(Power, null, isForced, radius, CancellationToken.None);

    /// <summary>
    /// Gives -1 for an answer that is open, failed or cancelled, so a comparison fails instead of
    /// waiting for it.
    /// </summary>
    int Rank(Task<LeaderboardGetResponse> answer) =>
        answer.IsCompletedSuccessfully ? _driver.Ask(_ => answer).myRank : -1;

    /// <summary>
    /// Lets the game run what waits on an answer. Without it the tasks could still be open when
    /// they are checked.
    /// </summary>
    void Settle() => _driver.Run(0.05f);

    /// <summary>A server that answers when the test says so.</summary>
    sealed class HeldBoards : ILeaderboardBackendClient
    {
        /// <summary>
        /// The open reads in the order in which they were asked. Answer takes its index from here,
        /// and each read can be answered only once.
        /// </summary>
        public List<TaskCompletionSource<LeaderboardGetResponse>> Reads { get; } = [];

        public void Answer(int read, int rank) =>
            Reads[read]
                .SetResult(
                    new()
                    {
                        ok = true,
                        boardId = Power,
                        myRank = rank,
                        contextEntries = [new() { rank = rank, isMe = true }],
                    }
                );

        public Task<LeaderboardGetResponse> GetAsync(
            string category,
            string seasonId,
            string viewMode,
            int contextRadius,
            CancellationToken ct
        )
        {
            Reads.Add(new());
            return Reads[^1].Task;
        }

        public Task<LeaderboardGetResponse> GetBorderBlockadeAsync(
            string contentSeasonId,
            int contextRadius,
            CancellationToken ct
        ) => GetAsync("", contentSeasonId, "", contextRadius, ct);

        public Task<LeaderboardSubmitResponse> SubmitAsync(LeaderboardSubmitRequest request, CancellationToken ct) =>
            Task.FromResult(new LeaderboardSubmitResponse { ok = true });
    }
}
