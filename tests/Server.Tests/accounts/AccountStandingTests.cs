using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class AccountStandingTests
{
    [Theory]
    [InlineData(AccountStatusValues.Banned)]
    [InlineData(AccountStatusValues.Suspended)]
    [InlineData(AccountStatusValues.Deleted)]
    public async Task Who_may_not_play_learns_why_and_gets_nothing_else(string status)
    {
        var clock = new FakeTimeProvider(OneAccount.Begin);
        await using GameServer server = await HostedServers.InMemory(
            new()
            {
                Clock = clock,
                Content = OneAccount.Content,
                Contact = "help@castle.example",
            }
        );
        TestPlayer player = await TestPlayer.SignIn(server),
            other = await TestPlayer.SignIn(server, 2);
        Assert.Equal(200, (await player.Send("walletGetBalances", "")).Status);
        await server.SetStatus(
            player.Identity.uid,
            status,
            status == AccountStatusValues.Suspended ? clock.GetUtcNow() + TimeSpan.FromDays(7) : null,
            "Tricks"
        );
        Assert.Equal(403, (await player.Send("walletGetBalances", "")).Status);
        Assert.Equal(200, (await other.Send("walletGetBalances", "")).Status);
        Assert.NotNull((await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).profile);
        AccountStatusGetResponse answer = await player.Ask<AccountStatusGetResponse>("accountStatusGet");
        Assert.Equal(
            (status, status == AccountStatusValues.Banned, status == AccountStatusValues.Suspended),
            (answer.status, answer.bannedAt.Length > 0, answer.suspendedUntil.Length > 0)
        );
        Assert.Equal(
            ("Tricks", status == AccountStatusValues.Banned ? "help@castle.example" : ""),
            (answer.reason, answer.contact)
        );
        // Only a suspension ends by itself.
        clock.Advance(TimeSpan.FromDays(8));
        player = await TestPlayer.SignIn(server);
        Assert.Equal(
            status == AccountStatusValues.Suspended ? 200 : 403,
            (await player.Send("walletGetBalances", "")).Status
        );
        await server.SetStatus(player.Identity.uid, AccountStatusValues.Normal);
        Assert.Equal(200, (await player.Send("walletGetBalances", "")).Status);
    }
}
