/*
 * Checks how MoonFestivalRunClient writes down a song, tells the server of its beginning and end,
 * and settles what an earlier song has left behind. A test lines up answers on the FestivalServer,
 * goes through Begin, PrepareFinish and Finish, and reads from Asked and Requests what was sent. A
 * new client over the same store stands for a restarted program, because it knows of the earlier
 * song only by the note kept for the account. Somebody must be signed in before a client is made,
 * or its constructor throws.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class MoonFestivalRunClientTests : IDisposable
{
    /// <summary>
    /// Handed to the driver at its start, so that a test can make writing fail through CallsLeft.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    readonly GameDriver _driver;
    readonly FestivalServer _server = new();
    readonly KeyValueStore _store;

    public MoonFestivalRunClientTests()
    {
        _driver = GameDriver.Start("dim", files: _files);
        _store = Game.Of<KeyValueStore>();
        _driver.SignIn("me");
        BackendClients.SetGenericEvent(_server);
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The key ends with the name given to SignIn. The text is empty when no song is waiting to be
    /// settled.
    /// </summary>
    string Kept => _store.GetText("MoonFestival.Pending.v1.me");

    [Fact]
    public void A_result_is_written_down_before_it_is_sent_and_each_try_sends_the_same()
    {
        // Looks into the store while a request is under way: its run id must be in the note
        // already, or a stop at this moment would lose the song.
        _server.Meanwhile = () => Assert.Contains(_server.Requests[^1].runId, Kept);
        // Begin is answered as usual, the first end gets silence, and the end that the new client
        // sends is answered again.
        _server.Answer(null, FestivalServer.Silence(), null);
        var client = new MoonFestivalRunClient();
        Begin(client);
        client.PrepareFinish(EventRunEnd.Completed, 72, 900);
        // The first result stands: this later one must not replace the 900 points and 72 seconds,
        // as the last request shows.
        client.PrepareFinish(EventRunEnd.Left, 0, 0);
        Assert.Throws<BackendCallException>(() => Finish(client));
        // The program was stopped before an answer came.
        client = new();
        Assert.Equal(400, Finish(client).confirmedMinigameGrantedAmount);
        Assert.Equal(["begin", "completed", "completed"], _server.Asked);
        Assert.Equal(900, _server.Requests[2].score);
        Assert.Equal(72, _server.Requests[2].moonFestivalResult.elapsed);
        // Begin and both tries of the end carry one run id, so they all speak of the same song.
        Assert.Equal(_server.Requests[0].runId, _server.Requests[1].runId);
        Assert.Equal(_server.Requests[2].runId, _server.Requests[1].runId);
        Assert.Matches("^moon_[0-9a-f]{32}$", _server.Requests[0].runId);
        Assert.Equal(("", false), (Kept, client.HasPending));
    }

    /// <summary>
    /// What the server answers when the next song begins, and what it is asked then. Nothing it says may lock the
    /// festival for ever.
    /// </summary>
    [Theory]
    [InlineData(Song.Completed, "", "completed begin", true)]
    [InlineData(Song.Begun, "", "camp_return begin", true)]
    [InlineData(Song.Completed, "INVALID_ARGUMENT", "completed camp_return begin", true)]
    [InlineData(Song.Completed, "INVALID_ARGUMENT INVALID_ARGUMENT", "completed camp_return begin", true)]
    [InlineData(Song.Completed, "INVALID_ARGUMENT NOT_FOUND", "completed camp_return begin", true)]
    [InlineData(Song.Completed, "FAILED_PRECONDITION", "completed begin", true)]
    [InlineData(Song.Completed, "silence", "completed", false)]
    [InlineData(Song.Completed, "INVALID_ARGUMENT silence", "completed camp_return", false)]
    [InlineData(Song.Unheard, "INVALID_ARGUMENT", "begin begin", true)]
    [InlineData(Song.Unheard, "", "begin camp_return begin", true)]
    public void The_song_before_never_locks_the_next_one(Song before, string answers, string asked, bool begins)
    {
        var client = new MoonFestivalRunClient();
        // Silence leaves open whether the server has counted the beginning, so the note stays. The
        // next client therefore sends begin again before it settles the song.
        if (before == Song.Unheard)
        {
            _server.Answer(FestivalServer.Silence());
            Assert.Throws<BackendCallException>(() => Begin(client));
        }
        else
            Begin(client);
        if (before == Song.Completed)
            client.PrepareFinish(EventRunEnd.Completed, 72, 1);
        // From here on only what the next beginning causes is counted.
        _server.Asked.Clear();
        // An empty text lines up nothing, and the server answers as usual. With "INVALID_ARGUMENT
        // silence" the result is refused, camp_return is tried and gets no answer, so the new song
        // doesn't begin.
        foreach (string answer in answers.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            _server.Answer(answer == "silence" ? FestivalServer.Silence() : FestivalServer.Refusal(answer));
        client = new();
        Assert.Equal(begins, Record.Exception(() => Begin(client)) is null);
        Assert.Equal(asked, string.Join(' ', _server.Asked));
        // True in both outcomes: the note holds either the song that has just begun or the old one
        // that is still unsettled.
        Assert.True(client.HasPending);
    }

    [Fact]
    public void A_note_that_cannot_be_read_is_put_aside()
    {
        _store.SetText("MoonFestival.Pending.v1.me", "{ \"start\": [");
        Begin(new());
        Assert.Equal(["begin"], _server.Asked);
        // The unreadable text is moved to a key of its own, and the new song begins without
        // settling anything.
        Assert.StartsWith("{ \"start\"", _store.GetText("MoonFestival.Damaged.v1.me"));
    }

    [Theory]
    [InlineData(double.NaN)]
    [InlineData(double.PositiveInfinity)]
    [InlineData(-1)]
    public void A_time_that_cannot_be_counts_as_left(double elapsed)
    {
        var client = new MoonFestivalRunClient();
        // There is nothing to finish before a song has begun.
        Assert.Throws<InvalidOperationException>(() => Finish(client));
        Begin(client);
        client.PrepareFinish(EventRunEnd.Completed, elapsed, 5);
        Finish(client);
        // Though Completed was handed in, an impossible time turns it into Left, with neither
        // score nor time.
        Assert.Equal(EventRunEnd.Left, _server.Requests[^1].reason);
        Assert.Equal(0, _server.Requests[^1].score);
        Assert.Equal(0, _server.Requests[^1].moonFestivalResult.elapsed);
    }

    [Fact]
    public void Nobody_plays_without_an_account()
    {
        _driver.SignIn("");
        Assert.Throws<InvalidOperationException>(() => new MoonFestivalRunClient());
    }

    [Fact]
    public void A_refused_begin_is_forgotten_and_what_is_left_is_settled_once()
    {
        _server.Answer(FestivalServer.Refusal("FAILED_PRECONDITION"));
        var client = new MoonFestivalRunClient();
        Assert.Throws<BackendApiException>(() => Begin(client));
        // A refusal is a clear answer, so the note goes at once. After silence it would have
        // stayed.
        Assert.Equal(("", false), (Kept, client.HasPending));
        Begin(client);
        MoonFestivalRunClient first = new(),
            second = new();
        // Both clients know of the same begun song and recover at the same time, yet only one
        // camp_return may reach the server.
        _driver.Ask(_ => Task.WhenAll(first.RecoverAsync(), second.RecoverAsync()));
        Assert.Equal(["begin", "begin", "camp_return"], _server.Asked);
    }

    /// <summary>A full disk takes no result away, and no song begins that could be lost.</summary>
    [Fact]
    public void A_result_that_cannot_be_written_down_is_settled_from_memory()
    {
        var client = new MoonFestivalRunClient();
        Begin(client);
        // Set after Begin, so the beginning is on the disk and the result alone can't be written.
        _files.CallsLeft = 0;
        client.PrepareFinish(EventRunEnd.Completed, 72, 900);
        Assert.Equal(400, Finish(client).confirmedMinigameGrantedAmount);
        // It fails before the server is asked, so no second begin appears among the requests.
        Assert.Throws<IOException>(() => Begin(client));
        Assert.Equal(["begin", "completed"], _server.Asked);
        Assert.All(_driver.Log.Errors, static error => Assert.Contains("could not be written", error));
        _driver.Log.Errors.Clear();
        _files.CallsLeft = int.MaxValue;
    }

    /// <summary>
    /// Ask runs the game until the task is done and passes its exception on, which the tests catch
    /// around this call.
    /// </summary>
    void Begin(MoonFestivalRunClient client) =>
        _driver.Ask(_ =>
            client.BeginAsync(
                new() { eventId = "moon" },
                _driver.Content.Get<MoonCollectSettings>("moon-collect"),
                0,
                2
            )
        );

    GenericEventResponse Finish(MoonFestivalRunClient client) => _driver.Ask(_ => client.FinishAsync());

    /// <summary>How far the song before has come.</summary>
    public enum Song
    {
        /// <summary>No answer to its beginning has come.</summary>
        Unheard,
        Begun,
        /// <summary>
        /// PrepareFinish has written the result down, but it hasn't been sent.
        /// </summary>
        Completed,
    }
}
