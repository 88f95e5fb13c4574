using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class AccountStandingTests
{
    [Theory]
    [InlineData(AccountStatusValues.Banned, null, "help@castle.example")]
    [InlineData(AccountStatusValues.Suspended, 7, "")]
    [InlineData(AccountStatusValues.Deleted, null, "")]
    public async Task Who_may_not_play_learns_why_and_gets_nothing_else(string status, int? days, string contact)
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
            days is { } some ? clock.GetUtcNow().AddDays(some) : null,
            "Tricks"
        );
        Assert.Equal(403, (await player.Send("walletGetBalances", "")).Status);
        Assert.Equal(200, (await other.Send("walletGetBalances", "")).Status);
        Assert.NotNull((await player.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).profile);
        AccountStatusGetResponse answer = await player.Ask<AccountStatusGetResponse>("accountStatusGet");
        Assert.Equal(
            (status, status == AccountStatusValues.Banned, days is not null),
            (answer.status, answer.bannedAt.Length > 0, answer.suspendedUntil.Length > 0)
        );
        Assert.Equal(("Tricks", contact), (answer.reason, answer.contact));
        // Only a suspension ends by itself.
        clock.Advance(TimeSpan.FromDays(8));
        player = await TestPlayer.SignIn(server);
        Assert.Equal(days is null ? 403 : 200, (await player.Send("walletGetBalances", "")).Status);
        await server.SetStatus(player.Identity.uid, AccountStatusValues.Normal);
        Assert.Equal(200, (await player.Send("walletGetBalances", "")).Status);
    }
}
