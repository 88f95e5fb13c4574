/*
 * Checks how identity tokens and app attestation tokens are fetched, kept and given up. Identity
 * tokens come from a ScriptedServer, whose answers the tests line up before they ask; attestation
 * tokens come from the fake Attestation, added to the game before the first call. Both kinds
 * depend on the game's clock, so tests move it with Run to reach the end of a token or a pause.
 * Helpers such as Id and App ask through the driver and return the result.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class TokenTests : IDisposable
{
    readonly ScriptedServer _server = new();
    readonly GameDriver _driver;
    readonly FirebaseAuthIdTokenProvider _ids = new();

    public TokenTests() => _driver = GameDriver.Start("dim", server: _server);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_last_good_token_serves_for_a_while_when_no_new_one_comes()
    {
        Assert.Null(Id());
        SignIn();
        Proof("a-1");
        Assert.Equal("a-1", Id());
        // The server refuses, then the line is cut, and then the answer takes too long.
        _server.Answer("busy", 500);
        Assert.Equal("a-1", Id());
        _driver.Server.IsCut = true;
        // An ordinary request may fall back on the old token, but a forced one wants a new token
        // or none.
        Assert.Equal(("a-1", null), (Id(), Id(isForced: true)));
        _driver.Server.IsCut = false;
        _driver.Server.DelaySeconds = 10;
        Proof("a-2");
        Assert.Equal("a-1", Id());
        // One warning for each fallback: the refusal, the cut line and the slow answer. The forced
        // request fell back on nothing and adds none.
        Assert.Equal(3, _driver.Log.Warnings.Count(warning => warning.Contains("serves again")));
        // However often it was used, it expires 45 minutes after it was fetched.
        _driver.Server.IsCut = true;
        _driver.Run(44 * 60);
        Assert.Equal("a-1", Id());
        _driver.Run(60);
        Assert.Null(Id());
    }

    [Fact]
    public void Those_who_ask_together_share_one_request()
    {
        SignIn();
        // Two answers for three callers: the ordinary two share the first, and the forced one must
        // not join them, so it takes the second.
        Proof("a-2");
        Proof("a-3");
        Task<string?>[] asked = [Fetch(false), Fetch(false), Fetch(true)];
        _driver.Run(0.1f);
        Assert.Equal(["a-2", "a-2", "a-3"], asked.Select(token => token.IsCompleted ? token.Result : ""));
    }

    [Fact]
    public void After_a_failed_attestation_nobody_is_asked_for_a_minute()
    {
        var service = new Attestation();
        _driver.Game.Add<IAttestation>(service);
        service.Answers.Enqueue(null);
        // Only the first call reaches the service, which has a single answer lined up. The other
        // three fall into the pause and get nothing.
        Assert.Equal(["", "", "", ""], Enumerable.Range(0, 4).Select(_ => App()));
        Assert.Equal(1, service.Asked);
        Assert.Equal(
            "hasCachedToken=False cooldown=True remaining=60s lastFailure=InvalidOperationException:none",
            AppCheckTokenProvider.GetDiagnosticState()
        );
        Assert.Equal(2, _driver.Log.Warnings.Count);

        // When the server refuses a token the pause ends, and that token is never used again.
        service.Answers.Enqueue("refused");
        // The service hands out the very token that was refused, so the recovery yields nothing
        // instead of returning it.
        Assert.Equal("", Recover("refused"));
        service.Answers.Enqueue("new");
        // The first recovery fetches the new token. The second names the same refused one, finds a
        // different token already kept, and takes that without asking. So the service is asked
        // three times in all: a failure, "refused" and "new".
        Assert.Equal(("new", "new", "new"), (Recover("refused"), Recover("refused"), App()));
        Assert.Equal(3, service.Asked);

        // A token is renewed a minute before it expires.
        _driver.Run(239);
        Assert.Equal("new", App());
        _driver.Run(2);
        service.Answers.Enqueue("newer");
        Assert.Equal("newer", App());
    }

    [Fact]
    public void An_attestation_that_comes_too_late_is_not_kept()
    {
        var service = new Attestation { Late = new() };
        _driver.Game.Add<IAttestation>(service);
        Task<string?> recovery = AppCheckTokenProvider.RecoverTokenAsync(
            "refused",
            TestContext.Current.CancellationToken
        );
        // By now the recovery has given up, with null and not with an exception, while the service
        // is still busy.
        _driver.Run(4.6f);
        Assert.True(recovery is { IsCompletedSuccessfully: true, Result: null });
        // This token would be good for an hour, so only its lateness can be the reason for not
        // keeping it.
        service.Late.SetResult(("late", _driver.Game.Clock.GetUtcNow().AddHours(1)));
        _driver.Run(0.1f);
        Assert.False(AppCheckTokenProvider.HasValidCachedToken);
    }

    /// <summary>The token expires at once, so that each call asks for a new one.</summary>
    void Proof(string token) =>
        _server.Answer($$$"""{"ok":true,"data":{"uid":"a","idToken":"{{{token}}}","expiresInSeconds":0}}""");

    void SignIn()
    {
        // Signing in uses up this first answer, so a test must line up its own tokens afterwards.
        Proof("a-0");
        _driver.Ask(Game.Of<IdentityService>().SignInAnonymouslyAsync);
    }

    Task<string?> Fetch(bool isForced) => _ids.GetAsync(isForced, TestContext.Current.CancellationToken);

    string? Id(bool isForced = false) => _driver.Ask(ct => _ids.GetAsync(isForced, ct));

    /// <summary>
    /// No token becomes an empty text, so that failures can be compared like other results.
    /// </summary>
    string App() => _driver.Ask(_ => AppCheckTokenProvider.GetTokenAsync(forceRefresh: false)) ?? "";

    string Recover(string rejected) => _driver.Ask(ct => AppCheckTokenProvider.RecoverTokenAsync(rejected, ct)) ?? "";

    sealed class Attestation : IAttestation
    {
        /// <summary>Null for a failure.</summary>
        public Queue<string?> Answers { get; } = new();
        public TaskCompletionSource<(string, DateTimeOffset)>? Late { get; init; }
        public int Asked { get; private set; }

        public Task<(string Token, DateTimeOffset Expires)> GetTokenAsync(bool forceRefresh)
        {
            Asked++;
            // Late goes before the queue. Otherwise each call takes one answer, and both a null
            // and an empty queue throw at the call itself, not within the task.
            return Late?.Task
                ?? Task.FromResult(
                    (
                        Answers.Dequeue() ?? throw new InvalidOperationException("away"),
                        Game.Current.Clock.GetUtcNow().AddMinutes(5)
                    )
                );
        }
    }
}
