using Microsoft.AspNetCore.TestHost;
using Xunit;

public sealed class StartupGateTests
{
    [Fact]
    public async Task Everybody_may_read_whether_the_game_may_start()
    {
        await using OneAccount account = await OneAccount.Start();
        using HttpClient stranger = account.Server.Host.GetTestClient();
        StartupGateDto first = await Read();
        Assert.Equal(
            (true, "0.1.0", 1, 0, "start"),
            (
                first.enabled,
                first.minimumVersion,
                first.runtimeRevision,
                first.forceRestartRevision,
                first.runContentPolicy?.revision
            )
        );
        await account.Server.ReplaceStartupGate("""{"maintenance":true,"message":"Soon"}""");
        Assert.Equal((true, "Soon", null), ((await Read()).maintenance, (await Read()).message, (await Read()).title));
        Assert.Equal("start", (await Read()).runContentPolicy?.revision);
        await account.Server.ReplaceStartupGate(
            """{"runContentPolicy":{"schemaVersion":1,"revision":"broken-blessing","disabledBlessItemIds":[1003]}}"""
        );
        // A document about something else leaves the switched-off blessing as it is.
        await account.Server.ReplaceStartupGate("""{"maintenance":true}""");
        Assert.Equal(
            ("broken-blessing", 1003),
            ((await Read()).runContentPolicy?.revision, (await Read()).runContentPolicy?.disabledBlessItemIds?.Single())
        );
        await Assert.ThrowsAsync<WireJsonException>(() =>
            account.Server.ReplaceStartupGate("""{"maintenance":"yes"}""")
        );
        Assert.True((await Read()).maintenance);

        async Task<StartupGateDto> Read() =>
            TestPlayer.Json.Read<StartupGateDto>(
                await stranger.GetStringAsync("/startup-gate-prod.json?platform=Linux")
            );
    }
}
