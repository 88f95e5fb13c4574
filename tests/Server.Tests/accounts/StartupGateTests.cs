/*
 * Checks the document that a game reads before it starts, which says whether it may start and
 * which blessings are switched off. The tests replace the document through the server and read it
 * back by the public address. A policy for blessings outlives replacements that don't mention it,
 * and a document that can't be read is refused as a whole.
 */
using Microsoft.AspNetCore.TestHost;
using Xunit;

public sealed class StartupGateTests
{
    [Fact]
    public async Task Everybody_may_read_whether_the_game_may_start()
    {
        await using OneAccount account = await OneAccount.Start();
        StartupGateDto first = await Read(account);
        Assert.Equal((true, "0.1.0"), (first.enabled, first.minimumVersion));
        Assert.Equal((1, 0), (first.runtimeRevision, first.forceRestartRevision));
        Assert.Equal("start", first.runContentPolicy?.revision);
        await account.Server.ReplaceStartupGate("""{"maintenance":true,"message":"Soon"}""");
        StartupGateDto closed = await Read(account);
        // The title is null because the new document doesn't name one.
        Assert.Equal((true, "Soon", null), (closed.maintenance, closed.message, closed.title));
    }

    [Fact]
    public async Task A_document_about_something_else_leaves_a_switched_off_blessing_as_it_is()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Server.ReplaceStartupGate("""{"maintenance":true}""");
        // A document without a policy keeps even the one the server began with.
        Assert.Equal("start", (await Read(account)).runContentPolicy?.revision);
        await account.Server.ReplaceStartupGate(
            """{"runContentPolicy":{"schemaVersion":1,"revision":"broken-blessing","disabledBlessItemIds":[1003]}}"""
        );
        // Again says nothing of blessings, so the policy set just before, with item 1003, has to
        // remain.
        await account.Server.ReplaceStartupGate("""{"maintenance":true}""");
        RunContentPolicyDto? policy = (await Read(account)).runContentPolicy;
        Assert.Equal("broken-blessing", policy?.revision);
        Assert.Equal([1003], policy?.disabledBlessItemIds);
    }

    [Fact]
    public async Task A_document_that_no_game_could_read_changes_nothing()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Server.ReplaceStartupGate("""{"maintenance":true}""");
        // Text where a truth value belongs makes the reading fail. This must happen before the old
        // document is given up.
        await Assert.ThrowsAsync<WireJsonException>(() =>
            account.Server.ReplaceStartupGate("""{"maintenance":"yes"}""")
        );
        Assert.True((await Read(account)).maintenance);
    }

    /// <summary>As a game does before anybody has signed in.</summary>
    static async Task<StartupGateDto> Read(OneAccount account)
    {
        using HttpClient stranger = account.Server.Host.GetTestClient();
        // The client is a fresh one without the player's token, so the address has to answer
        // strangers too.
        return TestPlayer.Json.Read<StartupGateDto>(
            await stranger.GetStringAsync("/startup-gate-prod.json?platform=Linux")
        );
    }
}
