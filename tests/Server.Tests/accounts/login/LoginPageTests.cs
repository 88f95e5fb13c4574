/*
 * Sends hand-made requests to the login page of a running server and looks at statuses, alerts and
 * stored traces. Each test starts its own server and reaches it through ClientOf, which does not
 * follow redirects, so that 302 can be read as a finished login or a way back. Way holds the
 * fields that a valid request needs, and Send adds a wish, a name and a password to them. Tests
 * about time use a fake clock and move it by hand.
 */
using System.Text;
using System.Text.RegularExpressions;
using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

/// <summary>The page of the login, asked for by a program that may send what no browser would.</summary>
public sealed partial class LoginPageTests
{
    /// <summary>
    /// The redirect_uri must stay last: some cases append text such as %3F%00 directly, which then
    /// becomes part of that address and not a field of its own.
    /// </summary>
    const string Way =
        "client_id=game&response_type=code&scope=openid&code_challenge_method=S256"
        + "&code_challenge=E9Melhoa2OwvFrEMTJguCHaoeK1t8URWbuGJSstw-cM"
        + "&redirect_uri=http%3A%2F%2F127.0.0.1%3A1234%2F";

    /// <summary>Otherwise a stranger could fill it.</summary>
    [Fact]
    public async Task Broken_requests_are_refused_without_a_word_in_the_log()
    {
        List<string> warnings = [];
        await using GameServer server = await GameServer.Start(
            new() { Content = OneAccount.Content, Warn = (text, problem) => warnings.Add($"{text} {problem}") }
        );
        using HttpClient http = ClientOf(server);
        // Gives f0=1 to f1999=1, more than the 1024 fields that ASP.NET Core reads from a form by
        // default.
        string fields = string.Join('&', Enumerable.Range(0, 2000).Select(static number => $"f{number}=1"));
        (string Asked, string Sent, int Status)[] cases =
        [
            ($"?{Way}&nonce=1.a", "", 200),
            ($"?{Way}&nonce=99999999999999999.a", "", 400),
            ($"?{Way}&nonce=-99999999999999999.a", "", 400),
            ($"?{Way}&nonce=253402300799.a", "", 200),
            ("", $"{Way}&nonce=99999999999999999.a", 400),
            ("", $"{Way}&{fields}", 400),
            ("", $"{Way}&{new string('x', 3000)}=1", 400),
            ("", $"{Way}&name={new string('x', 300_000)}", 413),
            ("/token", $"grant_type=authorization_code&{fields}", 400),
            // The way back stands in a header, which takes no such letters.
            ("", $"{Way}%3F%00&wish=cancel", 400),
            ("", $"{Way}%3F%0A&wish=cancel", 400),
            ("", $"{Way}%3F%C3%A4&wish=cancel", 400),
            ("", $"{Way}&wish=cancel&state=%00&nonce=%00", 302),
            ("", $"{Way}&wish=enter&name=a%00b&password=%00", 200),
            ("", "\0", 400),
            ("/%00", "", 400),
            ("/token", "client_id=game&grant_type=authorization_code&code=%00&code_verifier=%00&redirect_uri=%00", 400),
        ];
        // Mismatches are gathered and compared at the end, so one run shows all the cases that
        // went wrong.
        List<string> answers = [];
        foreach ((string asked, string sent, int status) in cases)
        {
            // A case with nothing to send is a GET and any other a POST. The case with a single
            // zero character has length 1 and is therefore posted.
            using var request = new HttpRequestMessage(
                sent.Length > 0 ? HttpMethod.Post : HttpMethod.Get,
                $"/login{asked}"
            );
            if (sent.Length > 0)
                request.Content = new StringContent(sent, Encoding.Latin1, "application/x-www-form-urlencoded");
            // A browser sets this header itself when a page posts to its own origin; HttpClient
            // does not.
            request.Headers.Add("Sec-Fetch-Site", "same-origin");
            using HttpResponseMessage answer = await http.SendAsync(request, TestContext.Current.CancellationToken);
            string text = await answer.Content.ReadAsStringAsync(TestContext.Current.CancellationToken);
            // Lines of a .NET stack trace begin this way, so a page that shows one fails even with
            // the right status.
            bool showsStackTrace = text.Contains("   at ", StringComparison.Ordinal);
            if ((int)answer.StatusCode != status || showsStackTrace)
                answers.Add($"{asked} {sent}: {(int)answer.StatusCode} {text}");
        }
        // Warnings are added to the wrong answers, so a single line in the log fails the test and
        // is printed with it.
        Assert.Equal([], answers.Concat(warnings));
    }

    /// <summary>What he has typed stays on the page, but for his password.</summary>
    [Fact]
    public async Task One_press_makes_a_login_or_says_what_is_missing()
    {
        await using GameServer server = await GameServer.Start(new() { Content = OneAccount.Content });
        using HttpClient http = ClientOf(server);
        const string Name = "3 to 20 characters",
            Password = "at least 8 characters",
            Taken = "Somebody else has that name.",
            SignedIn = "signed in";
        // The order matters: the sixth case creates Ann, and only then is ann taken, which shows
        // that case makes no difference. "secret7" has seven characters and is one too short. With
        // both fields empty the page comes back without an alert.
        foreach (
            (string name, string password, string told) in new[]
            {
                ("", "", ""),
                ("Ann", "", Password),
                ("Ann", "secret7", Password),
                ("", "secret78", Name),
                ("An", "secret78", Name),
                ("Ann", "secret78", SignedIn),
                ("ann", "secret78", Taken),
            }
        )
        {
            (int status, string page) = await Send(http, "make", name, password);
            // The name stands on both sides only so that a failure shows which case it was. Alerts
            // are joined, so a second, unexpected one would fail too.
            Assert.Equal(
                (name, told),
                (
                    name,
                    status == 302
                        ? SignedIn
                        : string.Join(' ', Alert().Matches(page).Select(static alert => alert.Groups[1].Value))
                )
            );
            // The page that comes back has to hold the name but not the password. The length is
            // checked first because each text contains the empty one.
            if (told != SignedIn)
                Assert.Equal(
                    (true, false),
                    (
                        page.Contains($"value=\"{name}\">", StringComparison.Ordinal),
                        password.Length > 0 && page.Contains(password, StringComparison.Ordinal)
                    )
                );
        }
    }

    [Fact]
    public async Task No_pause_is_longer_than_a_quarter_of_an_hour_even_after_a_wrong_clock()
    {
        var clock = new FakeTimeProvider(OneAccount.Begin);
        await using GameServer server = await GameServer.Start(new() { Clock = clock, Content = OneAccount.Content });
        using HttpClient http = ClientOf(server);
        Assert.Equal(302, await Send("make", "12345678"));
        DateTimeOffset right = clock.GetUtcNow();
        // The wrong attempt is made 300 days ahead and the clock is then set back, so the server
        // remembers a failure that lies in the future. The right password must still work at once.
        clock.Advance(TimeSpan.FromDays(300));
        Assert.Equal(200, await Send("enter", "wrong"));
        clock.AdjustTime(right);
        Assert.Equal(302, await Send("enter", "12345678"));
        // Whoever goes on guessing has to wait all the same.
        int answer = 0;
        // Only the last of the ten answers counts; it has to be 429.
        for (int i = 0; i < 10; i++)
            answer = await Send("enter", "wrong");
        Assert.Equal(429, answer);
        // Moves the fake clock by exactly the longest pause allowed, without any real waiting,
        // after which the right password works again.
        clock.Advance(TimeSpan.FromMinutes(15));
        Assert.Equal(302, await Send("enter", "12345678"));

        async Task<int> Send(string wish, string password) =>
            (await LoginPageTests.Send(http, wish, "somebody", password)).Status;
    }

    /// <summary>
    /// The server keeps the name that was tried and the address from which it came. Addresses say who somebody is, and
    /// anybody can invent names.
    /// </summary>
    [Fact]
    public async Task Wrong_passwords_are_forgotten_when_they_make_no_difference_any_more()
    {
        using var folder = new TestFolder();
        string file = folder["accounts.db"];
        var clock = new FakeTimeProvider(OneAccount.Begin);
        await using GameServer server = await GameServer.Start(
            new()
            {
                File = file,
                Clock = clock,
                Content = OneAccount.Content,
            }
        );
        using HttpClient http = ClientOf(server);
        Assert.Equal(200, (await Send(http, "enter", "nobody", "wrong")).Status);
        // A second store on the same file looks at what the running server has written.
        using var store = new SqliteStore(file, TimeSpan.FromSeconds(5), static (_, _) => { });
        // One failed attempt leaves two entries, one for the name and one for the address.
        Assert.Equal(2, (await store.List("known", "", 10)).Count);
        // The test runs the clean-up itself after each day; after the second, both entries must be
        // gone.
        for (int day = 0; day < 2; day++)
        {
            clock.Advance(TimeSpan.FromDays(1));
            await server.ForgetOldAnswers(TestContext.Current.CancellationToken);
        }
        Assert.Empty(await store.List("known", "", 10));
    }

    /// <summary>
    /// If redirects were followed, the client would go on to the address in Way, where this test
    /// has no listener, and the 302 would never be seen.
    /// </summary>
    static HttpClient ClientOf(GameServer server) =>
        new(new HttpClientHandler { AllowAutoRedirect = false }) { BaseAddress = server.Address };

    /// <summary>
    /// Name and password go into the form unescaped, so they must not contain characters such as
    /// &amp; or %. The language is fixed to English because the tests compare the alert texts.
    /// </summary>
    static async Task<(int Status, string Page)> Send(HttpClient http, string wish, string name, string password)
    {
        using var request = new HttpRequestMessage(HttpMethod.Post, "/login")
        {
            Content = new StringContent(
                $"{Way}&ui_locales=en&wish={wish}&name={name}&password={password}",
                Encoding.Latin1,
                "application/x-www-form-urlencoded"
            ),
        };
        request.Headers.Add("Sec-Fetch-Site", "same-origin");
        using HttpResponseMessage answer = await http.SendAsync(request, TestContext.Current.CancellationToken);
        return ((int)answer.StatusCode, await answer.Content.ReadAsStringAsync(TestContext.Current.CancellationToken));
    }

    /// <summary>
    /// Matches the attribute without quotes and captures the text up to the next tag.
    /// </summary>
    [GeneratedRegex("role=alert>([^<]*)<")]
    private static partial Regex Alert();
}
