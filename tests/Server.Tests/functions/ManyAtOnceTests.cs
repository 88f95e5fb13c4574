/*
 * Puts the game server under simultaneous requests and checks that no coins appear or vanish.
 * HostedServers supplies the servers and the kinds of database, and two servers started on one
 * kind share their accounts, so a test can make two hosts compete for the same player. Balances
 * are read by earning one more coin and reckoning with it. A request that got no answer in time
 * must have left no trace, which the tests prove by counting or by asking again.
 */
using Server;
using Xunit;

public sealed class ManyAtOnceTests(Databases databases) : HostedServers(databases)
{
    [Theory, MemberData(nameof(Kinds))]
    public async Task Two_players_who_give_to_each_other_on_two_hosts_lose_nothing_and_never_wait_for_ever(string kind)
    {
        const int Coins = 5_000,
            AtOnce = 50;
        // On PostgreSQL each gift has a commit of its own.
        int gifts = kind == "PostgreSQL" ? 300 : 10_000;
        await using GameServer one = await StartOn(kind),
            other = await StartOn(kind);
        // The first two players belong to another test on the same databases.
        TestPlayer[] players = [await TestPlayer.SignIn(one, 3), await TestPlayer.SignIn(other, 4)];
        foreach (TestPlayer player in players)
            await player.Earn(Coins);
        int next = 0;
        int[] given = new int[2];
        await Task.WhenAll(
            Enumerable
                .Range(0, AtOnce)
                .Select(async _ =>
                {
                    // Interlocked.Increment hands every number from 1 to gifts to exactly one of
                    // the 50 workers. A worker that draws a higher number stops.
                    while (Interlocked.Increment(ref next) is var gift && gift <= gifts)
                        if (await Give(gift))
                            Interlocked.Add(ref given[gift % 2], CoinsIn(gift));
                })
        );
        int[] left = [.. await Task.WhenAll(players.Select(async player => (await player.Earn(1)).coins - 1))];
        // Whatever the order was, each has his 5000 less what he gave plus what he got, and
        // together they still have 10000.
        Assert.Equal([Coins - given[0] + given[1], Coins - given[1] + given[0]], left);

        // Between 1 and 7 coins: gift 6 moves 7 and gift 7 moves 1. Uneven amounts make a lost or
        // doubled gift show in the sums.
        static int CoinsIn(int gift) => 1 + gift % 7;

        // Even numbers go from player 0 to player 1 and odd ones back. The number is also the key,
        // so no gift passes for a repetition of another.
        async Task<bool> Give(int gift)
        {
            var wish = new TestGiveRequest
            {
                idempotencyKey = $"{gift}",
                to = players[1 - gift % 2].Identity.uid,
                coins = CoinsIn(gift),
            };
            return (await players[gift % 2].Ask<TestEarnResponse>("testGive", wish)).ok;
        }
    }

    [Fact]
    public async Task Nobody_gives_more_than_he_has_nor_to_himself_the_server_or_a_stranger_who_never_came()
    {
        await using GameServer server = await Start();
        TestPlayer giver = await TestPlayer.SignIn(server),
            taker = await TestPlayer.SignIn(server, 2);
        await giver.Earn(5);
        await taker.Earn(5);
        var tooMany = new TestGiveRequest { to = taker.Identity.uid, coins = 6 };
        Assert.False((await giver.Ask<TestEarnResponse>("testGive", tooMany)).ok);
        // 5 + 1 = 6 shows that nothing of the refused gift arrived.
        Assert.Equal(6, (await taker.Earn(1)).coins);
        foreach ((string to, int status) in new[] { (giver.Identity.uid, 400), ("", 400), ("nobody", 404) })
            Assert.Equal(status, (await giver.Send("testGive", $$"""{"to":"{{to}}","coins":1}""")).Status);
    }

    [Theory, MemberData(nameof(Kinds))]
    public async Task Who_asks_while_another_host_holds_his_account_gets_no_word_and_may_ask_again(string kind)
    {
        await using GameServer server = await StartOn(kind, longestWait: TimeSpan.FromSeconds(2));
        TestPlayer player = await TestPlayer.SignIn(server, 5);
        using (IAccountStore other = Databases.Open(kind))
        using (var begins = new SemaphoreSlim(0))
        using (var ends = new SemaphoreSlim(0))
        {
            // Holds the account through a second store for as long as the callback runs, as
            // another host would.
            Task held = other.Change(player.Identity.uid, _ =>
            {
                begins.Release();
                // The overload with a timeout returns a bool, which the callback needs as its
                // result, and with an infinite timeout it is true.
                return ends.Wait(Timeout.Infinite);
            });
            // The wish may be sent only once the callback is running, or it could reach the
            // account first and succeed.
            await begins.WaitAsync(TestContext.Current.CancellationToken);
            Assert.Equal((503, ""), await player.Send("testEarn", """{"idempotencyKey":"k","coins":3}"""));
            ends.Release();
            await held;
        }
        // The same key as before: an answer that isn't a repetition, and 3 coins rather than 6,
        // prove that the wish with status 503 did nothing.
        TestEarnResponse granted = await player.Earn(3, "k");
        Assert.Equal((false, 3), (granted.idempotent, granted.coins));
    }

    [Fact]
    public async Task Who_asks_for_thousands_of_things_at_once_waits_for_himself_alone()
    {
        await using GameServer server = await Start();
        TestPlayer greedy = await TestPlayer.SignIn(server),
            other = await TestPlayer.SignIn(server, 2);
        // The spread runs through the whole sequence at once, so all 3000 wishes are under way
        // before the other player asks.
        Task<(int Status, string)>[] asked =
        [
            .. Enumerable
                .Range(0, 3000)
                .Select(i => greedy.Send("testEarn", $$"""{"idempotencyKey":"{{i}}","coins":1}""")),
        ];
        await other.Earn(1);
        int[] answers = [.. (await Task.WhenAll(asked)).Select(static answer => answer.Status)];
        // Both must occur: some wishes are granted and some turned away. Without any 503 the test
        // would not have reached the limit.
        Assert.Equal([200, 503], answers.Distinct().Order());
        // Wishes without an answer did not happen.
        Assert.Equal(answers.Count(static status => status == 200) + 1, (await greedy.Earn(1)).coins);
        Assert.Empty(Warnings);
    }
}
