/*
 * Claims gifts and spends currency while the server's answers come late, twice or not at all, and
 * checks that nothing is counted twice or given back. Changes wait in DurableOutboundQueue, which
 * Send flushes at once, while SyncBalancesAsync asks for the balance in between, so that answers
 * can overtake each other. Each change of the purse adds the displayed number to _shown, if it is
 * a new one, and the tests compare that whole history and not only its end.
 */
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>On the real server: the mail that every new player gets holds 100 gems, and he has 300.</summary>
public sealed class GiftTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly UserCurrencyManager _purse;
    readonly List<int> _shown = [];

    public GiftTests()
    {
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        _purse = _driver.Find<UserCurrencyManager>();
        // Fetches the 300 before anybody listens, so that _shown begins empty and holds only what
        // a test brings about.
        _driver.Ask(_ => _purse.SyncBalancesAsync(silent: true));
        _purse.OnStarGemChanged += _ =>
        {
            int now = RewardSettlement.GetDisplayStarGem();
            // Repeated events with the same number count once. The starting 300 isn't in the list,
            // so an event that still displays 300 would be recorded and fail a test.
            if (_shown.LastOrDefault() != now)
                _shown.Add(now);
        };
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(LineState.Calm, false, "400")]
    [InlineData(LineState.Slow, false, "400")]
    [InlineData(LineState.Twice, false, "400")]
    [InlineData(LineState.Lost, false, "400")]
    [InlineData(LineState.Cut, false, "400")]
    [InlineData(LineState.Calm, true, "400 310")]
    [InlineData(LineState.Slow, true, "400 310")]
    [InlineData(LineState.Lost, true, "400 310")]
    public void The_number_that_is_shown_only_changes_for_what_the_player_does(LineState line, bool buys, string shown)
    {
        MailService.MailItem mail = Assert.Single(_driver.Ask(_ => MailService.GetInboxAsync(forceRefresh: false)));
        string uid = AuthRuntimeContext.Uid;
        // Only now, after the inbox has been read, so that the trouble meets the claim and not the
        // preparation.
        _driver.Server.Behave(line);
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
        // Stands in for the purchase in the cases that buy nothing, so that the waiting and the
        // last check serve both.
        Task<bool> bought = Task.FromResult(true);
        // Sixty rounds of 0.2 seconds make 12 seconds, with a request for the balance every 0.6
        // seconds.
        for (int i = 0; i < 60; i++)
        {
            _driver.Run(0.2f);
            // Whatever else asks for the balance finds the gift there already, or not yet.
            if (i % 3 == 0)
                _purse.SyncBalancesAsync(silent: true);
            // The purchase comes after 0.4 seconds, while the claim may still be unanswered: 300 +
            // 100 - 90 = 310.
            if (i == 1 && buys)
                bought = _purse.RequestSpendStarGemAsync(90, "Revive");
            // A line that was cut comes back after 21 rounds, or 4.2 seconds, and the queue has to
            // deliver the claim then.
            if (i == 20)
                _driver.Server.IsCut = false;
        }
        _driver.StepUntil(
            () => DurableOutboundQueue.SnapshotForUid(uid).Count == 0 && bought.IsCompleted,
            maxSeconds: 60
        );
        // Leaves time for late or doubled answers, which must not change the number any more.
        _driver.Run(5);
        int last = int.Parse(shown.Split(' ')[^1]);
        Assert.Equal(
            (shown, last, last),
            (string.Join(' ', _shown), _purse.StarGem, RewardSettlement.GetDisplayStarGem())
        );
        // Asks the server itself, since purse and display could agree with each other and still be
        // wrong.
        Assert.Equal(
            last,
            _driver
                .Ask(BackendClients.Wallet.GetBalancesAsync)
                .entries.Single(balance => balance.currency == "StarGem")
                .amount
        );
        Assert.True(_driver.Ask(_ => bought));
    }

    /// <summary>The server has counted it, and tells what there is before it says so.</summary>
    [Theory]
    [InlineData("slow")]
    [InlineData("lost")]
    public void What_was_spent_is_spent_once(string line)
    {
        ServerAuthorityData save = _driver.Find<SaveLoadDataManager>().Server;
        string uid = AuthRuntimeContext.Uid;
        _driver.Server.Troubled = ["gameWalletMutateCurrency", "walletSpendKey", "gameWalletSpendSatiety"];
        // The three are spent one after the other in the same game, each with an empty queue at
        // its start.
        foreach (
            Action spend in (Action[])
                [
                    () => _purse.TryModifyCurrencyLocalFirst("StarGem", -90, "x", null),
                    () => _purse.TrySpendKeyLocalFirst("golden_key", 1, "spend"),
                    () => _purse.TrySpendSatietyLocalFirstForRun(10, 0, "event_mode_entry", true, 0, 5),
                ]
        )
        {
            _driver.Server.DelaySeconds = line == "slow" ? 2 : 0;
            _driver.Server.LostAnswers = line == "lost" ? 1 : 0;
            // The save is changed at once, before anything is sent, so the balances read next are
            // already those that must stay.
            spend();
            (int, int, int) left = (save.starGem, save.goldenKey, save.satiety);
            Send(uid);
            // For a minute all three balances are fetched each second. An answer from before the
            // spending must not raise them, nor a repeated message lower them again.
            for (int i = 0; i < 60; i++)
            {
                _driver.Run(1);
                _purse.SyncBalancesAsync(silent: true);
                _purse.RefreshKeysFromCloudAsync(showLoading: false);
                _purse.RefreshSatietyFromCloudAsync(showLoading: false);
                Assert.Equal(left, (save.starGem, save.goldenKey, save.satiety));
            }
            Assert.Empty(DurableOutboundQueue.SnapshotForUid(uid));
        }
    }

    /// <summary>The purse was asked for just before, and that answer is the last to come.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_gets_back_what_he_has_spent(bool isDouble)
    {
        (_driver.Server.Troubled, _driver.Server.DelaySeconds) = (["walletGetBalances"], 2);
        // Sent while the balance is still 300 and held back for two seconds. The trouble is lifted
        // afterwards, so the spending is answered first.
        Task<bool> early = _purse.SyncBalancesAsync(silent: true);
        _driver.Run(0.1f);
        _driver.Server.Troubled = null;
        _driver.Server.DelaySeconds = 0;
        _driver.Server.IsDouble = isDouble;
        _purse.TryModifyCurrencyLocalFirst("StarGem", -90, "x", null);
        Send(AuthRuntimeContext.Uid);
        _driver.StepUntil(() => early.IsCompleted, maxSeconds: 5);
        _driver.Run(1);
        // 300 - 90 = 210 is the only number ever shown. If the late answer were taken as it is,
        // 300 would follow.
        Assert.Equal([210], _shown);
    }

    /// <summary>
    /// Two things were bought. The answer to the first is the last to come, and doesn't know of the other.
    /// </summary>
    [Fact]
    public void An_answer_that_was_overtaken_gives_nothing_back()
    {
        (_driver.Server.Troubled, _driver.Server.DelaySeconds) = (["gameWalletMutateCurrency"], 2);
        _purse.TryModifyCurrencyLocalFirst("StarGem", -10, "x", null);
        Send(AuthRuntimeContext.Uid);
        // Lets the first spending get on its way with its delay of two seconds before the delay is
        // taken away for the second.
        _driver.Run(0.5f);
        _driver.Server.DelaySeconds = 0;
        Assert.True(_driver.Ask(_ => _purse.RequestSpendStarGemAsync(90, "Revive")));
        _driver.Run(3);
        // First 300 - 10 = 290, then 290 - 90 = 200. The late answer knows only of the first
        // spending and would bring the 290 back.
        Assert.Equal([290, 200], _shown);
    }

    /// <summary>The board was closed before the answer came, and the message in the queue does the rest.</summary>
    [Fact]
    public void A_gift_of_the_day_that_nobody_waited_for_is_in_the_purse_too()
    {
        const string Season = "daily_2026_normal";
        string uid = AuthRuntimeContext.Uid;
        Assert.True(
            _driver.Ask(_ => DailyService.GetDailyGiftStatusAsync(Season, forceRefresh: false))
                is { canClaimToday: true }
        );
        Assert.True(_driver.Ask(_ => ClaimPendingOverlay.EnqueueDailyGiftClaim(uid, Season, 0)));
        // While the claim waits in the queue, the display stays as it was; the 20 gems come with
        // the answer.
        Assert.Equal(300, RewardSettlement.GetDisplayStarGem());
        // Nothing calls Send here: the queue has to deliver the claim by itself while the game
        // runs.
        _driver.StepUntil(() => _purse.StarGem == 320, maxSeconds: 10);
        Assert.True(DailyService.HasSessionClaimedToday(Season));
        Assert.Equal(1, _driver.Find<SaveLoadDataManager>().GetDailyGiftStateForSeason(Season)?.currentDay);
        Assert.True(
            _driver.Ask(_ => DailyService.GetDailyGiftStatusAsync(Season, forceRefresh: false))
                is { canClaimToday: false }
        );
    }

    /// <summary>At once, so that it is the claim that meets the trouble.</summary>
    static void Send(string uid) => DurableOutboundQueue.TryFlushAsync(uid);
}
