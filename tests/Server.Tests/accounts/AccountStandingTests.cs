/*
 * Checks what a banned, suspended or deleted player is told and what he is refused. Each test
 * starts a server in memory on the clock that the class holds, lets a guest use his purse, and
 * then stops him through SetStatus. The purse function stands for play: 200 means that he may, 403
 * that he may not.
 */
using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class AccountStandingTests
{
    const string Contact = "help@castle.example";

    /// <summary>
    /// Shared with the server by Start, so advancing it here also brings the end of a suspension
    /// nearer there.
    /// </summary>
    readonly FakeTimeProvider _clock = new(OneAccount.Begin);

    [Theory]
    [InlineData(AccountStatusValues.Banned, null, Contact)]
    [InlineData(AccountStatusValues.Suspended, 7, "")]
    [InlineData(AccountStatusValues.Deleted, null, "")]
    public async Task Who_may_not_play_learns_why(string status, int? days, string contact)
    {
        await using GameServer server = await Start();
        TestPlayer player = await SignInAndStop(server, status, days);
        // Even somebody who may not play gets his profile, and can then ask for the reason.
        Assert.NotNull((await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).profile);
        AccountStatusGetResponse answer = await player.Ask<AccountStatusGetResponse>("accountStatusGet");
        // The contact is told only to the banned player, though the server has one set in all
        // three cases.
        Assert.Equal((status, "Tricks", contact), (answer.status, answer.reason, answer.contact));
        Assert.Equal(status == AccountStatusValues.Banned, answer.bannedAt.Length > 0);
        Assert.Equal(days is not null, answer.suspendedUntil.Length > 0);
    }

    [Theory]
    [InlineData(AccountStatusValues.Banned, null)]
    [InlineData(AccountStatusValues.Suspended, 7)]
    [InlineData(AccountStatusValues.Deleted, null)]
    public async Task Who_may_not_play_gets_nothing_until_he_may_again(string status, int? days)
    {
        await using GameServer server = await Start();
        TestPlayer player = await SignInAndStop(server, status, days),
            other = await TestPlayer.SignIn(server, 2);
        // The second player shows that the refusal concerns one account and not the whole server.
        Assert.Equal(403, await AskForPurse(player));
        Assert.Equal(200, await AskForPurse(other));
        // Only a suspension ends by itself.
        _clock.Advance(TimeSpan.FromDays(8));
        // The same number gives the same secret, so this is the same account signing in again.
        player = await TestPlayer.SignIn(server);
        // 8 days are more than the 7 of the suspension, which gives 200; a ban or deletion has no
        // end and still gives 403.
        Assert.Equal(days is null ? 403 : 200, await AskForPurse(player));
        await server.SetStatus(player.Identity.uid, AccountStatusValues.Normal);
        Assert.Equal(200, await AskForPurse(player));
    }

    Task<GameServer> Start() =>
        HostedServers.InMemory(
            new()
            {
                Clock = _clock,
                Content = OneAccount.Content,
                Contact = Contact,
            }
        );

    /// <summary>Somebody who could play until now.</summary>
    /// <param name="days">How long he may not; null for good.</param>
    async Task<TestPlayer> SignInAndStop(GameServer server, string status, int? days)
    {
        TestPlayer player = await TestPlayer.SignIn(server);
        Assert.Equal(200, await AskForPurse(player));
        DateTimeOffset? until = days is { } some ? _clock.GetUtcNow().AddDays(some) : null;
        await server.SetStatus(player.Identity.uid, status, until, "Tricks");
        return player;
    }

    /// <summary>
    /// Uses Send because Ask would throw on a refusal, and the tests compare the bare status.
    /// </summary>
    static async Task<int> AskForPurse(TestPlayer player) => (await player.Send("walletGetBalances", "")).Status;
}
