using System.Reflection;
using Dapper;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.TestHost;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class GameServerTests(Databases databases) : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("server-tests-").FullName;
    readonly List<string> _warnings = [];
    readonly FakeTimeProvider _clock = new(OneAccount.Begin);

    public static TheoryData<string> Kinds => Databases.Kinds;

    string File => Path.Combine(_folder, "accounts.db");

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    [Fact]
    public async Task A_guest_finds_his_account_after_a_year_and_in_a_copied_folder()
    {
        string uid;
        await using (GameServer server = await Start())
        {
            TestPlayer player = await SignIn(server);
            BootstrapUserResponse first = await player.Ask<BootstrapUserResponse>(
                "gameAuthBootstrapUser",
                new BootstrapUserRequest()
            );
            uid = first.uid;
            Assert.Equal((true, "live", player.Identity.uid), (first.created, first.profile.ops.releaseChannel, uid));
            if (!OperatingSystem.IsWindows())
                Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, System.IO.File.GetUnixFileMode(File));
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
        _clock.Advance(TimeSpan.FromDays(400));
        string copy = Path.Combine(_folder, "copy.db");
        System.IO.File.Copy(File, copy);
        await using (GameServer server = await Start(copy))
        {
            TestPlayer player = await SignIn(server);
            Assert.False((await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created);
            OpsMyProfileResponse profile = await player.Ask<OpsMyProfileResponse>("opsGetMyProfile");
            Assert.Equal(
                (uid, "1", true, "normal"),
                (profile.uid, profile.termsAcceptedTermsVersion, profile.termsMarketingAccepted, profile.accountStatus)
            );
            Assert.Equal(
                "",
                (await (await SignIn(server, 2)).Ask<OpsMyProfileResponse>("opsGetMyProfile")).termsAcceptedVersion
            );
        }
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Each_key_counts_once_on_either_host_and_gets_its_first_answer(string kind)
    {
        await using GameServer one = await StartOn(kind),
            other = await StartOn(kind);
        TestPlayer[] hosts = [await SignIn(one), await SignIn(other)];
        // Each change four times at once, in any order.
        TestEarnResponse[] answers = await Task.WhenAll(
            Enumerable
                .Range(0, 400)
                .Select(i =>
                    hosts[i % 2]
                        .Ask<TestEarnResponse>(
                            "testEarn",
                            new TestEarnRequest { idempotencyKey = $"key {i / 4}", coins = 1 }
                        )
                )
        );
        Assert.Equal(
            Enumerable.Range(1, 100),
            answers.Where(answer => !answer.idempotent).Select(answer => answer.coins).Order()
        );
        Assert.All(answers.Chunk(4), same => Assert.Single(same.Select(answer => answer.coins).Distinct()));
        // Another player's key is another key.
        Assert.Equal(
            1,
            (
                await (await SignIn(other, 2)).Ask<TestEarnResponse>(
                    "testEarn",
                    new TestEarnRequest { idempotencyKey = "key 0", coins = 1 }
                )
            ).coins
        );
    }

    /// <summary>Neither by lists of things that he has invented, nor by words, nor by their number.</summary>
    [Fact]
    public async Task Nobody_fills_the_disk_with_answers_that_are_kept_for_him()
    {
        await using (GameServer server = await Start())
        {
            TestPlayer player = await SignIn(server);
            string name = new('x', 90);
            for (int i = 0; i < 20; i++)
            {
                CampaignAutoClearStarsResponse stars = await player.Ask<CampaignAutoClearStarsResponse>(
                    "gameCampaignAutoClearStars",
                    new CampaignAutoClearStarsRequest
                    {
                        idempotencyKey = $"stars {i}",
                        candidates =
                        [
                            .. Enumerable
                                .Range(0, 1000)
                                .Select(stage => new CampaignAutoClearCandidate
                                {
                                    route = new() { chapterId = name, stageIndex = stage },
                                }),
                        ],
                    }
                );
                Assert.Equal(1000, stars.skippedCount);
            }
            string version = new('v', 100_000);
            for (int i = 0; i < 20; i++)
                foreach (int _ in (int[])[1, 2])
                    Assert.Equal(
                        version,
                        (
                            await player.Ask<TestEarnResponse>(
                                "testEarn",
                                new TestEarnRequest
                                {
                                    idempotencyKey = $"version {i}",
                                    coins = 1,
                                    version = version,
                                }
                            )
                        ).version
                    );
            Assert.InRange(Kept(), 1, 100_000);
            foreach (int[] together in Enumerable.Range(0, 8000).Chunk(100))
            {
                _clock.Advance(TimeSpan.FromMilliseconds(1));
                await Task.WhenAll(
                    together.Select(i =>
                        player.Ask<TestEarnResponse>(
                            "testEarn",
                            new TestEarnRequest { idempotencyKey = $"{i} {new string('k', 900)}", coins = 1 }
                        )
                    )
                );
            }
            // The last ones are remembered.
            Assert.True(
                (
                    await player.Ask<TestEarnResponse>(
                        "testEarn",
                        new TestEarnRequest { idempotencyKey = $"7000 {new string('k', 900)}", coins = 1 }
                    )
                ).idempotent
            );
            Assert.Equal(
                400,
                (
                    await player.Send(
                        "gameMailClaimAll",
                        TestPlayer.Json.Write(new MailClaimAllRequest { mailIds = [.. Enumerable.Repeat("a", 2001)] })
                    )
                ).Status
            );
        }
        Assert.InRange(Kept(), 1, 5_500_000);

        long Kept()
        {
            using var database = new SqliteConnection($"Data Source={File};Pooling=False");
            return database.QueryFirst<long>("select sum(length(name) + length(text)) from entries");
        }
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Two_players_who_give_to_each_other_on_two_hosts_lose_nothing_and_never_wait_for_ever(string kind)
    {
        const int Coins = 5_000,
            AtOnce = 50;
        // There each one has a commit of its own.
        int gifts = kind == "PostgreSQL" ? 300 : 10_000;
        await using GameServer one = await StartOn(kind),
            other = await StartOn(kind);
        TestPlayer[] players = [await SignIn(one, 3), await SignIn(other, 4)];
        foreach (TestPlayer player in players)
            await player.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = Coins });
        int next = 0;
        int[] given = new int[2];
        await Task.WhenAll(
            Enumerable
                .Range(0, AtOnce)
                .Select(async _ =>
                {
                    while (Interlocked.Increment(ref next) is var gift && gift <= gifts)
                        if (
                            (
                                await players[gift % 2]
                                    .Ask<TestEarnResponse>(
                                        "testGive",
                                        new TestGiveRequest
                                        {
                                            idempotencyKey = $"{gift}",
                                            to = players[1 - gift % 2].Identity.uid,
                                            coins = 1 + gift % 7,
                                        }
                                    )
                            ).ok
                        )
                            Interlocked.Add(ref given[gift % 2], 1 + gift % 7);
                })
        );
        int[] left =
        [
            .. await Task.WhenAll(
                players.Select(async player =>
                    (await player.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 })).coins - 1
                )
            ),
        ];
        Assert.Equal([Coins - given[0] + given[1], Coins - given[1] + given[0]], left);
        // More than he has: neither is changed. And nobody gives to himself, to the server or to a stranger who never
        // came.
        Assert.False(
            (
                await players[0]
                    .Ask<TestEarnResponse>(
                        "testGive",
                        new TestGiveRequest { to = players[1].Identity.uid, coins = 3 * Coins }
                    )
            ).ok
        );
        Assert.Equal(
            left[1] + 2,
            (await players[1].Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 })).coins
        );
        foreach ((string to, int status) in new[] { (players[0].Identity.uid, 400), ("", 400), ("nobody", 404) })
            Assert.Equal(
                status,
                (
                    await players[0].Send("testGive", TestPlayer.Json.Write(new TestGiveRequest { to = to, coins = 1 }))
                ).Status
            );
    }

    [Fact]
    public async Task What_is_refused_or_fails_changes_nothing_and_may_be_asked_again()
    {
        await using GameServer server = await Start();
        TestPlayer player = await SignIn(server);
        Assert.False((await player.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { idempotencyKey = "k" })).ok);
        (int status, string text) = await player.Send("testEarn", """{"idempotencyKey":"k","coins":-5}""");
        Assert.Equal(
            (500, """{"ok":false,"error":{"code":"INTERNAL","message":"The server has made a mistake."}}"""),
            (status, text)
        );
        TestEarnResponse granted = await player.Ask<TestEarnResponse>(
            "testEarn",
            new TestEarnRequest { idempotencyKey = "k", coins = 3 }
        );
        Assert.Equal((true, false, 3), (granted.ok, granted.idempotent, granted.coins));
        Assert.Single(_warnings);
        // Answers are kept for months, but not for good.
        foreach ((int days, bool isKept) in new[] { (80, true), (20, false) })
        {
            foreach (int later in (int[])[days, 1])
            {
                _clock.Advance(TimeSpan.FromDays(later));
                await server.ForgetOldAnswers(TestContext.Current.CancellationToken);
            }
            Assert.Equal(
                isKept,
                (
                    await (await SignIn(server)).Ask<TestEarnResponse>(
                        "testEarn",
                        new TestEarnRequest { idempotencyKey = "k", coins = 3 }
                    )
                ).idempotent
            );
        }
    }

    [Fact]
    public async Task A_damaged_database_is_set_aside_for_the_copy_of_the_last_start()
    {
        await using (GameServer server = await Start())
            await Earn(server);
        await using (GameServer server = await Start())
            await Earn(server);
        byte[] bytes = System.IO.File.ReadAllBytes(File);
        Array.Fill(bytes, (byte)7, 100, bytes.Length - 100);
        System.IO.File.WriteAllBytes(File, bytes);
        await using (GameServer server = await Start())
            Assert.Equal(2, await Earn(server));
        string aside = Assert.Single(Directory.GetFiles(_folder, "*.broken-*"), file =>
            !file.EndsWith("-wal") && !file.EndsWith("-shm")
        );
        Assert.Equal(bytes, System.IO.File.ReadAllBytes(aside));
        Assert.Single(_warnings);
        System.IO.File.WriteAllText(File, "");
        await using (GameServer server = await Start())
            Assert.Equal(2, await Earn(server));
        // Both are gone: it begins anew, and still answers.
        System.IO.File.WriteAllText(File, "no database, but long enough to be taken for one");
        System.IO.File.WriteAllText(File + ".last-start", "neither");
        await using (GameServer server = await Start())
            Assert.Equal(1, await Earn(server));

        static async Task<int> Earn(GameServer server) =>
            (await (await SignIn(server)).Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 })).coins;
    }

    [Fact]
    public async Task Without_room_for_its_copy_it_starts_all_the_same_and_leaves_no_pieces()
    {
        await using (GameServer server = await Start())
            await SignIn(server);
        string copy = File + ".last-start",
            piece = copy + "-killed";
        System.IO.File.WriteAllText(piece, "half a copy");
        System.IO.File.SetLastWriteTimeUtc(piece, DateTime.UtcNow.AddDays(-1));
        Directory.CreateDirectory(copy);
        await using (GameServer server = await Start())
            Assert.True(
                (await (await SignIn(server)).Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 })).ok
            );
        Assert.Contains("no safety copy", Assert.Single(_warnings));
        Assert.Empty(Directory.GetFiles(_folder, "*.last-start-*"));
        Directory.Delete(copy);
        await using (GameServer server = await Start())
            Assert.True(System.IO.File.Exists(copy));
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Who_asks_while_another_host_holds_his_account_gets_no_word_and_may_ask_again(string kind)
    {
        await using GameServer server = await StartOn(kind, longestWait: TimeSpan.FromSeconds(2));
        TestPlayer player = await SignIn(server, 5);
        using (IAccountStore other = databases.Open(kind))
        using (var begins = new SemaphoreSlim(0))
        using (var ends = new SemaphoreSlim(0))
        {
            Task held = other.Change(player.Identity.uid, _ =>
            {
                begins.Release();
                return ends.Wait(Timeout.Infinite);
            });
            await begins.WaitAsync(TestContext.Current.CancellationToken);
            Assert.Equal((503, ""), await player.Send("testEarn", """{"idempotencyKey":"k","coins":3}"""));
            ends.Release();
            await held;
        }
        TestEarnResponse granted = await player.Ask<TestEarnResponse>(
            "testEarn",
            new TestEarnRequest { idempotencyKey = "k", coins = 3 }
        );
        Assert.Equal((false, 3), (granted.idempotent, granted.coins));
    }

    [Fact]
    public async Task Who_asks_for_thousands_of_things_at_once_waits_for_himself_alone()
    {
        await using GameServer server = await Start();
        TestPlayer greedy = await SignIn(server),
            other = await SignIn(server, 2);
        Task<(int Status, string)>[] asked =
        [
            .. Enumerable
                .Range(0, 3000)
                .Select(i => greedy.Send("testEarn", $$"""{"idempotencyKey":"{{i}}","coins":1}""")),
        ];
        await other.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 });
        int[] answers = [.. (await Task.WhenAll(asked)).Select(static answer => answer.Status)];
        Assert.Equal([200, 503], answers.Distinct().Order());
        // What had no answer did not happen.
        Assert.Equal(
            answers.Count(static status => status == 200) + 1,
            (await greedy.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 })).coins
        );
        Assert.Empty(_warnings);
    }

    [Fact]
    public async Task Only_marked_accounts_become_developers()
    {
        await using GameServer server = await Start();
        TestPlayer player = await SignIn(server);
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
        TestPlayer player = await SignIn(server);
        IEnumerable<MethodInfo> methods = typeof(GameServer)
            .Assembly.GetTypes()
            .SelectMany(type =>
                type.GetMethods(
                    BindingFlags.Static | BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic
                )
            );
        foreach (
            FunctionAttribute function in methods
                .Select(method => method.GetCustomAttribute<FunctionAttribute>())
                .OfType<FunctionAttribute>()
        )
            Assert.NotEqual((function.Name, 500), (function.Name, (await player.Send(function.Name, "")).Status));
        Assert.Empty(_warnings);
    }

    [Fact]
    public async Task Liars_get_a_clean_refusal()
    {
        await using GameServer server = await GameServer.Start(Settings(File)),
            foreign = await InMemory(new() { Clock = _clock, Content = OneAccount.Content });
        TestPlayer player = await SignIn(server),
            victim = await SignIn(server, 2),
            stranger = await SignIn(foreign);
        string token = player.Identity.idToken;
        await victim.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 5 });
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
        foreach (
            string name in (string[])
                ["", "testearn", "testEarn/", "testEarn/x", "..%2f..%2fetc", "ToString", new string('a', 5000)]
        )
            Assert.Equal((name, 404), (name, (await player.Send(name, "")).Status));
        Assert.Equal(400, (await player.Send("%00", "")).Status);
        Assert.Equal(405, (await player.Send("testEarn", "", method: "DELETE")).Status);
        Assert.Equal(400, (await player.Send("testEarn", "", host: "evil.example")).Status);
        Assert.Equal(413, (await stranger.Send("opsGetMyProfile", new string(' ', 10_000_000))).Status);
        Assert.Equal(400, (await player.Send("identitySignInGuest", """{"secret":"1234"}""")).Status);
        // Whose account it is, the token says alone.
        Assert.Equal(1, (await player.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 })).coins);
        Assert.Contains(
            "\"coins\":2",
            (
                await player.Send(
                    "testEarn",
                    $$"""{"uid":"{{victim.Identity.uid}}","account":"{{victim.Identity.uid}}","coins":1}"""
                )
            ).Text
        );

        var chance = new Random(18);
        const string Good = """{"idempotencyKey":"\ud83d\ude00","coins":0,"more":[1e3,{"a":null}]}""";
        for (int i = 0; i < 10_000; i++)
        {
            char[] body = Good.ToCharArray();
            // Some are noise, most nearly right.
            for (int change = chance.Next(1, i % 4 == 0 ? 60 : 4); change > 0; change--)
                body[chance.Next(body.Length)] =
                    i % 2 == 0 ? (char)chance.Next(256) : "{}[]\",:\\u0-9e."[chance.Next(14)];
            (int status, string text) = await player.Send(
                i % 5 == 0 ? "identitySignInGuest" : "testEarn",
                new string(body)
            );
            // A changed number may well earn or lose coins; all else is refused.
            Assert.True(status is 200 or 400 || text.Contains("mistake"), $"{status} {new string(body)}");
        }
        Assert.All(_warnings, warning => Assert.Contains("A mistake after the change", warning));
        Assert.Equal(6, (await victim.Ask<TestEarnResponse>("testEarn", new TestEarnRequest { coins = 1 })).coins);
        _clock.Advance(TimeSpan.FromHours(1));
        Assert.Equal(401, (await player.Send("testEarn", "")).Status);
    }

    internal static Task<GameServer> InMemory(ServerSettings settings) =>
        GameServer.Start(settings, host => host.UseTestServer());

    internal static Task<TestPlayer> SignIn(GameServer server, int number = 1) =>
        TestPlayer.SignIn(
            server.Host.Services.GetRequiredService<IServer>() is TestServer inMemory
                ? inMemory.CreateClient()
                : new HttpClient { BaseAddress = server.Address },
            number
        );

    Task<GameServer> Start(string? file = null) => InMemory(Settings(file ?? File));

    Task<GameServer> StartOn(string kind, TimeSpan? longestWait = null)
    {
        (string? file, string? connection) = databases.Find(kind);
        return InMemory(Settings(file, connection, longestWait));
    }

    ServerSettings Settings(string? file, string? connection = null, TimeSpan? longestWait = null) =>
        new()
        {
            File = file,
            Database = connection,
            LongestWait = longestWait ?? TimeSpan.FromMinutes(1),
            Clock = _clock,
            Content = OneAccount.Content,
            Functions = [typeof(GameServer).Assembly, Assembly.GetExecutingAssembly()],
            Warn = (text, problem) =>
            {
                lock (_warnings)
                    _warnings.Add($"{text} {problem?.Message}");
            },
        };
}
