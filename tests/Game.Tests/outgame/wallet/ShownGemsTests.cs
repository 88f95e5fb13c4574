/*
 * Checks that the displayed gems move only when the player gains or spends some, however late,
 * doubled or lost the server's answers are. The constructor notes the starting balance and then
 * records each new displayed number in _shown, so a test can compare the whole course and not just
 * the end. Tests set the trouble on the line, start a claim or a payment, send it with Send and
 * ask for balances meanwhile. A number that jumps back and recovers would leave extra entries in
 * _shown and fail the test.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>The gems that a player sees while gifts and payments are on their way to the real server.</summary>
public sealed class ShownGemsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly UserCurrencyManager _purse;
    readonly List<int> _shown = [];
    readonly int _first;

    public ShownGemsTests()
    {
        _driver.SignInWithPurse();
        _purse = _driver.Find<UserCurrencyManager>();
        _first = _purse.StarGem;
        // The event only says when to look; the number comes from RewardSettlement. Repeats are
        // dropped, but the list starts empty, so an event that still shows the starting balance is
        // recorded and fails the tests that compare the list. A displayed 0 as the very first
        // number would go unrecorded, because LastOrDefault gives 0 for an empty list.
        _purse.OnStarGemChanged += _ =>
        {
            int now = RewardSettlement.GetDisplayStarGem();
            if (_shown.LastOrDefault() != now)
                _shown.Add(now);
        };
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(LineState.Calm, false)]
    [InlineData(LineState.Slow, false)]
    [InlineData(LineState.Twice, false)]
    [InlineData(LineState.Lost, false)]
    [InlineData(LineState.Cut, false)]
    [InlineData(LineState.Calm, true)]
    [InlineData(LineState.Slow, true)]
    [InlineData(LineState.Lost, true)]
    public void The_number_that_is_shown_only_changes_for_what_the_player_does(LineState line, bool buys)
    {
        const int Price = 90;
        MailService.MailItem mail = Assert.Single(_driver.Ask(_ => MailService.GetInboxAsync(forceRefresh: false)));
        int withGift = _first + mail.attachments.Single(static gift => gift.type == "StarGem").amount;
        // Set only after the inbox has been read, so the claim in Take meets the trouble and the
        // reading doesn't.
        _driver.Server.Behave(line);
        Take(mail);
        _driver.Run(0.4f);
        // The payment starts while the claim may still be under way. Without one, a finished task
        // lets the check after the loop serve both cases.
        Task<bool> bought = buys ? _purse.RequestSpendStarGemAsync(Price, "Revive") : Task.FromResult(true);
        // Whatever else asks for the balance finds the gift there already, or not yet.
        for (int question = 0; question < 20; question++)
        {
            // Not awaited, so questions can overlap on a slow line. A line that was cut is back
            // after the seventh turn, about 4 seconds in, which leaves 13 turns for the claim to
            // arrive.
            _purse.SyncBalancesAsync(silent: true);
            _driver.Run(0.6f);
            if (question == 6)
                _driver.Server.IsCut = false;
        }
        Assert.True(_driver.Ask(_ => bought));
        _driver.TellAll();
        _driver.Run(5);
        // With 300 gems at first and a gift of 50, the list has to be 350 and then 260, with no
        // 300 or 350 after that.
        int[] expected = buys ? [withGift, withGift - Price] : [withGift];
        Assert.Equal(expected, _shown);
        Assert.Equal(expected[^1], _purse.StarGem);
        Assert.Equal(expected[^1], RewardSettlement.GetDisplayStarGem());
        Assert.Equal(expected[^1], _driver.Balance("StarGem"));
    }

    /// <summary>
    /// The server has counted a payment, and tells what is left before it answers the payment itself.
    /// </summary>
    [Theory]
    [InlineData(LineState.Slow)]
    [InlineData(LineState.Lost)]
    public void A_payment_is_counted_once_whatever_is_asked_meanwhile(LineState line)
    {
        ServerAuthorityData save = _driver.Find<SaveLoadDataManager>().Server;
        string uid = AuthRuntimeContext.Uid;
        _driver.Server.Troubled = ["gameWalletMutateCurrency", "walletSpendKey", "gameWalletSpendSatiety"];
        // The three payments run one after the other in the same game. Each has to leave the queue
        // empty before the next begins, and the trouble is set anew for each.
        foreach (
            Action spend in (Action[])
                [
                    () => _purse.TryModifyCurrencyLocalFirst("StarGem", -90, "x", null),
                    () => _purse.TrySpendKeyLocalFirst("golden_key", 1, "spend"),
                    () => _purse.TrySpendSatietyLocalFirstForRun(10, 0, "event_mode_entry", true, 0, 5),
                ]
        )
        {
            _driver.Server.Behave(line, slowSeconds: 2);
            spend();
            (int, int, int) left = (save.starGem, save.goldenKey, save.satiety);
            Send(uid);
            for (int i = 0; i < 60; i++)
            {
                // Checked every second for a minute, because a mistake may last only until the
                // next answer. Taking 90 gems off a balance that already lacks them would show 90
                // too few, and forgetting the payment 90 too many.
                _driver.Run(1);
                _purse.SyncBalancesAsync(silent: true);
                _purse.RefreshKeysFromCloudAsync(showLoading: false);
                _purse.RefreshSatietyFromCloudAsync(showLoading: false);
                Assert.Equal(left, (save.starGem, save.goldenKey, save.satiety));
            }
            Assert.Empty(DurableOutboundQueue.SnapshotForUid(uid));
        }
    }

    /// <summary>The purse is read after a lost answer, and these answers are lost too.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Gems_that_were_paid_are_soon_gone_also_if_three_answers_are_lost(bool isRefill)
    {
        _driver.Server.Behave(LineState.Lost, lost: 3);
        GainRule refill = SatietyRefills.ForGems;
        int price = isRefill ? refill.price : 90;
        if (isRefill)
            _purse.Refills.Buy(price, refill.gives, showLoading: false);
        else
            _purse.RequestSpendStarGemAsync(price, "Revive");
        _driver.StepUntil(() => RewardSettlement.GetDisplayStarGem() == _first - price, maxSeconds: 60);
    }

    /// <summary>The purse was asked for just before, and that answer is the last to come.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_older_balance_gives_no_spent_gems_back(bool isDouble)
    {
        _driver.Server.Troubled = ["walletGetBalances"];
        _driver.Server.DelaySeconds = 2;
        Task<bool> early = _purse.SyncBalancesAsync(silent: true);
        // Lets the question leave while the delay still applies. The delay is lifted only
        // afterwards, so the payment is answered first and the old balance arrives about 2 seconds
        // after it was asked for.
        _driver.Run(0.1f);
        _driver.Server.Troubled = null;
        _driver.Server.DelaySeconds = 0;
        _driver.Server.IsDouble = isDouble;
        _purse.TryModifyCurrencyLocalFirst("StarGem", -90, "x", null);
        Send(AuthRuntimeContext.Uid);
        _driver.StepUntil(() => early.IsCompleted, maxSeconds: 5);
        _driver.Run(1);
        Assert.Equal([_first - 90], _shown);
    }

    /// <summary>
    /// Two things were bought. The answer to the first is the last to come, and doesn't know of the other.
    /// </summary>
    [Fact]
    public void An_answer_that_was_overtaken_gives_nothing_back()
    {
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        _driver.Server.DelaySeconds = 2;
        _purse.TryModifyCurrencyLocalFirst("StarGem", -10, "x", null);
        Send(AuthRuntimeContext.Uid);
        // The first payment is on its way with a delay of 2 seconds when the second gets its
        // answer at once. From 300 gems the display goes to 290 and 200; taking over the late
        // answer would add another 290.
        _driver.Run(0.5f);
        _driver.Server.DelaySeconds = 0;
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(90, "Revive")));
        _driver.Run(3);
        Assert.Equal([_first - 10, _first - 100], _shown);
    }

    /// <summary>
    /// Queues the claim with all attachments of the mail, not just the gems, and sends it right
    /// away.
    /// </summary>
    void Take(MailService.MailItem mail)
    {
        string uid = AuthRuntimeContext.Uid;
        Assert.True(
            _driver.Ask(_ =>
                ClaimPendingOverlay.EnqueueMailSingleClaim(
                    uid,
                    mail.id,
                    [
                        .. mail.attachments.Select(static gift => new QuestRewardEntryFb
                        {
                            itemId = gift.type,
                            count = gift.amount,
                        }),
                    ]
                )
            )
        );
        Send(uid);
    }

    /// <summary>Sends the claim at once, so that no other call meets the trouble on the line.</summary>
    static void Send(string uid) => DurableOutboundQueue.TryFlushAsync(uid);
}
