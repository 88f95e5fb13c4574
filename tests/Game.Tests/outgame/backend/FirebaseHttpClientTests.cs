/*
 * Tests how a call to the backend is sent, proved, repeated and judged. `_driver` runs the game
 * with `_server`, which is given its answers before the call and records each request, while
 * `_proofs` plays both the ID token and the App Check provider of `_http`. Most tests queue
 * answers, go through `Call` or `Failure`, and then compare what was sent with what came back. A
 * test that must change something in the middle of a call starts the task itself and runs the
 * driver in steps.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class FirebaseHttpClientTests : IDisposable
{
    const string Fine = """{"ok":true,"data":{"uid":"a"}}""",
        AppCheckRefusal = """{"ok":false,"error":{"code":"APP_CHECK_REQUIRED"}}""",
        Refusal = """{"ok":false,"error":{"code":"UNAUTHENTICATED"}}""";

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
    public void Nothing_is_sent_before_the_game_is_on_the_screen()
    {
        _server.Answer(Fine).Answer(Fine);
        var seen = new TaskCompletionSource();
        // This one is asked first but waits for `seen`, so the request on record below is "/late"
        // alone. It goes out only after `SetResult`, and takes the second answer.
        Task<ServerReply> early = Ask("early", seen.Task);
        // Asked later, but of a game that is seen.
        Assert.Equal(Fine, _driver.Ask(_ => Ask("late", Task.CompletedTask)).Text);
        Assert.Equal("/late", Assert.Single(_server.Requests).RequestUri?.AbsolutePath);
        seen.SetResult();
        Assert.Equal(Fine, _driver.Ask(_ => early).Text);

        // Each question gets its own connection, so holding one back can't delay the other; they
        // share only the server and the clock.
        Task<ServerReply> Ask(string page, Task opens) =>
            new ServerConnection(new HttpClient(_server), _driver.Game.Clock) { Opens = opens }.Send(
                () => new(HttpMethod.Get, $"http://here/{page}"),
                TimeSpan.FromSeconds(1),
                TestContext.Current.CancellationToken
            );
    }

    [Fact]
    public void A_call_carries_its_record_and_who_asks()
    {
        _server.Answer(Fine).Answer(Fine).Answer(Fine);
        // The slashes at the end are cut off: "f//" and "accountStatusGet" become
        // "f/accountStatusGet".
        BackendEndpoints.SetRuntimeOverride("https://server.example/f//");
        Assert.Equal("a", Call(new AccountSetCountryRequest { country = "KR" }).uid);
        HttpRequestMessage request = _server.Requests[0];
        Assert.Equal("POST https://server.example/f/accountStatusGet", $"{request.Method} {request.RequestUri}");
        Assert.Equal("""{"country":"KR"}""", _server.Bodies[0]);
        // The list is compared in order, so a header that is added, dropped or moved fails here.
        Assert.Equal(
            [
                "X-Morvek-Commerce-Policy: 1",
                $"X-Morvek-App-Version: {Application.Version}",
                "Authorization: Bearer id-1",
                "X-Firebase-AppCheck: app-1",
            ],
            request.Headers.Select(header => $"{header.Key}: {string.Join(',', header.Value)}")
        );
        Assert.Equal("application/json", request.Content.Headers.ContentType.ToString());

        // An empty App Check token doesn't stop a call. It goes out without the header, and a
        // warning is logged.
        _proofs.App = [""];
        Call(new object());
        Call(null);
        // A request without fields and no request at all both arrive as an empty body.
        Assert.Equal(["", ""], _server.Bodies.Skip(1));
        Assert.False(_server.Requests[1].Headers.Contains("X-Firebase-AppCheck"));
        Assert.Equal(
            ["[app-check] token unavailable for endpoint=accountStatusGet; proceeding (assuming enforce OFF)."],
            _driver.Log.Warnings
        );
        // Two calls went out without a token, but only the first was logged. After 31 seconds the
        // next one is logged again and counts the one that was held back: suppressed=1.
        _driver.Run(31);
        _server.Answer(Fine);
        Call(null);
        Assert.EndsWith("(assuming enforce OFF). suppressed=1", _driver.Log.Warnings[^1]);
    }

    /// <summary>
    /// A null code and message mean that the call succeeds, as with status 500 and a body that says
    /// ok. An empty code stands for a `BackendCallException`, where no envelope could be read, and
    /// any other code for a `BackendApiException`. In the second row the inner code "FINE" is
    /// ignored, and the empty message is replaced by the code.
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
        // Status 0 can't come from a server, so the connection is cut and the prepared answer
        // isn't what the call gets.
        if (status == 0)
            _driver.Server.IsCut = true;
        _server.Answer(text, status);
        Exception? failure = Record.Exception(() => Call(null));
        if (failure is BackendApiException refused)
            Assert.Equal((code, status, text), (refused.Code, refused.HttpStatus, refused.RawBody));
        else if (code is not null)
            Assert.Equal(status, Assert.IsType<BackendCallException>(failure).HttpStatus);
        Assert.StartsWith(message ?? "", failure?.Message ?? "");
        // Needed for the rows without a message: there the line above compares with "", which any
        // failure would pass.
        Assert.Equal(message is null, failure is null);
    }

    /// <summary>
    /// "Feature Flag" is found in any case of letters, but only counts together with
    /// FAILED_PRECONDITION, while "feature_disabled" counts with any code here. Status 401 is an
    /// auth error whatever the code says; a code in small letters with status 400 is none.
    /// </summary>
    [Theory]
    [InlineData("FAILED_PRECONDITION", 400, "a Feature Flag is off", false, true)]
    [InlineData("INVALID_ARGUMENT", 400, "a feature flag is off", false, false)]
    [InlineData("ANY", 401, "feature_disabled", true, true)]
    [InlineData("unauthenticated", 400, "", false, false)]
    public void Refusals_tell_their_kind(string code, int status, string body, bool isAuth, bool isFeatureOff)
    {
        var refusal = new BackendApiException("f", status, code, null, body, null);
        Assert.Equal(isAuth, refusal.IsAuthError);
        Assert.Equal(isFeatureOff, refusal.IsFeatureDisabledError);
        Assert.Equal(code, refusal.Message);
    }

    /// <summary>Each answer as its status, with "a" for a refused program.</summary>
    [Theory]
    [InlineData("200", "id-1 app-1")]
    [InlineData("401 200", "id-1 app-1, id-2 app-1")]
    [InlineData("401 401", "id-1 app-1, id-2 app-1")]
    [InlineData("403a 401 200", "id-1 app-1, id-1 app-2, id-2 app-2")]
    [InlineData("401 401a 200", "id-1 app-1, id-2 app-1, id-2 app-2")]
    [InlineData("401a 401a", "id-1 app-1, id-1 app-2")]
    [InlineData("403a", "id-1 app-1", "app-1")]
    [InlineData("200a", "id-1 app-1")]
    public void A_refused_proof_is_renewed_once(string answers, string sent, string otherApp = "app-2")
    {
        // The first token is what a call starts with, the second is what `RecoverAsync` gives. If
        // both are "app-1", there is nothing new to send, so "403a" ends after one request.
        _proofs.App = ["app-1", otherApp];
        // For "401 401a 200" the first refusal renews the ID token (id-2 app-1), the second the
        // App Check token (id-2 app-2), and the third request succeeds. A second refusal of the
        // same proof ends the call. "200a" is a refusal too, but its status leads to no second
        // try.
        foreach (string answer in answers.Split(' '))
            _server.Answer(
                answer.EndsWith('a') ? AppCheckRefusal
                    : answer == "200" ? Fine
                    : Refusal,
                int.Parse(answer.TrimEnd('a'))
            );
        Exception? failure = Record.Exception(() => Call(null));
        Assert.Equal(
            sent,
            string.Join(
                ", ",
                _server.Requests.Select(request =>
                    $"{request.Headers.Authorization.Parameter} "
                    + $"{request.Headers.GetValues("X-Firebase-AppCheck").Single()}"
                )
            )
        );
        // "200a" doesn't end with "200", so it is checked as a failure. "401a" must be both kinds
        // of error at once: App Check by its code, auth by its status.
        if (answers.EndsWith("200"))
            Assert.Null(failure);
        else
            Assert.Equal(
                (answers.EndsWith('a'), answers.EndsWith("401a") || answers.EndsWith("401")),
                (((BackendApiException)failure).IsAppCheckError, ((BackendApiException)failure).IsAuthError)
            );
    }

    [Fact]
    public void An_answer_is_only_for_the_account_that_asked()
    {
        const string Changed = "Account changed while the request was pending.";
        // With nobody signed in, the call fails before any proof is fetched.
        _proofs.CurrentUid = null;
        Assert.Equal(Changed, Failure());
        Assert.Equal(0, _proofs.Fetches);

        // Somebody else signs in while the proof is fetched, and later while the answer is on its way.
        _proofs.CurrentUid = "a";
        // The account changes from "a" to "b" inside the fetch, so the call must compare again
        // before it sends; `_server.Requests` stays empty.
        _proofs.Fetching = () => _proofs.CurrentUid = "b";
        Assert.Equal(Changed, Failure());
        _proofs.Fetching = null;
        Assert.Empty(_server.Requests);
        _server.Answer(Fine, days: "3:0", time: "1790000000000");
        // Started without `Ask`, so that the account can change from "b" to "c" before the answer
        // is handed over.
        Task<AccountStatusGetResponse> asked = _http.GetAsync<AccountStatusGetResponse>(
            "accountStatusGet",
            TestContext.Current.CancellationToken
        );
        _proofs.CurrentUid = "c";
        _driver.Run(0.1f);
        Assert.Equal(Changed, asked.Exception?.InnerException?.Message);
        // What it says about the day is true for everybody.
        Assert.True(DailyResetPolicy.HasServerPolicy);

        // Now the account stays the same during the call, but the game session belongs to another
        // uid.
        _proofs.SessionUid = "another";
        Assert.Equal("Game session and Firebase account do not match.", Failure());
        AccountRestartCoordinator.BeginTransition(
            AccountRestartFlow.RestoreExistingAccount,
            null,
            requiresCloudSnapshot: false
        );
        // While an existing account is being restored, the target uid may ask for its status in
        // spite of the other session. `walletGet` is still refused.
        AccountRestartCoordinator.SetTargetUid("c");
        _server.Answer(Fine);
        Assert.Null(Failure());
        Assert.Equal(
            "Game session and Firebase account do not match.",
            Assert
                .Throws<BackendCallException>(() =>
                    _driver.Ask(ct => _http.GetAsync<AccountStatusGetResponse>("walletGet", ct))
                )
                .Message
        );
    }

    [Fact]
    public void Who_isnt_signed_in_here_can_be_asked_about_with_his_own_proof()
    {
        _proofs.CurrentUid = null;
        _server.Answer(Refusal, 401);
        // The refusal comes back as raw text, without an exception and without a second request,
        // since a proof given by the caller isn't renewed.
        Assert.Equal(Refusal, _driver.Ask(ct => _http.PostRawWithExplicitIdTokenAsync<object>("f", null, "his", ct)));
        Assert.Equal("his", Assert.Single(_server.Requests).Headers.Authorization.Parameter);
        Assert.Throws<BackendCallException>(() =>
            _driver.Ask(ct => _http.PostRawWithExplicitIdTokenAsync<object>("f", null, " ", ct))
        );
    }

    [Fact]
    public void A_call_ends_when_it_takes_too_long_or_is_cancelled()
    {
        _driver.Server.LostRequests = 2;
        double start = _driver.Game.Clock.RealTime;
        Assert.Equal("empty response (HTTP 0)", Failure());
        // Measured on the game's clock: a request that gets no answer is given up after 15 seconds
        // and reads like an empty answer.
        Assert.InRange(_driver.Game.Clock.RealTime - start, 15, 15.1);

        using var given = new CancellationTokenSource();
        Task<AccountStatusGetResponse> asked = _http.GetAsync<AccountStatusGetResponse>("f", given.Token);
        // The call has to be under way before it is cancelled; the short run afterwards lets it
        // notice.
        _driver.Run(1);
        given.Cancel();
        _driver.Run(0.05f);
        Assert.True(asked.IsCanceled);

        // A slow word about the program holds nothing up for long.
        _proofs.AppAnswers = new TaskCompletionSource<string?>();
        _server.Answer(Fine);
        start = _driver.Game.Clock.RealTime;
        Assert.Null(Failure());
        // The App Check token never comes, so the call waits half a second for it and then goes
        // out without the header.
        Assert.InRange(_driver.Game.Clock.RealTime - start, 0.5, 0.6);
        Assert.False(_server.Requests[^1].Headers.Contains("X-Firebase-AppCheck"));
    }

    [Theory]
    [InlineData("https://other.example/x/", "https://other.example/x")]
    [InlineData("http://127.0.0.1:5000", "http://127.0.0.1:5000")]
    [InlineData("", BackendEndpoints.BuiltIn)]
    [InlineData("http://other.example", BackendEndpoints.BuiltIn, true)]
    [InlineData("other.example", BackendEndpoints.BuiltIn, true)]
    [InlineData("https://a:b@other.example", BackendEndpoints.BuiltIn, true)]
    public void Only_a_safe_address_is_used(string address, string used, bool warns = false)
    {
        Game.Of<KeyValueStore>().SetText(BackendEndpoints.PrefBaseUrl, address);
        Assert.Equal(used, BackendEndpoints.FunctionsBaseUrl);
        Assert.Equal($"{used}/f", BackendEndpoints.Url("f"));
        Assert.Equal(used, BackendEndpoints.Url(""));
        Assert.Equal(warns ? 1 : 0, _driver.Log.Warnings.Count);
        // Each call looks at both addresses, and the log hears of each only once.
        BackendEndpoints.SetRuntimeOverride("http://third.example");
        // The override is refused, so the stored address or `BuiltIn` stays in use. That adds one
        // warning, and the second reading adds none: 2 where the stored address was refused too,
        // otherwise 1.
        Assert.Equal((used, used), (BackendEndpoints.FunctionsBaseUrl, BackendEndpoints.FunctionsBaseUrl));
        Assert.Equal(warns ? 2 : 1, _driver.Log.Warnings.Count);
    }

    AccountStatusGetResponse Call(object? request) =>
        _driver.Ask(ct => _http.PostAsync<object, AccountStatusGetResponse>("accountStatusGet", request, ct));

    /// <summary>
    /// Null means that the call succeeded.
    /// </summary>
    string? Failure() => Record.Exception(() => Call(null))?.Message;

    sealed class Proofs : IIdTokenProvider, IAppCheckTokenProvider
    {
        public string? CurrentUid { get; set; } = "a";
        public string? SessionUid { get; set; }
        /// <summary>
        /// `GetAsync` gives the first and `RecoverAsync` the second, so a test that leads to a
        /// recovery must set two.
        /// </summary>
        public string[] App { get; set; } = ["app-1"];
        public TaskCompletionSource<string?>? AppAnswers { get; set; }
        /// <summary>
        /// Runs after the fetch is counted and before the token is returned, so a test can change
        /// the account at that moment.
        /// </summary>
        public Action? Fetching { get; set; }
        public int Fetches { get; private set; }

        /// <summary>
        /// The token tells which kind of fetch it came from: "id-2" is only sent after a forced
        /// refresh.
        /// </summary>
        public Task<string?> GetAsync(bool forceRefresh, CancellationToken ct)
        {
            Fetches++;
            Fetching?.Invoke();
            return Task.FromResult<string?>(forceRefresh ? "id-2" : "id-1");
        }

        public Task<string?> GetAsync(CancellationToken ct) => AppAnswers?.Task ?? Task.FromResult<string?>(App[0]);

        public Task<string?> RecoverAsync(string? rejectedToken, CancellationToken ct) =>
            Task.FromResult<string?>(App[1]);
    }
}
