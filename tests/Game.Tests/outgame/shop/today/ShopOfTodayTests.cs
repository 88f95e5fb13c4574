/*
 * Runs a whole game against a test server to check the daily gems and tickets, the free draws and
 * the summon boards of the shop. The constructor gives each test a game of its own, signed in and
 * with its local data loaded, and Dispose ends it. The time of day comes from a wall clock that
 * tests push forward through _clock.Begin, while Run and StepUntil let the game itself go on. The
 * line is cut or slowed through _driver.Server. What the shop then believes is read from Shop, and
 * what the player owns from RewardSettlement.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class ShopOfTodayTests : IDisposable
{
    /// <summary>Four in the morning in Korea. The gems are renewed at five.</summary>
    static readonly DateTimeOffset _four = new(2026, 3, 1, 19, 0, 0, TimeSpan.Zero);

    readonly WallClock _clock = new(_four);
    readonly GameDriver _driver;

    public ShopOfTodayTests()
    {
        _driver = GameDriver.Start("ground", wallClock: _clock);
        // The game is started with the clock, so the clock can only learn of the game afterwards.
        _clock.Game = _driver.Game;
        _driver.SignIn();
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
    }

    ShopManager Shop => _driver.Find<ShopManager>();
    /// <summary>
    /// Both amounts are read from the rules, so the sums below still hold when somebody changes a
    /// gift.
    /// </summary>
    static int FirstGems => UserCurrencyManager.Rules.newAccount["StarGem"];
    static int Gift => UserCurrencyManager.Rules.dailyStarGems;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Gems_taken_today_stay_taken_whatever_an_older_look_says()
    {
        Wait(Shop.Initialize());
        Assert.Equal((true, 0.0), (Shop.DailyStarGemCanClaim, Shop.DailyStarGemRemainingSeconds));
        // The look is asked before the gems are taken and answered after a second. At half a
        // second they are taken, so the answer that arrives during the fifty checks still calls
        // them free. It must not undo the claim.
        _driver.Server.DelaySeconds = 1;
        Shop.RefreshDailyStarGemStatusAsync().Watch("a look");
        _driver.Run(0.5f);
        TakeGems();
        for (int look = 0; look < 50; look++)
        {
            _driver.Run(0.1f);
            Assert.False(Shop.DailyStarGemCanClaim);
        }
        // Taken shortly after four and renewed at five: 3600 seconds, less the few that the test
        // has run.
        Assert.InRange(Shop.DailyStarGemRemainingSeconds, 3500, 3600);
    }

    [Fact]
    public void Gems_taken_today_are_paid_when_the_server_hears_of_it()
    {
        Wait(Shop.Initialize());
        TakeGems();
        // TakeGems only puts the claim into the queue. The gems are paid once the queue is sent,
        // and five seconds are left for that.
        Send();
        _driver.Run(5);
        Assert.Equal((false, FirstGems + Gift), (Shop.DailyStarGemCanClaim, RewardSettlement.GetDisplayStarGem()));
    }

    [Fact]
    public void The_next_day_comes_by_itself_though_the_line_was_cut()
    {
        Wait(Shop.Initialize());
        TakeGems();
        Send();
        _driver.Run(5);
        // The line is cut before the clock passes five, so the shop can't hear of the new day at
        // first. It must not guess that there are new gems. Once the line is back nobody calls the
        // shop, and it has to ask again by itself.
        _driver.Server.IsCut = true;
        _clock.Begin += TimeSpan.FromHours(1);
        _driver.Run(8);
        Assert.False(Shop.DailyStarGemCanClaim);
        _driver.Server.IsCut = false;
        _driver.StepUntil(() => Shop.DailyStarGemCanClaim, maxSeconds: 30);
    }

    /// <summary>He has taken them on a train, and is back on the next day or after a weekend.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(50)]
    public void Gifts_that_were_taken_without_a_line_leave_those_of_a_later_day(int hours)
    {
        Wait(Shop.Initialize());
        _driver.Server.IsCut = true;
        Take();
        // Two hours lead from four to six, past one renewal. Fifty lead to six o'clock two days
        // later, past three.
        _clock.Begin += TimeSpan.FromHours(hours);
        _driver.Server.IsCut = false;
        _driver.StepUntil(() => Shop.Gems.CanClaim && Shop.Tickets.CanClaim, maxSeconds: 60);
        Take();
        // An empty queue means that the claims of both rounds have been dealt with, the old ones
        // too.
        _driver.StepUntil(static () => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0, 60);
        _driver.Run(2);
        // The sum covers both rounds. Had the claim made without a line been lost, or been booked
        // on the later day, it would be smaller.
        Assert.Equal(FirstGems + 4 * Gift, RewardSettlement.GetDisplayStarGem());

        void Take()
        {
            foreach (ICounterGift gift in (ReadOnlySpan<ICounterGift>)[Shop.Gems, Shop.Tickets])
            {
                // The task is watched and not waited for, so Take also returns when the server
                // can't be reached.
                gift.Give().Watch("taking a gift");
                _driver.Run(3);
            }
        }
    }

    /// <summary>The server has answered just before five, and has had new ones since.</summary>
    /// <param name="isClaim">Otherwise he has taken them before, and only looks.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void An_answer_from_the_last_day_hides_no_gift_of_the_new_one(bool isClaim)
    {
        Wait(Shop.Initialize());
        // For a mere look the tickets must be gone already. Only then does the old answer say
        // something that would hide the new ones.
        if (!isClaim)
            Wait(Shop.Tickets.Give());
        // After an hour at once the game reads everything anew. That must be over before the day ends.
        DateTimeOffset five = _four.AddHours(1);
        // Begin is moved by what is missing, because the game has already run for a while. At
        // 4:00:02 that is 59 minutes and 38 seconds, which leads to 4:59:40.
        _clock.Begin += five.AddSeconds(-20) - _clock.GetUtcNow();
        _driver.StepUntil(() => _clock.GetUtcNow() > five.AddSeconds(-1), maxSeconds: 30);
        _driver.Server.Troubled = isClaim
            ? ["gameSweepTicketClaimPackageDailySupply"]
            : ["gameSweepTicketGetDailyEconomyStatus"];
        // Asked in the last second before five and answered three seconds later, the answer
        // arrives on the new day.
        _driver.Server.DelaySeconds = 3;
        (isClaim ? Shop.Tickets.Give() : Shop.Tickets.Read()).Watch("the last second");
        // Half a second more than the delay, so the old answer has come in before the shop is
        // expected to show new tickets.
        _driver.Run(3.5f);
        _driver.Server.DelaySeconds = 0;
        _driver.StepUntil(() => Shop.Tickets.CanClaim, maxSeconds: 30);
    }

    [Fact]
    public void Gems_can_be_asked_of_the_server_itself()
    {
        Wait(Shop.Initialize());
        // No claim is put into the queue here. The answer itself names the amount, and the total
        // is right without another step.
        Assert.Equal(Gift, _driver.Ask(_ => Shop.ClaimDailyStarGemAsync()).starGemAmount);
        Assert.Equal((false, FirstGems + Gift), (Shop.DailyStarGemCanClaim, RewardSettlement.GetDisplayStarGem()));
    }

    [Fact]
    public void The_shop_knows_the_free_draws_of_today()
    {
        Wait(Shop.Initialize());
        Assert.Equal((true, 3), (Shop.FreeGachaStatusFetched, Shop.FreeGachaOpensRemainingToday));
    }

    [Fact]
    public void What_is_left_after_a_free_box_is_asked_for_until_there_is_an_answer()
    {
        Wait(Shop.Initialize());
        _driver.Server.IsCut = true;
        Shop.MarkFreeGachaStatusDirty();
        // Without a line the refresh still ends, but the mark set before it stays. That mark makes
        // the shop ask again later.
        Wait(Shop.RefreshFreeGachaStatusAsync());
        Assert.False(Shop.FreeGachaStatusFetched);
        _driver.Server.IsCut = false;
        _driver.StepUntil(() => Shop.FreeGachaStatusFetched, maxSeconds: 30);
    }

    [Fact]
    public void A_screen_that_fails_keeps_nothing_of_the_last_account()
    {
        Wait(Shop.Initialize());
        // The screen throws while the shop is being cleared. The call must return all the same
        // with all three states forgotten, or the next account would see them.
        Shop.OnShopDataRefreshed += static () => throw new InvalidOperationException("A screen is no shop.");
        ShopManager.ClearAccountScopedCache();
        Assert.Equal(
            (false, false, false),
            (Shop.DailyStarGemStatusFetched, Shop.FreeGachaStatusFetched, Shop.DimensionSummonFetched)
        );
        // The error has to end up in the log and not at the caller. It was expected, so it is
        // removed again.
        Assert.NotEmpty(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Boards_are_read_once_more_however_many_insist()
    {
        // The delay keeps the first read under way while three more are demanded. They share one
        // further read, which makes two and not four, and the first task ends only after it.
        _driver.Server.DelaySeconds = 0.2;
        int asked = 0;
        Shop.OnDimensionSummonConfigChanged += () => asked++;
        Task first = Shop.RefreshDimensionSummonConfigAsync(forceRefresh: false);
        for (int i = 0; i < 3; i++)
            Shop.RefreshDimensionSummonConfigAsync(forceRefresh: true).Watch("a look");
        Wait(first);
        Assert.Equal((2, 1), (asked, Shop.DimensionBanners.Count));
        // Without a line it is tried three times, and what was known stays.
        _driver.Server.IsCut = true;
        Wait(Shop.RefreshDimensionSummonConfigAsync(forceRefresh: true));
        Assert.Equal((2, 1), (asked, Shop.DimensionBanners.Count));
    }

    [Fact]
    public void A_board_says_what_the_next_draw_costs_and_when_it_goes()
    {
        Wait(Shop.RefreshDimensionSummonConfigAsync(forceRefresh: false));
        DimensionBannerData board = Assert.Single(Shop.DimensionBanners);
        // The price stops rising: round 20 costs 5, as round 8 does. Of the nine places, counted
        // from 0, the special one is 4, in the middle.
        Assert.Equal(
            (1, 5, 5, 9, 4, false),
            (
                board.GetCostForRound(0),
                board.GetCostForRound(8),
                board.GetCostForRound(20),
                board.Pool.Count,
                board.SpecialPoolIndex,
                board.IsExpired()
            )
        );
        // A board without prices costs 0. EndUtc counts seconds, and 0 stands for a board that has
        // no end, not for one that ended long ago.
        Assert.Equal(
            (0, true, false),
            (
                new DimensionBannerData().GetCostForRound(1),
                new DimensionBannerData { EndUtc = _clock.Begin.ToUnixTimeSeconds() - 1 }.IsExpired(),
                new DimensionBannerData { EndUtc = 0 }.IsExpired()
            )
        );
        Shop.ApplyDimensionSummonProgress(board.Id, [4, 2]);
        Assert.Equal((2, 0), (Shop.GetDrawnCount(board.Id), Shop.GetDrawnCount(null)));
    }

    /// <summary>
    /// Takes the gems as a player does without waiting for the server. The claim is queued under
    /// the key of today, and only when the queue has accepted it is the shop told to show them as
    /// taken.
    /// </summary>
    void TakeGems()
    {
        Assert.True(
            _driver.Ask(_ =>
                ClaimPendingOverlay.EnqueueMembershipStarGemClaim(
                    AuthRuntimeContext.Uid,
                    ShopManager.GetDailyStarGemClaimDateKey(),
                    Gift,
                    1
                )
            )
        );
        Shop.MarkDailyStarGemClaimedOptimistic();
    }

    /// <summary>
    /// Only starts the sending. The caller has to run the game until it is done.
    /// </summary>
    static void Send() => DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid).Watch("sending");

    /// <summary>
    /// Steps the game until the task has ended, at most ten seconds. A task that ended with an
    /// error counts as ended too.
    /// </summary>
    void Wait(Task task) => _driver.StepUntil(() => task.IsCompleted, maxSeconds: 10);
}
