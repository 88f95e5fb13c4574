/*
 * Checks the client for events against a server with prepared answers. The first test spoils one
 * detail of a good answer at a time and expects the client to reject it, and the second follows a
 * balance from an answer into the list the client keeps. Each test starts with a fresh client, so
 * no list is carried over.
 */
using OutGame.Backend;
using Xunit;

public sealed class GenericEventBackendClientTests : IDisposable
{
    /// <summary>
    /// Item id, item key and reward key all name item 12, and the balance is the highest that an
    /// int can hold. The cases below change one part of this text each.
    /// </summary>
    const string Fine =
        "{\"eventId\":\"moon\",\"currencyStorage\":\"inventory\",\"currencyItemId\":\"12\","
        + "\"inventoryItemKey\":\"common_item_12\",\"currencyRewardKey\":\"common_reward_v2|inventory|12|"
        + "common_item_12||\",\"balance\":2147483647}";

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly FirebaseGenericEventBackendClient _client;

    public GenericEventBackendClientTests() => _client = new(_server);

    static CancellationToken Never => TestContext.Current.CancellationToken;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("", "", null)]
    [InlineData("2147483647", "2147483648", "moon")]
    [InlineData("2147483647", "-1", "moon")]
    [InlineData("\"12\"", "\"0\"", "moon")]
    [InlineData("common_item_12\",", "common_item_13\",", "moon")]
    [InlineData("\"inventory\"", "\"purse\"", "moon")]
    [InlineData("\"status\"", "\"other\"", "")]
    public async Task An_answer_counts_only_if_it_agrees_with_itself(string told, string wrong, string? mistake)
    {
        string answer = $$"""{"ok":true,"status":{{Fine}} }""";
        // The quote and comma in one case limit the change to the item key, so the reward key
        // still names item 12. Without a status there is no event to name, and the message ends
        // with an empty one.
        _server.Answer(told.Length > 0 ? answer.Replace(told, wrong) : answer);
        Exception? failure = await Record.ExceptionAsync(() =>
            _client.ClaimRewardAsync(new() { appVersion = "old" }, Never)
        );
        Assert.Equal(
            mistake is null ? null : $"The answer doesn't name one item of the inventory. (event: {mistake})",
            failure?.Message
        );
        // The client puts its own version into the request, whatever the caller has set.
        Assert.StartsWith("{\"appVersion\":\"(version)\"", _server.Requests[0].Body);
    }

    [Fact]
    public async Task What_was_given_is_in_the_list_even_if_nobody_waits_for_it()
    {
        _server.Answer($$"""{"ok":true,"events":[{{Fine.Replace("2147483647", "1")}}]}""");
        Assert.Equal(1, (await _client.GetActiveEventsAsync(Never, false)).events[0].balance);
        using var leaving = new CancellationTokenSource();
        // The token is cancelled while the server answers. The first call throws but its balance
        // has arrived, and the second starts with a token that is already cancelled.
        _server.Meanwhile = leaving.Cancel;
        _server.Answer($$"""{"ok":true,"status":{{Fine.Replace("2147483647", "7")}} }""");
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => _client.SettleRunAsync(new(), leaving.Token));
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => _client.SettleRunAsync(new(), leaving.Token));
        // The balance of 7 comes from the kept list, not from a new request. The server was asked
        // only once for the list and once for the settlement, so the second settlement never
        // reached it.
        Assert.Equal(7, (await _client.GetActiveEventsAsync(Never, false)).events[0].balance);
        Assert.Equal("gameGenericEventGetActiveEvents gameGenericEventSettleRun", _server.Asked);
    }
}
