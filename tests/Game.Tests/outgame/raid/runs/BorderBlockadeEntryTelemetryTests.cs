/*
 * Checks the names and reasons under which the entry into a border fight is reported. BuildEntryId
 * joins season, difficulty and practice to one id, and the two Classify methods turn a refusal or
 * an exception into a short reason.
 */
using OutGame.Backend;
using Xunit;

public sealed class BorderBlockadeEntryTelemetryTests
{
    /// <summary>
    /// The usual start of a config id is cut off, unless nothing would remain. Without a config the
    /// season is used, with _ for each character that doesn't fit: "a-b 가" becomes "a_b__". Without
    /// both it is "unknown".
    /// </summary>
    [Theory]
    [InlineData("border_blockade_season_2", "", 3, false, "season_2:d3:p0")]
    [InlineData("border_blockade_", "x", 1, false, "border_blockade_:d1:p0")]
    [InlineData("", "a-b 가", 2, false, "a_b__:d2:p0")]
    [InlineData("", "", 1, true, "unknown:d1:p1")]
    public void An_entry_is_named_after_its_season_difficulty_and_practice(
        string config,
        string season,
        int difficulty,
        bool practice,
        string expected
    ) =>
        Assert.Equal(
            expected,
            BorderBlockadeEntryTelemetry.BuildEntryId(config, season, (BorderBlockadeDifficulty)difficulty, practice)
        );

    [Theory]
    [InlineData("ERR_PARTY_REQUIRED", "not_ready")]
    [InlineData("ACCOUNT_CONTEXT_CHANGED", "cancelled")]
    [InlineData("NOT_ENOUGH_DIMENSION_KEY", "insufficient")]
    [InlineData("else", "server_rejected")]
    [InlineData(null, "unknown")]
    public void A_refused_entry_is_reported_with_its_reason(string? error, string reason) =>
        Assert.Equal(reason, BorderBlockadeEntryTelemetry.ClassifyPrepareFailure(true, error).Reason);

    [Fact]
    public void An_entry_that_failed_is_reported_with_its_reason()
    {
        // The code of the server counts for status 400 only. With 503 the same code is a server
        // error, and status 0 means that no answer came.
        Assert.Equal("insufficient", ReasonOf(TooFewKeys(status: 400)));
        Assert.Equal("server_error", ReasonOf(TooFewKeys(status: 503)));
        Assert.Equal("cancelled", ReasonOf(new OperationCanceledException()));
        Assert.Equal("network_timeout", ReasonOf(new TimeoutException()));
        Assert.Equal("network_error", ReasonOf(new BackendCallException("f", 0, "line")));
        Assert.Equal("unknown", ReasonOf(null));

        static BackendApiException TooFewKeys(int status) => new("f", status, "X", "", "", "NOT_ENOUGH_DIMENSION_KEY");

        static string ReasonOf(Exception? problem) => BorderBlockadeEntryTelemetry.ClassifyException(problem).Reason;
    }
}
