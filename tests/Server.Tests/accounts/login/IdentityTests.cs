/*
 * Checks which account a device key opens and what the server answers when a login is not proved,
 * not set up or cannot be checked. Nearly each test calls Start first, which puts an in-memory
 * server into _server, lets it write its warnings into _warnings and signs one player in; requests
 * then go through that player, and DisposeAsync stops the server. xUnit makes a new instance for
 * each case, so clock, warnings and server are not shared between cases.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

/// <summary>Whose account a device may open.</summary>
public sealed class IdentityTests : IAsyncDisposable
{
    /// <summary>
    /// A page that arrives with a normal status but is not the JSON that was asked for. It stands
    /// in for the provider's first answer in one case and for its keys in the last.
    /// </summary>
    const string Page = "<html>Welcome to our network</html>";

    readonly FakeTimeProvider _clock = new(OneAccount.Begin);
    readonly List<string> _warnings = [];
    /// <summary>
    /// Null until Start has run. A test may call Start only once, because a second call would
    /// replace the first server without disposing it.
    /// </summary>
    GameServer? _server;

    public async ValueTask DisposeAsync()
    {
        // A test that never calls Start, such as the one for words that were not given, leaves
        // nothing to dispose.
        if (_server is not null)
            await _server.DisposeAsync();
    }

    /// <summary>A key opens one account, and only on the server's word.</summary>
    [Fact]
    public async Task A_device_opens_what_was_signed_in_on_it()
    {
        TestPlayer ann = await Start();
        // The first key finds the account with or without its uid. Another key is refused although
        // it names the right uid, so knowing a uid is not enough, and a secret of two characters
        // is refused even when it names no account.
        foreach (
            (string secret, string uid, bool isOpen) in new[]
            {
                (TestPlayer.Secret(1), "", true),
                (TestPlayer.Secret(1), ann.Identity.uid, true),
                (TestPlayer.Secret(2), ann.Identity.uid, false),
                ("12", "", false),
            }
        )
        {
            // The task is awaited only in the branches below, so that a refusal surfaces inside
            // ThrowsAsync and does not end the test here.
            Task<IdentitySignInResponse> asked = ann.Ask<IdentitySignInResponse>(
                "identitySignInGuest",
                new IdentitySignInRequest { secret = secret, uid = uid }
            );
            if (isOpen)
                Assert.Equal(ann.Identity.uid, (await asked).uid);
            else
                await Assert.ThrowsAsync<InvalidOperationException>(() => asked);
        }
    }

    /// <summary>
    /// Google is known, so its bad proof is what gets refused. Apple has no issuer here, because
    /// Start is called without one, and is therefore as unknown as the empty name.
    /// </summary>
    [Theory]
    [InlineData("google", "nonsense", "PERMISSION_DENIED")]
    [InlineData("apple", "nonsense", "NOT_FOUND")]
    [InlineData("", "nonsense", "NOT_FOUND")]
    public async Task Nothing_counts_that_is_not_proved(string provider, string proof, string refusal)
    {
        TestPlayer ann = await Start();
        foreach (string function in (string[])["identityFindLogin", "identitySignInLogin", "identityLinkLogin"])
            Assert.Contains(
                refusal,
                await OneAccount.Refusal(() =>
                    ann.Ask<IdentityLoginResponse>(
                        function,
                        new IdentityLoginRequest
                        {
                            provider = provider,
                            secret = TestPlayer.Secret(1),
                            idToken = proof,
                        }
                    )
                )
            );
    }

    /// <summary>The game takes a refusal for a decision, and the player would look for a mistake of his own.</summary>
    /// <param name="told">What comes in place of the provider's first answer; null when nobody is there.</param>
    [Theory]
    [InlineData(null)]
    [InlineData(Page)]
    [InlineData("{}")]
    [InlineData("""{ "jwks_uri": "PROVIDER/keys" }""")]
    public async Task While_another_provider_is_away_nothing_is_decided(string? told)
    {
        // An empty builder brings no web server, so Kestrel is added by hand. Port 0 lets the
        // system choose a free port, which Urls shows only after StartAsync.
        WebApplicationBuilder builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().UseUrls("http://127.0.0.1:0");
        await using WebApplication provider = builder.Build();
        // Urls is read when a request comes, and by then the port is known. In the last case
        // PROVIDER/keys becomes an address on this same server, which answers it with Page. Told
        // is not null here, since the server is sent to another address in that case.
        provider.Run(asked =>
            asked.Response.WriteAsync(
                asked.Request.Path.StartsWithSegments("/.well-known")
                    ? told!.Replace("PROVIDER", provider.Urls.First(), StringComparison.Ordinal)
                    : Page
            )
        );
        await provider.StartAsync(TestContext.Current.CancellationToken);
        // Without an answer to give, the server is pointed at port 1, where no listener is
        // expected, so that connecting fails.
        TestPlayer ann = await Start(told is null ? "http://127.0.0.1:1" : provider.Urls.First());
        string login = TestPlayer.Json.Write(
            new IdentityLoginRequest
            {
                provider = "apple",
                secret = TestPlayer.Secret(1),
                idToken = "proof",
            }
        );
        foreach (string function in (string[])["identityFindLogin", "identitySignInLogin", "identityLinkLogin"])
        {
            // A decision would carry a refusal text. Here the status is 503 and the body is empty,
            // for each of the three functions.
            Assert.Equal((503, ""), await ann.Send(function, login));
            // The newest warning has to name the function just called, so an old warning from the
            // round before cannot satisfy this.
            Assert.EndsWith($"/{function} has to wait", _warnings[^1]);
        }
    }

    [Fact]
    public async Task The_word_that_begins_a_login_opens_no_account()
    {
        TestPlayer ann = await Start();
        string word =
                (
                    await ann.Ask<IdentityBeginLoginResponse>(
                        "identityBeginLogin",
                        new IdentityBeginLoginRequest { provider = "google", secret = TestPlayer.Secret(1) }
                    )
                ).nonce,
            device = Proofs.Mark("device", TestPlayer.Secret(1));
        // The word is put behind several names that might pass for an account or a login, among
        // them the device's own mark and the real uid. Each result must be turned away with 401.
        foreach (string name in (string[])[$"login {device}", $"login.{device}", device, ann.Identity.uid])
            Assert.Equal(401, (await ann.Send("walletGetBalances", "", $"{name}.{word}")).Status);
    }

    /// <summary>Other providers sign whatever word they are given.</summary>
    [Theory]
    [InlineData("999999999999999.a")]
    [InlineData("soon.a")]
    public void A_word_that_this_server_has_not_given_is_refused(string word) =>
        Assert.False(new Proofs(new byte[32], _clock).IsWord(word, "device"));

    /// <summary>A guest was not made by a login, so no attempt may take him away.</summary>
    [Fact]
    public async Task Only_what_a_sign_in_has_made_can_be_forgotten()
    {
        TestPlayer ann = await Start();
        await ann.Ask<BootstrapUserResponse>("gameAuthBootstrapUser");
        Assert.False(
            (
                await ann.Ask<IdentityForgetResponse>(
                    "identityForgetNew",
                    new IdentitySignInRequest { secret = TestPlayer.Secret(1) }
                )
            ).isForgotten
        );
        // The user made by the first call must still be there; otherwise this call would make him
        // again and answer created = true.
        Assert.False((await ann.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created);
    }

    [Fact]
    public async Task Whether_a_game_waits_is_told_before_anybody_leaves_his_own()
    {
        TestPlayer ann = await Start();
        Assert.False(
            (await ann.Ask<RestorableAccountSummaryResponse>("authGetRestorableAccountSummary")).hasAnyAuthorityData
        );
        // Accepting the terms is the only thing done between the two summaries, so the single
        // signal "terms" below must come from it.
        await ann.Ask<AuthAcceptTermsResponse>(
            "authAcceptTerms",
            new AuthAcceptTermsRequest { acceptedTermsVersion = "1", acceptedPrivacyVersion = "1" }
        );
        RestorableAccountSummaryResponse told = await ann.Ask<RestorableAccountSummaryResponse>(
            "authGetRestorableAccountSummary"
        );
        Assert.Equal(
            (true, false, false, "terms"),
            (told.hasAnyAuthorityData, told.hasLinkedAuth, told.hasSaveState, string.Join(' ', told.authoritySignals))
        );
    }

    /// <summary>
    /// The names are joined in the order in which they come, so google has to stand before apple.
    /// </summary>
    [Theory]
    [InlineData(null, "google")]
    [InlineData("https://other.example", "google apple")]
    public async Task A_second_provider_is_offered_once_it_is_set(string? issuer, string offered)
    {
        TestPlayer ann = await Start(issuer);
        Assert.Equal(
            offered,
            string.Join(
                ' ',
                (
                    await ann.Ask<IdentityLoginsResponse>(
                        "identityListLogins",
                        new IdentitySignInRequest { secret = TestPlayer.Secret(1) }
                    )
                ).offeredProviders
            )
        );
        if (issuer is not null)
            Assert.Equal(
                issuer,
                (
                    await ann.Ask<IdentityBeginLoginResponse>(
                        "identityBeginLogin",
                        new IdentityBeginLoginRequest { provider = "apple", secret = TestPlayer.Secret(1) }
                    )
                ).issuer
            );
    }

    /// <summary>
    /// The argument is the issuer of the second login; null leaves that provider unset.
    /// </summary>
    async Task<TestPlayer> Start(string? second = null)
    {
        // Warn keeps only the text and drops the exception, so tests can compare the ends of
        // warnings.
        _server = await HostedServers.InMemory(
            new()
            {
                Clock = _clock,
                Content = OneAccount.Content,
                Address = new("http://localhost/"),
                SecondLogin = new() { Issuer = second },
                Warn = (text, _) => _warnings.Add(text),
            }
        );
        return await TestPlayer.SignIn(_server);
    }
}
