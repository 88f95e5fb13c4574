/*
 * Starts real game servers in this process and plays a player's browser against their login pages.
 * A full login goes through Begin, which asks the server where to log in, Prove, which lets
 * ProviderLogin wait while a PageReader handles the pages, and End, which trades the proof for an
 * account. The steps must run in that order and with the same device number, because the device's
 * secret goes along in the first and the last. Tests about the pages themselves skip ProviderLogin
 * and open the door of a server directly. Servers and ProviderLogin share one fake clock, so time
 * passes only when a test moves it.
 */
using System.Net;
using System.Text;
using Microsoft.Extensions.Time.Testing;
using OutGame.Auth;
using Server;
using Xunit;

/// <summary>The game, its server and the pages of the login as they are. Only the browser is played.</summary>
public sealed class ProviderLoginTests : IDisposable
{
    /// <summary>
    /// Static and lazy, because xUnit makes a new instance for each test: the content is read once,
    /// when the first server needs it.
    /// </summary>
    static readonly Lazy<Content> _content = new(ServerContent.Read);

    readonly FakeTimeProvider _clock = new(new(2026, 1, 1, 3, 0, 0, TimeSpan.Zero));
    readonly HttpClient _http = new();
    readonly WireJson _json = new();

    public void Dispose() => _http.Dispose();

    [Fact]
    public async Task Who_makes_a_login_finds_himself_again()
    {
        // The account follows the login and not the device: device 2 reaches the same one, even
        // with small letters and a space after the name, while another login on device 1 gets a
        // different one.
        await using GameServer server = await Start(new());
        string made = await SignIn(server, 1, page => page.Press("make", "Brave Ann", "correct horse"));
        Assert.Equal(made, await SignIn(server, 2, page => page.Press("enter", "brave ann ", "correct horse")));
        Assert.NotEqual(made, await SignIn(server, 1, page => page.Press("make", "Bob", "correct horse")));
    }

    [Fact]
    public async Task Another_provider_needs_only_settings()
    {
        // The foreign server has to run first, since its address becomes the Issuer of the other.
        await using GameServer foreign = await Start(new() { ClientId = "castle" }),
            server = await Start(new() { Issuer = foreign.Address.AbsoluteUri, ClientId = "castle" });
        // The login is made only at the foreign server. That it can be entered through the other
        // one shows that the pages there belong to the provider.
        await SignIn(foreign, 1, page => page.Press("make", "Ann", "correct horse"));
        string here = await SignIn(server, 1, page => page.Press("enter", "Ann", "correct horse"));
        Assert.Equal(here, await SignIn(server, 2, page => page.Press("enter", "Ann", "correct horse")));
        // What the foreign provider says of a player is worth nothing to a server that trusts another.
        await using GameServer third = await Start(new() { ClientId = "castle" });
        IdentityBeginLoginResponse where = await Begin(server, 1);
        LoginOutcome proof = await Prove(where, page => page.Press("enter", "Ann", "correct horse"));
        // Ask turns a refusal into this exception, so the proof did reach the server and was
        // turned down. This server has the same ClientId, and only the issuer differs.
        await Assert.ThrowsAsync<InvalidOperationException>(() => End(third, 1, proof.Text));
        // The same words are worth nothing to another device of the player.
        await Assert.ThrowsAsync<InvalidOperationException>(() => End(server, 2, proof.Text));
    }

    [Fact]
    public Task A_player_who_cancels_on_the_page_has_cancelled() =>
        ExpectEnd(LoginEnd.Cancelled, new(), page => page.Press("cancel", "Ann", "correct horse"));

    [Fact]
    public Task A_player_who_never_answers_has_taken_too_long() => ExpectEnd(LoginEnd.TookTooLong, new(), _ =>
        {
            // One second past the limit is enough, and no real time is spent. Nothing is pressed,
            // so there is no address to go back to and Read ends there.
            _clock.Advance(GoogleCredentialManagerSignIn.Longest + TimeSpan.FromSeconds(1));
            return Task.CompletedTask;
        });

    /// <summary>So no other page can slip its own login in.</summary>
    [Fact]
    public Task An_answer_to_another_question_fails() => ExpectEnd(LoginEnd.Failed, new(), async page =>
        {
            // The press has to come first, because it sets the address that leads back. There
            // "state=abc" becomes "state=xabc", which is no longer what ProviderLogin asked with.
            await page.Press("make", "Ann", "correct horse");
            page.Next = new(page.Next.AbsoluteUri.Replace("state=", "state=x"));
        });

    [Fact]
    public Task A_provider_that_cant_be_reached_fails() =>
        ExpectEnd(LoginEnd.Failed, new() { Issuer = "http://127.0.0.1:1" }, page =>
            page.Press("make", "Ann", "correct horse")
        );

    /// <summary>Some systems find out only later that there is no browser.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Without_a_browser_nobody_waits_for_an_answer(bool isFoundOutLater)
    {
        // There are two ways to tell that no page opened: returning false at once, or returning
        // true and calling the action later from another thread. The clock stands still here, so
        // no time limit could end the wait instead.
        await using GameServer server = await Start(new());
        var login = new ProviderLogin(_http, _clock, (page, failed) =>
        {
            if (isFoundOutLater)
                _ = Task.Run(failed);
            return isFoundOutLater;
        });
        LoginOutcome outcome = await login.Prove(
            await Begin(server, 1),
            "en",
            "",
            TestContext.Current.CancellationToken
        );
        Assert.Equal(LoginEnd.Failed, outcome.End);
    }

    [Fact]
    public async Task Hosts_share_a_login_and_a_code_counts_once()
    {
        using var folder = new TestFolder();
        var settings = new ServerSettings
        {
            Content = _content.Value,
            Clock = _clock,
            File = folder["accounts.db"],
            Address = new("https://game.example/"),
        };
        // Both hosts get the same database file and the same public address. What one of them
        // writes is all the other can know of a login.
        await using GameServer one = await GameServer.Start(settings),
            other = await GameServer.Start(settings);
        using var page = new PageReader();
        await page.Open(Door(one));
        // The page came from the first host, but its form is sent to the second.
        await page.Press("make", "Ann", "correct horse", other.Address);
        using HttpResponseMessage first = await page.Redeem("game", one.Address),
            second = await page.Redeem("game", other.Address);
        // The second request starts only after the first is answered, so it is clear which of them
        // may use the code.
        Assert.Equal((HttpStatusCode.OK, HttpStatusCode.BadRequest), (first.StatusCode, second.StatusCode));
    }

    [Fact]
    public async Task Another_site_can_not_send_the_form()
    {
        await using GameServer server = await Start(new());
        // The same presses lead on when they come from the same origin, so in the first round it
        // is the site alone that stops them.
        foreach ((string site, bool isTaken) in new[] { ("cross-site", false), ("same-origin", true) })
        {
            using var page = new PageReader(site: site);
            await page.Open(Door(server));
            await page.Press("make", "Ann", "correct horse");
            Assert.Equal(isTaken, page.Next is not null);
        }
    }

    [Fact]
    public async Task Guessing_is_slowed_down_and_tells_nothing()
    {
        await using GameServer server = await Start(new());
        await SignIn(server, 1, page => page.Press("make", "Ann", "correct horse"));
        using var page = new PageReader();
        await page.Open(Door(server));
        // A name that exists and one that doesn't must get the same answers in the same order, or
        // guessing would tell which players there are. Five fresh tries for the second name also
        // show that tries are counted by name.
        foreach (string name in (string[])["Ann", "Nobody"])
        {
            for (int i = 0; i < 5; i++)
            {
                await page.Press("enter", name, $"guess {i}");
                // The apostrophe may be written as an entity in the page, so the text is decoded
                // before it is compared.
                Assert.Contains("don't match", WebUtility.HtmlDecode(page.Page));
            }
            // The sixth try is refused even with the right password. Otherwise a guesser would
            // learn during the pause that he had found it.
            await page.Press("enter", name, "correct horse");
            Assert.Contains("Too many tries", page.Page);
        }
        // The first pause lasts half a minute.
        _clock.Advance(TimeSpan.FromSeconds(31));
        await page.Press("enter", "Ann", "correct horse");
        Assert.NotNull(page.Next);
    }

    /// <summary>Lets a player log in, and looks at what the game is told of it.</summary>
    async Task ExpectEnd(LoginEnd end, LoginSettings login, Func<PageReader, Task> sit)
    {
        await using GameServer server = await Start(login);
        LoginOutcome outcome = await Prove(await Begin(server, 1), sit);
        Assert.Equal(end, outcome.End);
        // The text gets into the log, and nothing in a provider's own words may get there.
        Assert.Matches("^[a-z_]*$", outcome.Text);
    }

    /// <summary>
    /// For tests that sit at the page themselves, with no ProviderLogin waiting for the answer.
    /// </summary>
    static string Door(GameServer server) => PageReader.DoorOf(server.Address.AbsoluteUri, "game");

    Task<GameServer> Start(LoginSettings login) =>
        GameServer.Start(
            new()
            {
                Content = _content.Value,
                Clock = _clock,
                Login = login,
            }
        );

    /// <summary>
    /// Goes through a whole login and returns the account's uid, so that two logins can be
    /// compared.
    /// </summary>
    async Task<string> SignIn(GameServer server, int device, Func<PageReader, Task> sit)
    {
        LoginOutcome outcome = await Prove(await Begin(server, device), sit);
        // The outcome is the message of the assertion, so a failed test also says why the login
        // ended.
        Assert.True(outcome.End == LoginEnd.Proved, outcome.ToString());
        return await End(server, device, outcome.Text);
    }

    async Task<LoginOutcome> Prove(IdentityBeginLoginResponse where, Func<PageReader, Task> sit)
    {
        using var page = new PageReader();
        // Already completed, so that the await below also works when ProviderLogin gives up before
        // it opens a page.
        Task reading = Task.CompletedTask;
        LoginOutcome outcome = await new ProviderLogin(_http, _clock, Open).Prove(
            where,
            "en",
            "Come in!\nYou can close this page.",
            TestContext.Current.CancellationToken
        );
        // Awaited only after the outcome is there. Without this, a failed assertion in Read would
        // go unnoticed, and the page could be disposed while it is still being read.
        await reading;
        return outcome;

        bool Open(Uri address, Action failed)
        {
            // Only started, not awaited: ProviderLogin has to get its answer from here before it
            // can wait for the one that the page sends.
            reading = Read(address.AbsoluteUri);
            return true;
        }

        async Task Read(string address)
        {
            await page.Open(address);
            await sit(page);
            // Without an address to go back to, the player has left the page unanswered.
            if (page.Next is not { } back)
                return;
            await page.Open(back.AbsoluteUri);
            // The last line of the text is shown in either case, but the greeting before it only
            // if the address back carries no error.
            Assert.Equal(
                (true, !back.Query.Contains("error=")),
                (page.Page.Contains("You can close this page."), page.Page.Contains("Come in!"))
            );
        }
    }

    Task<IdentityBeginLoginResponse> Begin(GameServer server, int device) =>
        Ask<IdentityBeginLoginResponse>(
            server,
            "identityBeginLogin",
            new IdentityBeginLoginRequest { provider = "google", secret = Secret(device) }
        );

    /// <summary>The account of that login.</summary>
    async Task<string> End(GameServer server, int device, string proof) =>
        (
            await Ask<IdentityLoginResponse>(
                server,
                "identitySignInLogin",
                new IdentityLoginRequest
                {
                    provider = "google",
                    secret = Secret(device),
                    idToken = proof,
                }
            )
        ).uid;

    /// <summary>
    /// Gives 64 hexadecimal digits, so device 1 is 63 zeros and a 1. The same number gives the same
    /// secret, which is how a test stays on one device.
    /// </summary>
    static string Secret(int device) => device.ToString("X64");

    async Task<T> Ask<T>(GameServer server, string function, object asked)
        where T : class
    {
        using HttpResponseMessage answer = await _http.PostAsync(
            new Uri(server.Address, function),
            new StringContent(_json.Write(asked), Encoding.UTF8, "application/json")
        );
        // The body is read whatever the HTTP status is, since a refusal is told in the envelope.
        // Its error code becomes the message of the exception.
        BackendEnvelope<T> told = _json.Read<BackendEnvelope<T>>(await answer.Content.ReadAsStringAsync());
        return told.ok ? told.data : throw new InvalidOperationException(told.error?.code);
    }
}
