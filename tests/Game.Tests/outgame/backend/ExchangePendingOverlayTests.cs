/*
 * Checks what the game shows of an exchange from the moment it is queued until the purse has
 * caught up. The constructor puts an `InstantServer` and a session for uid "a" in place, the uid
 * under which the test then queues and flushes. `Seen` reads cost, reward and quantity at one
 * moment, so a list of them, taken at each `OnChanged`, shows in which order they are released.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class ExchangePendingOverlayTests : IDisposable
{
    const ItemIDType Fragment = ItemIDType.UniversalFragment, Crystal = ItemIDType.CrystalStone;

    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();

    public ExchangePendingOverlayTests()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        FirebaseHttpClient.SetInstanceForTests(_server);
        AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = new("a", _ => Task.FromResult<string?>("a")) });
    }

    /// <summary>The cost that is set aside, what will come, and how often it is on its way.</summary>
    static (int Cost, int Reward, int Quantity) Seen => (ExchangePendingOverlay.GetPendingCostReservation(Fragment), ExchangePendingOverlay.GetPendingRewardGrant(Crystal), ExchangePendingOverlay.GetPendingQuantityForExchange("e"));

    static QueueItem[] Waiting => [.. DurableOutboundQueue.SnapshotForUid("a")];

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_cost_is_set_aside_once_until_the_purse_has_it()
    {
        List<(int, int, int)> seen = [];
        ExchangePendingOverlay.OnChanged += () => seen.Add(Seen);
        Assert.True(Exchange("k"));
        // A key that is already queued, a quantity of 0 and a blank key are all refused, and none
        // of them adds an entry to `seen`.
        Assert.False(Exchange("k") || Exchange("other", quantity: 0) || Exchange(" "));
        Answer("""{"ok":true,"universalFragment":5}""");
        // The server has made it, but can't be asked for the purse at first.
        Assert.Equal([(20, 2, 2), (20, 2, 0)], seen);
        // `default` is (0, 0, 0), so this waits until the cost and then the reward are released.
        _driver.StepUntil(() => Seen == default, maxSeconds: 20);
        Assert.Equal([(20, 2, 2), (20, 2, 0), (0, 2, 0), (0, 0, 0)], seen);
        Assert.Equal(5, _driver.Find<SaveLoadDataManager>().Server.universalFragment);
    }

    bool Exchange(string key, int quantity = 2) => _driver.Ask(_ => ExchangePendingOverlay.EnqueueExchange("a", key, new()
    {
        exchangeId = "e", pageId = "p", quantity = quantity, costItemIdType = (int)Fragment, totalCost = 20, rewardItemIdType = (int)Crystal, totalReward = 2,
    }));

    void Answer(string persistent)
    {
        // Answers are handed out in the order of the requests: first the exchange, then an empty
        // text that fails the next request, then the two that release cost and reward.
        _server.Answer("""{"ok":true,"exchangeId":"e"}""");
        _server.AnswerRaw("");
        _server.Answer(persistent);
        _server.Answer("""{"ok":true,"entries":[{"currency":"CrystalStone","amount":2}]}""");
        DurableOutboundQueue.TryFlushAsync("a").Watch("sending");
        _driver.StepUntil(() => Waiting.Length == 0, maxSeconds: 3);
    }
}
