/*
 * Checks that the gem counter adds a gift as soon as it is taken, counts it once when the server's
 * balance has it too, and takes it back when it is refused. The constructor gives user "a" 300
 * gems and cuts the server, so a claim stays in the queue until the test settles it. Take puts a
 * gift into the queue and returns its item, which tests end through PendingClaims or mark as sent.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class StarGemCountTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly StarGemCount _gems;
    readonly UserCurrencyManager _purse;

    public StarGemCountTests()
    {
        _driver.Find<SaveLoadDataManager>().Server.starGem = 300;
        _driver.SignIn("a");
        _driver.Server.IsCut = true;
        _purse = _driver.Find<UserCurrencyManager>();
        _gems = _driver.Open<StarGemCount>();
        _driver.Run(0.6f);
    }

    string Shown => _gems.value.Object.Get<Text>().Value;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_gift_counts_with_the_tap_and_never_twice()
    {
        Assert.Equal("300", Shown);
        QueueItem gift = Take(100);
        Assert.StartsWith("400\u00a0<color", Shown);
        _driver.Run(2);
        Assert.Equal("400", Shown);

        // The answer was lost. Whatever balance is told now may have the gift already.
        Assert.True(Game.Own<PendingClaims>().End(gift, isPaid: true));
        // The gift has ended as paid, but no new balance has come. It must still be added to the
        // 300, or the counter would drop for a moment.
        _purse.RefreshCurrencyUI();
        Assert.Equal("400", Shown);
        // A balance told after the end replaces everything: 390 is shown as it is, not 490, and
        // nothing is pending any more.
        _purse.ApplyBalancesSnapshotFromServer(new() { ["StarGem"] = 390 });
        Assert.Equal(("390", 0), (Shown, ClaimPendingOverlay.GetPendingStarGem()));
    }

    [Fact]
    public void A_refused_gift_is_seen_to_go()
    {
        QueueItem gift = Take(100);
        _driver.Run(2);
        Game.Own<PendingClaims>().End(gift, isPaid: false);
        // Tell follows End so that the counter hears of the refusal and shows the 100 leaving.
        Game.Own<PendingClaims>().Tell();
        Assert.StartsWith("300\u00a0<color", Shown);
        Assert.Contains(">-100<", Shown);
    }

    [Fact]
    public void An_unanswered_gift_is_not_in_the_balance_as_well()
    {
        QueueItem gift = Take(100);
        gift.retrySuspended = true;
        // Marked as sent but without an answer, the gift may be in any balance that the server
        // names from now on.
        UntoldChanges.MarkSent(gift);
        _driver.Server.IsCut = false;
        var server = new InstantServer
        {
            Usual =
                """{"ok":true,"data":{"ok":true,"entries":[{"currency":"StarGem","amount":400}"""
                + """,{"currency":"StarSeed","amount":7}]}}""",
        };
        FirebaseHttpClient.SetInstanceForTests(server);
        _driver.Ask(_ => _purse.SyncBalancesAsync(silent: true));
        _driver.Run(2);
        Assert.Equal(("400", 7), (Shown, _purse.StarSeed));
        // A purchase that is made meanwhile counts by its price.
        server.Answer("""{"ok":true,"entries":[{"currency":"StarGem","amount":350}]}""");
        // The counter shows the server's 350, while the purse keeps 250: 300 less the price of 50,
        // with the open gift of 100 held apart.
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(50, "test")));
        _driver.Run(2);
        Assert.Equal(("350", 250), (Shown, _purse.StarGem));
    }

    static QueueItem Take(int gems)
    {
        ClaimPendingOverlay
            .EnqueueMailSingleClaim("a", "m", [new() { itemId = "StarGem", count = gems }])
            .Watch("taking a gift");
        // The claim isn't awaited, so it has to be in the queue before its first wait. Single also
        // fails if one tap makes two entries.
        return Assert.Single(DurableOutboundQueue.SnapshotForUid("a"));
    }
}
