using Server;
using Xunit;

public sealed class GameServerTests(Databases databases) : HostedServers(databases)
{
    [Fact]
    public async Task A_guest_finds_his_account_after_a_year_and_in_a_copied_file()
    {
        string uid;
        await using (GameServer server = await Start())
        {
            TestPlayer player = await TestPlayer.SignIn(server);
            BootstrapUserResponse first = await player.Ask<BootstrapUserResponse>(
                "gameAuthBootstrapUser",
                new BootstrapUserRequest()
            );
            uid = first.uid;
            Assert.Equal((true, "live", player.Identity.uid), (first.created, first.profile.ops.releaseChannel, uid));
            if (!OperatingSystem.IsWindows())
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(DatabaseFile));
            await player.Ask<AuthAcceptTermsResponse>(
                "authAcceptTerms",
                new AuthAcceptTermsRequest
                {
                    acceptedTermsVersion = "1",
                    acceptedPrivacyVersion = "1",
                    marketingAccepted = true,
                }
            );
        }
        Time.Advance(TimeSpan.FromDays(400));
        string copy = Folder["copy.db"];
        File.Copy(DatabaseFile, copy);
        await using (GameServer server = await Start(copy))
        {
            TestPlayer player = await TestPlayer.SignIn(server);
            Assert.False((await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created);
            OpsMyProfileResponse profile = await player.Ask<OpsMyProfileResponse>("opsGetMyProfile");
            Assert.Equal(
                (uid, "1", true, "normal"),
                (profile.uid, profile.termsAcceptedTermsVersion, profile.termsMarketingAccepted, profile.accountStatus)
            );
            TestPlayer other = await TestPlayer.SignIn(server, 2);
            Assert.Equal("", (await other.Ask<OpsMyProfileResponse>("opsGetMyProfile")).termsAcceptedVersion);
        }
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Each_key_counts_once_on_either_host_and_gets_its_first_answer(string kind)
    {
        await using GameServer one = await StartOn(kind),
            other = await StartOn(kind);
        TestPlayer[] hosts = [await TestPlayer.SignIn(one), await TestPlayer.SignIn(other)];
        // Each change four times at once, in any order.
        TestEarnResponse[] answers = await Task.WhenAll(
            Enumerable.Range(0, 400).Select(i => hosts[i % 2].Earn(1, $"key {i / 4}"))
        );
        Assert.Equal(
            Enumerable.Range(1, 100),
            answers.Where(answer => !answer.idempotent).Select(answer => answer.coins).Order()
        );
        Assert.All(answers.Chunk(4), same => Assert.Single(same.Select(answer => answer.coins).Distinct()));
        // Another player's key is another key.
        Assert.Equal(1, (await (await TestPlayer.SignIn(other, 2)).Earn(1, "key 0")).coins);
    }

    [Fact]
    public async Task What_is_refused_or_fails_changes_nothing_and_may_be_asked_again()
    {
        await using GameServer server = await Start();
        TestPlayer player = await TestPlayer.SignIn(server);
        Assert.False((await player.Earn(0, "k")).ok);
        (int status, string text) = await player.Send("testEarn", """{"idempotencyKey":"k","coins":-5}""");
        Assert.Equal(
            (500, """{"ok":false,"error":{"code":"INTERNAL","message":"The server has made a mistake."}}"""),
            (status, text)
        );
        TestEarnResponse granted = await player.Earn(3, "k");
        Assert.Equal((true, false, 3), (granted.ok, granted.idempotent, granted.coins));
        Assert.Single(Warnings);
    }

    [Theory, InlineData(80, true), InlineData(100, false)]
    public async Task Answers_are_kept_for_months_but_not_for_good(int days, bool isKept)
    {
        await using GameServer server = await Start();
        await (await TestPlayer.SignIn(server)).Earn(3, "k");
        // An answer is thrown away a day after its time is over, since the clock may have been ahead.
        foreach (int later in (int[])[days, 1])
        {
            Time.Advance(TimeSpan.FromDays(later));
            await server.ForgetOldAnswers(TestContext.Current.CancellationToken);
        }
        Assert.Equal(isKept, (await (await TestPlayer.SignIn(server)).Earn(3, "k")).idempotent);
    }

    [Fact]
    public async Task Only_marked_accounts_become_developers()
    {
        await using GameServer server = await Start();
        TestPlayer player = await TestPlayer.SignIn(server);
        Assert.Equal(403, (await player.Send("opsSetMyReleaseChannel", "")).Status);
        await server.MarkDeveloper(player.Identity.uid);
        Assert.Equal(
            "dev",
            (await player.Ask<OpsSetMyReleaseChannelResponse>("opsSetMyReleaseChannel")).releaseChannel
        );
        Assert.Equal(
            "live",
            (await player.Ask<OpsSetMyReleaseChannelResponse>("opsSetMyReleaseChannel")).releaseChannel
        );
    }

    [Fact]
    public async Task Every_function_has_an_answer_for_a_new_player()
    {
        await using GameServer server = await Start();
        TestPlayer player = await TestPlayer.SignIn(server);
        foreach (string function in Function.In([typeof(GameServer).Assembly]).Keys.Order(StringComparer.Ordinal))
            Assert.NotEqual((function, 500), (function, (await player.Send(function, "")).Status));
        Assert.Empty(Warnings);
    }

    [Fact]
    public async Task Only_the_servers_own_proof_opens_an_account_and_only_for_an_hour()
    {
        await using GameServer server = await GameServer.Start(Settings(DatabaseFile)),
            foreign = await InMemory(new() { Clock = Time, Content = OneAccount.Content });
        TestPlayer player = await TestPlayer.SignIn(server),
            victim = await TestPlayer.SignIn(server, 2),
            stranger = await TestPlayer.SignIn(foreign);
        string token = player.Identity.idToken;
        foreach (
            string forged in (string[])
                [
                    "x",
                    "",
                    "..",
                    token[..^1],
                    token.Replace(player.Identity.uid, victim.Identity.uid),
                    stranger.Identity.idToken,
                ]
        )
            Assert.Equal((forged, 401), (forged, (await player.Send("testEarn", "", forged)).Status));
        Assert.Equal(200, (await player.Send("testEarn", "")).Status);
        Time.Advance(TimeSpan.FromHours(1));
        Assert.Equal(401, (await player.Send("testEarn", "")).Status);
    }

    [Fact]
    public async Task Whoever_names_the_account_of_somebody_else_changes_his_own()
    {
        await using GameServer server = await Start();
        TestPlayer player = await TestPlayer.SignIn(server),
            victim = await TestPlayer.SignIn(server, 2);
        await victim.Earn(5);
        await player.Earn(1);
        (_, string text) = await player.Send(
            "testEarn",
            $$"""{"uid":"{{victim.Identity.uid}}","account":"{{victim.Identity.uid}}","coins":1}"""
        );
        Assert.Contains("\"coins\":2", text);
        Assert.Equal(5 + 1, (await victim.Earn(1)).coins);
    }

    /// <summary>Sent to a real port, where some of it is refused before any function is looked for.</summary>
    [Fact]
    public async Task What_is_no_request_gets_a_clean_refusal()
    {
        await using GameServer server = await GameServer.Start(Settings(DatabaseFile));
        TestPlayer player = await TestPlayer.SignIn(server);
        foreach (
            string name in (string[])
                ["", "testearn", "testEarn/", "testEarn/x", "..%2f..%2fetc", "ToString", new string('a', 5000)]
        )
            Assert.Equal((name, 404), (name, (await player.Send(name, "")).Status));
        Assert.Equal(400, (await player.Send("%00", "")).Status);
        Assert.Equal(405, (await player.Send("testEarn", "", method: "DELETE")).Status);
        Assert.Equal(400, (await player.Send("testEarn", "", host: "evil.example")).Status);
        Assert.Equal(400, (await player.Send("identitySignInGuest", """{"secret":"1234"}""")).Status);
    }

    /// <summary>In memory: a real port may close before all of it was sent.</summary>
    [Fact]
    public async Task A_request_that_is_far_too_long_is_not_read()
    {
        await using GameServer server = await Start();
        TestPlayer player = await TestPlayer.SignIn(server);
        Assert.Equal(413, (await player.Send("opsGetMyProfile", new string(' ', 10_000_000))).Status);
    }

    /// <summary>Whatever letters are sent, the server answers, and only a number that was changed may count.</summary>
    [Fact]
    public async Task Noise_is_refused_and_costs_nobody_else_anything()
    {
        await using GameServer server = await GameServer.Start(Settings(DatabaseFile));
        TestPlayer player = await TestPlayer.SignIn(server),
            other = await TestPlayer.SignIn(server, 2);
        await other.Earn(5);
        var chance = new Random(18);
        const string Good = """{"idempotencyKey":"\ud83d\ude00","coins":0,"more":[1e3,{"a":null}]}""",
            Signs = "{}[]\",:\\u0-9e.";
        for (int i = 0; i < 10_000; i++)
        {
            char[] body = Good.ToCharArray();
            // Some are noise, most nearly right.
            for (int change = chance.Next(1, i % 4 == 0 ? 60 : 4); change > 0; change--)
                body[chance.Next(body.Length)] = i % 2 == 0 ? (char)chance.Next(256) : Signs[chance.Next(Signs.Length)];
            (int status, string text) = await player.Send(
                i % 5 == 0 ? "identitySignInGuest" : "testEarn",
                new string(body)
            );
            // A changed number may well earn or lose coins; all else is refused.
            Assert.True(status is 200 or 400 || text.Contains("mistake"), $"{status} {new string(body)}");
        }
        Assert.All(Warnings, warning => Assert.Contains("A mistake after the change", warning));
        Assert.Equal(6, (await other.Earn(1)).coins);
    }
}
