/*
 * Runs the queue with its OutboundWatch left in place, so that changes leave without any call to
 * flush. Enter starts a game on the shared _disk and signs in, and Spend changes the save and
 * queues the same change for the server. The tests step the game until nothing waits and compare
 * the server's balance, in one case across a restart; another starts from an interrupted save.
 */
using System.Text;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>Changes that the game makes at once and tells the real server later.</summary>
public sealed class OutboundQueueTests
{
    /// <summary>Every account begins with so many gems.</summary>
    const int GemsAtFirst = 300;

    readonly ForgetfulFiles _disk = new();
    /// <summary>
    /// Numbers the spends, so that each has a key of its own.
    /// </summary>
    int _keys;

    [Fact]
    public void The_server_learns_of_a_change_by_itself()
    {
        using GameDriver driver = Enter();
        Assert.True(Spend(5));
        Assert.True(Spend(3));
        driver.FinishSaving();
        driver.StepUntil(() => Waiting.Length == 0, maxSeconds: 6);
        Assert.Equal(GemsAtFirst - 5 - 3, Purse(driver));
    }

    [Fact]
    public void Changes_made_without_a_line_are_told_in_order_once_it_is_back()
    {
        string[] changed;
        using (GameDriver driver = Enter())
        {
            // Each spend gets three seconds in which it could be sent, but with the line cut all
            // five stay queued for the next game.
            driver.Server.IsCut = true;
            for (int i = 1; i <= 5; i++)
            {
                Spend(i);
                driver.Run(3);
            }
            changed = Waiting;
            Assert.Equal(5, changed.Length);
        }
        using (GameDriver driver = Enter())
        {
            driver.StepUntil(() => Waiting.Length == 0, maxSeconds: 40);
            Assert.Equal(GemsAtFirst - (1 + 2 + 3 + 4 + 5), Purse(driver));
        }
    }

    [Fact]
    public void Half_a_save_is_finished_before_the_queue_is_read()
    {
        _disk.Write(
            "outbound_queue.json.next",
            Encoding.UTF8.GetBytes(
                new WireJson().Write(new PersistedQueue { items = [new() { uid = "a", idempotencyKey = "k" }] })
            )
        );
        // The new queue lies complete beside its place, and this note names the file it belongs
        // to. Start has to take it over before the queue is read.
        _disk.Write("together", "outbound_queue.json"u8);
        using GameDriver driver = GameDriver.Start("dim", files: _disk);
        Assert.Equal("k", Assert.Single(DurableOutboundQueue.SnapshotForUid("a")).idempotencyKey);
    }

    bool Spend(int gems)
    {
        // Taken off at once; the queued delta must be the same amount negated, or save and server
        // drift apart.
        SaveLoadDataManager.Instance.Server.starGem -= gems;
        return DurableOutboundQueue.Enqueue(
            new()
            {
                uid = AuthRuntimeContext.Uid,
                type = QueueItemType.WalletMutateCurrency,
                idempotencyKey = $"spend:{++_keys}",
                payloadJson = new WireJson().Write(
                    new DurableOutboundQueue.WalletMutateCurrencyPayload
                    {
                        currency = "StarGem",
                        delta = -gems,
                        reason = "test",
                    }
                ),
            }
        );
    }

    GameDriver Enter()
    {
        GameDriver driver = GameDriver.Start("dim", files: _disk);
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.SignIn();
        return driver;
    }

    static string[] Waiting =>
        [.. DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Select(item => item.idempotencyKey)];

    static long Purse(GameDriver driver) => driver.Balance("StarGem");
}
