/*
 * Checks how FirebaseHttpClient builds a request, reads the answer, renews refused tokens and
 * gives up when the account changes. The client takes both its tokens from one Proofs object, and
 * the driver's game sends to the ScriptedServer. A test first queues answers and sets up the
 * proofs, then sends through Call or Failure, and last looks at the recorded requests or the
 * failure. Limits of time are measured on the game's clock, which the driver moves on.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class FirebaseHttpClientTests : IDisposable
{
    const string Fine = """{"ok":true,"data":{"uid":"a"}}""",
        AppCheckRefusal = """{"ok":false,"error":{"code":"APP_CHECK_REQUIRED"}}""",
        Refusal = """{"ok":false,"error":{"code":"UNAUTHENTICATED"}}""",
        AccountChanged = "Account changed while the request was pending.";

    readonly ScriptedServer _server = new();
    readonly GameDriver _driver;
    readonly Proofs _proofs = new();
    readonly FirebaseHttpClient _http;

    public FirebaseHttpClientTests()
    {
        _driver = GameDriver.Start("dim", server: _server);
        _http = new FirebaseHttpClient(_proofs, _proofs, 0);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_call_carries_its_record_and_says_who_asks()
    {
        _server.Answer(Fine);
        // Both slashes at the end have to go, or the address below would hold an empty part.
        BackendEndpoints.SetRuntimeOverride("https://server.example/f//");
        Assert.Equal("a", Call(new AccountSetCountryRequest { country = "KR" }).uid);
        HttpRequestMessage request = Assert.Single(_server.Requests);
        Assert.Equal("POST https://server.example/f/accountStatusGet", $"{request.Method} {request.RequestUri}");
        Assert.Equal("""{"country":"KR"}""", _server.Bodies[0]);
        // Compared in full and in order, so one more header fails the test as well.
        Assert.Equal(
            [
                "X-Morvek-Commerce-Policy: 1",
                $"X-Morvek-App-Version: {Application.Version}",
                "Authorization: Bearer id-1",
                "X-Firebase-AppCheck: app-1",
            ],
            request.Headers.Select(header => $"{header.Key}: {string.Join(',', header.Value)}")
        );
        // The whole value is compared, so a charset behind it would fail.
        Assert.Equal("application/json", request.Content.Headers.ContentType.ToString());
    }

    [Fact]
    public void A_record_without_fields_is_not_sent()
    {
        _server.Answer(Fine).Answer(Fine);
        Call(new object());
        Call(null);
        // The server notes an empty string where no content came, so neither null nor a record
        // without fields was written out as JSON.
        Assert.Equal(["", ""], _server.Bodies);
    }

    [Fact]
    public void Without_a_token_for_the_program_a_call_goes_out_with_a_warning_every_half_minute()
    {
        _server.Answer(Fine).Answer(Fine).Answer(Fine);
        // An empty token counts as none: the call goes out without the header.
        _proofs.App = [""];
        Call(null);
        Call(null);
        Assert.All(_server.Requests, static sent => Assert.False(sent.Headers.Contains("X-Firebase-AppCheck")));
        Assert.Equal(
            ["[app-check] token unavailable for endpoint=accountStatusGet; proceeding (assuming enforce OFF)."],
            _driver.Log.Warnings
        );
        // Past the half minute the third call warns again. Its suppressed=1 is the second call,
        // which was silent.
        _driver.Run(31);
        Call(null);
        Assert.EndsWith("(assuming enforce OFF). suppressed=1", _driver.Log.Warnings[^1]);
    }

    /// <summary>
    /// A null code means that the call succeeds, an empty one that no usable answer came, and any
    /// other that the server refused with it. In the second row the message is empty, so the code
    /// takes its place, and the code inside the details is ignored.
    /// </summary>
    [Theory]
    [InlineData(500, Fine, null, null)]
    [InlineData(
        200,
        """{"ok":false,"error":{"code":"NOT_FOUND","message":"","details":{"code":"FINE"}}}""",
        "NOT_FOUND",
        "NOT_FOUND"
    )]
    [InlineData(403, """{"ok":false}""", "UNKNOWN", "no error message")]
    [InlineData(502, "<html>", "", "envelope parse failed: ")]
    [InlineData(200, "null", "", "envelope null")]
    [InlineData(204, "", "", "empty response (HTTP 204)")]
    [InlineData(0, "", "", "empty response (HTTP 0)")]
    public void What_the_answer_says_counts_more_than_its_status(int status, string text, string? code, string? message)
    {
        // No server can answer with status 0, so the line is cut and the queued answer isn't used.
        if (status == 0)
            _driver.Server.IsCut = true;
        _server.Answer(text, status);
        Exception? failure = Record.Exception(() => Call(null));
        if (failure is BackendApiException refused)
        {
            Assert.Equal(code, refused.Code);
            Assert.Equal(status, refused.HttpStatus);
            Assert.Equal(text, refused.RawBody);
        }
        else if (code is not null)
            Assert.Equal(status, Assert.IsType<BackendCallException>(failure).HttpStatus);
        // Only the beginning is compared, because the parser's own words follow "envelope parse
        // failed: ".
        Assert.StartsWith(message ?? "", failure?.Message ?? "");
        Assert.Equal(message is null, failure is null);
    }

    /// <param name="answers">The status of each, with "a" where the program is refused and not the player.</param>
    /// <param name="sent">Both tokens of each request: the player's and the program's.</param>
    /// <param name="newApp">What the program gets when it asks for another token.</param>
    [Theory]
    [InlineData("200", "id-1 app-1")]
    [InlineData("401 200", "id-1 app-1, id-2 app-1")]
    [InlineData("401 401", "id-1 app-1, id-2 app-1")]
    [InlineData("403a 401 200", "id-1 app-1, id-1 app-2, id-2 app-2")]
    [InlineData("401 401a 200", "id-1 app-1, id-2 app-1, id-2 app-2")]
    [InlineData("401a 401a", "id-1 app-1, id-1 app-2")]
    [InlineData("403a", "id-1 app-1", "app-1")]
    [InlineData("200a", "id-1 app-1")]
    public void A_refused_token_is_renewed_once(string answers, string sent, string newApp = "app-2")
    {
        // The first is the token the program has, the second what it gets after a refusal. In
        // "403a 401 200" the first answer refuses the program, so app-2 is fetched and id-1 kept;
        // the second refuses the player, so id-2 joins app-2, and the third is fine. Each token is
        // renewed once at most: "401 401" ends after two requests. When the new token equals the
        // refused one, nothing is sent again, and a refusal with status 200 isn't tried again
        // either.
        _proofs.App = ["app-1", newApp];
        string[] all = answers.Split(' ');
        foreach (string answer in all)
        {
            string text =
                answer.EndsWith('a') ? AppCheckRefusal
                : answer == "200" ? Fine
                : Refusal;
            _server.Answer(text, int.Parse(answer.TrimEnd('a')));
        }
        Exception? failure = Record.Exception(() => Call(null));
        Assert.Equal(sent, string.Join(", ", _server.Requests.Select(TokensOf)));
        // The last answer decides how the call ends, whatever was refused before it.
        if (all[^1] == "200")
            Assert.Null(failure);
        else
        {
            var refused = Assert.IsType<BackendApiException>(failure);
            Assert.Equal(all[^1].EndsWith('a'), refused.IsAppCheckError);
            // A 401 that refuses the program is both kinds of error at once, while 403a and 200a
            // are only the program's.
            Assert.Equal(all[^1] is "401" or "401a", refused.IsAuthError);
        }

        // Throws when a request lacks the program's token or carries two, so each request must
        // have exactly one.
        static string TokensOf(HttpRequestMessage request) =>
            $"{request.Headers.Authorization.Parameter} {request.Headers.GetValues("X-Firebase-AppCheck").Single()}";
    }

    [Fact]
    public void Without_an_account_nothing_is_asked()
    {
        _proofs.CurrentUid = null;
        Assert.Equal(AccountChanged, Failure());
        // The account is checked before a token is fetched, not only before sending.
        Assert.Equal(0, _proofs.Fetches);
        Assert.Empty(_server.Requests);
    }

    [Fact]
    public void Nothing_is_sent_when_somebody_else_signs_in_while_the_token_is_fetched()
    {
        // Runs inside the fetch, so the account is right when the call begins and wrong when its
        // token arrives.
        _proofs.Fetching = () => _proofs.CurrentUid = "b";
        Assert.Equal(AccountChanged, Failure());
        Assert.Empty(_server.Requests);
    }

    /// <summary>Only what it says about the day is true for everybody.</summary>
    [Fact]
    public void An_answer_is_only_for_the_account_that_asked()
    {
        _server.Answer(Fine, days: "3:0", time: "1790000000000");
        Task<AccountStatusGetResponse> asked = _http.GetAsync<AccountStatusGetResponse>(
            "accountStatusGet",
            TestContext.Current.CancellationToken
        );
        // The call is still pending here, and its answer comes in only while the game runs on.
        _proofs.CurrentUid = "b";
        _driver.Run(0.1f);
        // A task wraps its failure in an AggregateException, so the message is one level down.
        Assert.Equal(AccountChanged, asked.Exception?.InnerException?.Message);
        // The headers about the day are taken over although the answer itself is thrown away.
        Assert.True(DailyResetPolicy.HasServerPolicy);
    }

    [Fact]
    public void While_the_account_changes_only_its_status_can_be_asked_for()
    {
        const string Mismatch = "Game session and Firebase account do not match.";
        // Differs from the current "a". The other tests leave the session null, which doesn't
        // count as a mismatch.
        _proofs.SessionUid = "another";
        Assert.Equal(Mismatch, Failure());
        AccountRestartCoordinator.BeginTransition(
            AccountRestartFlow.RestoreExistingAccount,
            null,
            requiresCloudSnapshot: false
        );
        // The change must be towards the very account that asks, here "a", for its status to be
        // let through.
        AccountRestartCoordinator.SetTargetUid(_proofs.CurrentUid);
        _server.Answer(Fine);
        Assert.Null(Failure());
        // No answer is left in the queue, so a request that got out would fail with another
        // message than this one.
        Exception refused = Assert.Throws<BackendCallException>(() =>
            _driver.Ask(ct => _http.GetAsync<AccountStatusGetResponse>("walletGet", ct))
        );
        Assert.Equal(Mismatch, refused.Message);
    }

    [Fact]
    public void An_account_that_isnt_signed_in_can_be_asked_about_with_its_own_token()
    {
        _proofs.CurrentUid = null;
        _server.Answer(Refusal, 401);
        // The body of a 401 comes back as it is, without an exception, and the single request
        // below shows that no other token was tried.
        Assert.Equal(Refusal, _driver.Ask(ct => _http.PostRawWithExplicitIdTokenAsync<object>("f", null, "his", ct)));
        Assert.Equal("his", Assert.Single(_server.Requests).Headers.Authorization.Parameter);
        Assert.Throws<BackendCallException>(() =>
            _driver.Ask(ct => _http.PostRawWithExplicitIdTokenAsync<object>("f", null, " ", ct))
        );
    }

    [Fact]
    public void A_call_without_an_answer_ends_after_fifteen_seconds()
    {
        _driver.Server.LostRequests = 1;
        double start = _driver.Game.Clock.RealTime;
        // A call that runs out of time ends with the same words as one whose line is cut.
        Assert.Equal("empty response (HTTP 0)", Failure());
        // The extra tenth leaves room for the step of the game in which the limit is noticed.
        Assert.InRange(_driver.Game.Clock.RealTime - start, 15, 15.1);
    }

    [Fact]
    public void A_call_can_be_cancelled()
    {
        _driver.Server.LostRequests = 1;
        using var given = new CancellationTokenSource();
        Task<AccountStatusGetResponse> asked = _http.GetAsync<AccountStatusGetResponse>("f", given.Token);
        // One second is far below the limit of fifteen, so only the cancelling can end the call.
        _driver.Run(1);
        given.Cancel();
        _driver.Run(0.05f);
        // It ends as cancelled and not as a failed call, so a caller can tell the two apart.
        Assert.True(asked.IsCanceled);
    }

    [Fact]
    public void A_token_for_the_program_that_takes_long_holds_a_call_up_for_half_a_second()
    {
        // Never completed, so the call has to go on by itself and leave the header out.
        _proofs.AppAnswers = new TaskCompletionSource<string?>();
        _server.Answer(Fine);
        double start = _driver.Game.Clock.RealTime;
        Assert.Null(Failure());
        Assert.InRange(_driver.Game.Clock.RealTime - start, 0.5, 0.6);
        Assert.False(_server.Requests[^1].Headers.Contains("X-Firebase-AppCheck"));
    }

    /// <summary>
    /// Waits until the call has ended, so its answer must be queued before. A failure is thrown to
    /// the test.
    /// </summary>
    AccountStatusGetResponse Call(object? request) =>
        _driver.Ask(ct => _http.PostAsync<object, AccountStatusGetResponse>("accountStatusGet", request, ct));

    /// <summary>
    /// Null means that the call succeeded.
    /// </summary>
    string? Failure() => Record.Exception(() => Call(null))?.Message;

    /// <summary>
    /// Plays both providers. The player's token is id-1 until a refresh is forced and id-2 then, so
    /// the requests show which of them was renewed.
    /// </summary>
    sealed class Proofs : IIdTokenProvider, IAppCheckTokenProvider
    {
        public string? CurrentUid { get; set; } = "a";
        public string? SessionUid { get; set; }
        /// <summary>
        /// The first is given at once, the second only after a refusal, so a test that refuses the
        /// program's token must set two.
        /// </summary>
        public string[] App { get; set; } = ["app-1"];
        /// <summary>
        /// While this is null the program's token comes at once; otherwise a call waits for this
        /// task.
        /// </summary>
        public TaskCompletionSource<string?>? AppAnswers { get; set; }
        public Action? Fetching { get; set; }
        public int Fetches { get; private set; }

        public Task<string?> GetAsync(bool forceRefresh, CancellationToken ct)
        {
            // Counts the player's tokens only.
            Fetches++;
            Fetching?.Invoke();
            return Task.FromResult<string?>(forceRefresh ? "id-2" : "id-1");
        }

        public Task<string?> GetAsync(CancellationToken ct) => AppAnswers?.Task ?? Task.FromResult<string?>(App[0]);

        public Task<string?> RecoverAsync(string? rejectedToken, CancellationToken ct) =>
            Task.FromResult<string?>(App[1]);
    }
}
