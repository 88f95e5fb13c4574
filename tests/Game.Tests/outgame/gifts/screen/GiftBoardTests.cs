/*
 * Follows a daily gift from the press on a lantern to the gems in the purse, with a good line and
 * with a bad one. Most tests use the driver that the constructor signs in, open the board with
 * OpenAtArrival or OpenByHand, make the server slow, deaf or unwilling, and step until popups,
 * purse and queue stand as they should. A claim may be settled by the direct call or by
 * DurableOutboundQueue, and the purse must grow by one gift whichever comes first. Tests that need
 * an exact hour start a driver of their own, with a clock set shortly before midnight in Korea.
 */
using System.Numerics;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;
using static DailyService;

/// <summary>The board with a gift for each day, for a new player on the real server.</summary>
public sealed class GiftBoardTests : IDisposable
{
    const string Usual = DailyAttendanceSeasonIds.Normal,
        Claim = "dailyClaimReward";

    /// <summary>
    /// Adding to its Begin moves the date without stepping the game, which is how a test reaches
    /// the next day at once.
    /// </summary>
    readonly WallClock _clock = new();
    readonly GameDriver _driver;
    /// <summary>
    /// The purse as it must be after the first usual gift. Tests compare with it exactly, so a gift
    /// that is paid twice fails as surely as one that is missing.
    /// </summary>
    readonly int _gemsWithGift;

    /// <summary>
    /// The test framework builds a new instance for each test case, so each begins with a new
    /// player who has taken nothing.
    /// </summary>
    public GiftBoardTests()
    {
        _driver = GameDriver.Start("ground", language: "en", wallClock: _clock);
        // The driver needs the clock to start and the clock needs the driver's game, so the second
        // link can only be made here.
        _clock.Game = _driver.Game;
        _driver.SignInWithPurse();
        // Gems is read from the signed-in player's purse, so this has to come after the sign-in
        // and before any claim.
        _gemsWithGift = Gems + _driver.Content.Get<AttendanceSeason>(Usual).days[0].count;
    }

    static DailyGiftPopup Board => Popups.Get<DailyGiftPopup>();
    static bool IsDudiOpen => Board.IsOpen && Board.Controller.boundSeasonId == DailyAttendanceSeasonIds.DudiWelcome;
    static RewardPopup Reward => Popups.Get<RewardPopup>();
    int Gems => _driver.Find<UserCurrencyManager>().StarGem;
    /// <summary>
    /// Counts what the server was asked, which shows whether callers have shared one request.
    /// </summary>
    int StatusCalls => _driver.Server.Calls.Count(static call => call.Function == "dailyGetStatus");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void What_comes_tomorrow_can_be_read_and_not_taken()
    {
        OpenAtArrival();
        // The days count from zero, so index 1 is the second day.
        int tomorrow = _driver.Content.Get<AttendanceSeason>(Usual).days[1].count;
        Assert.Equal($"Day 1! This one is yours.\nTomorrow: <sprite=icons/star-seed> {tomorrow}", Board.words.Value);
        // The press goes to the slot itself and not to its claimButton, and brings the description
        // of the item.
        _driver.Click(Board.daySlots.ElementAt(1));
        _driver.Run(0.4f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Assert.Equal((true, (int)ItemIDType.StarSeed), (about.IsOpen, about.CurrentItem?.itemID));
    }

    /// <summary>On each day of two weeks, in every language.</summary>
    [Fact]
    public void Zeriz_has_other_words_each_day_and_they_fit()
    {
        const int Days = 14;
        OpenAtArrival();
        DailyGiftSlot tomorrow = Board.daySlots.ElementAt(1);
        List<string> wrong = [];
        foreach (GameLanguage language in _driver.Content.All<GameLanguage>().Where(static one => one.isComplete))
        {
            // The language is changed under the open board, and Tell below writes the words anew
            // in it.
            Game.Of<Texts>().Language = language.Name;
            string before = "";
            for (int day = 1; day <= Days; day++)
            {
                // Tell only writes the words for the given day, so two weeks can be read without a
                // claim or a change of date.
                Board.Tell(Board.daySlots.First(), tomorrow, day, end: null);
                Text words = Board.words;
                Vector2 room = words.Object.Get<Box>().Size,
                    size = words.SizeIn(room);
                // One unit of height is allowed for rounding. Text that fits only because it was
                // shortened, or because a word was broken, counts as too long as well.
                bool isLong = size.Y > room.Y + 1 || words.IsShortened || words.BreaksWord;
                // The day's number is taken out first, otherwise the same sentence with 3 and with
                // 4 in it would pass as two different ones. Only neighbouring days are compared,
                // so words may come back later.
                if (isLong || words.Value.Replace($"{day}", "", StringComparison.Ordinal) == before)
                    wrong.Add($"{language.Name}: {words.Value}");
                before = words.Value.Replace($"{day}", "", StringComparison.Ordinal);
            }
        }
        // Failures are gathered, so one run names each language and sentence that needs work.
        Assert.Empty(wrong);
    }

    /// <summary>The lantern waits also when the answer was there sooner.</summary>
    [Fact]
    public void A_lantern_burns_half_a_second_after_the_press()
    {
        OpenAtArrival();
        DailyGiftSlot first = Board.daySlots.First();
        _driver.Click(first.claimButton);
        // Right after the press the slot counts as claimed, while its light is still off.
        Assert.Equal((true, false), (first.IsClaimed(), first.completeObject.IsOn));
        // Just past the half second, and still before the board closes.
        _driver.Run(0.6f);
        Assert.Equal((true, true), (Board.IsOpen, first.completeObject.IsOn));
    }

    /// <param name="isQuick">He presses the gold button, and not the lantern.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_gift_is_taken_shown_and_followed_by_Dudi(bool isQuick)
    {
        OpenAtArrival();
        _driver.Click(isQuick ? Board.skipButton : Board.daySlots.First().claimButton);
        _driver.StepUntil(() => Reward.IsOpen, 4);
        Assert.False(Board.IsOpen);
        // Spaces around the id and capitals in it must not matter, or the same season could be
        // taken for another.
        Assert.True(HasSessionClaimedToday(" " + Usual.ToUpperInvariant()));
        // The direct answer has also removed the message from the queue. One that stayed would be
        // sent again.
        Assert.Empty(DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid));
        _driver.StepUntil(() => Gems == _gemsWithGift, 4);
        // The gems have come, but his board waits until the reward has been confirmed.
        Assert.False(IsDudiOpen);
        _driver.Run(0.5f);
        _driver.Click(Reward.confirmButton);
        _driver.StepUntil(() => IsDudiOpen, 4);
        _driver.Run(0.5f);
        // His season fills only the first of the two rows of lanterns.
        Assert.Equal((true, false), (Board.weeks[0].IsActive, Board.weeks[1].IsActive));
        // A third way to take a gift, besides the lantern and the gold button.
        _driver.Click(Board.today);
        int his = _driver.Content.Get<AttendanceSeason>(DailyAttendanceSeasonIds.DudiWelcome).days[0].count;
        // Both gifts together, so the second claim must add to the first and not replace it.
        _driver.StepUntil(() => Reward.IsOpen && Gems == _gemsWithGift + his, 5);
        Assert.False(IsDudiOpen);
    }

    /// <summary>Also the lanterns above the quests, behind the board.</summary>
    [Fact]
    public void At_midnight_the_next_gift_is_offered_to_whoever_has_the_board_open()
    {
        DailyQuestPopupUI quests = _driver.OpenPopup<DailyQuestPopupUI>();
        // This lantern belongs to the quests' own row and not to the board, so it has to notice
        // the new day by itself.
        DailyGiftSlot second = quests.Object.GetInChildren<GiftWeek>(alsoInactive: true).slots[1];
        OpenByHand();
        _driver.Click(Board.skipButton);
        _driver.StepUntil(() => Gems == _gemsWithGift && Reward.IsOpen, 5);
        Reward.Close();
        _driver.Run(1);
        OpenByHand();
        // With today's gift taken, the gold button only closes the board, and tomorrow's lantern
        // can't be pressed.
        Assert.Equal(("Close", false), (Board.skipText.Value, second.claimButton.isPressable));
        // A whole day passes on the calendar and only two seconds in the game. Neither popup is
        // opened again, so both must notice the change while they stand open.
        _clock.Begin += TimeSpan.FromDays(1);
        _driver.Run(2);
        Assert.Equal(("Claim", true), (Board.skipText.Value, second.claimButton.isPressable));
    }

    /// <param name="slowSeconds">Until the board has gone, or longer than anybody waits for an answer.</param>
    [Theory]
    [InlineData(LineState.Cut, 0)]
    [InlineData(LineState.Slow, 3)]
    [InlineData(LineState.Slow, 30)]
    [InlineData(LineState.Lost, 0)]
    public void Without_an_answer_in_time_the_queue_settles_it(LineState line, double slowSeconds)
    {
        OpenByHand();
        _driver.Server.Troubled = [Claim];
        _driver.Server.Behave(line, slowSeconds, lost: 2);
        _driver.Click(Board.daySlots.First().claimButton);
        // The board closes without waiting for the answer, however the line behaves.
        _driver.StepUntil(() => !Board.IsOpen, 3);
        _driver.Run(1);
        // Nobody has confirmed the gift yet, so no reward may be shown.
        Assert.False(Reward.IsOpen);
        // Opened again, the lantern burns: a second tap would bring nothing.
        OpenByHand();
        Assert.Equal((true, "Close"), (Board.daySlots.First().completeObject.IsOn, Board.skipText.Value));
        _driver.Run(12);
        // The line is mended before the queue is told to send, so that this attempt can succeed.
        _driver.Server.IsCut = false;
        _driver.Server.DelaySeconds = 0;
        DurableOutboundQueue
            .TryFlushAsync(AuthRuntimeContext.Uid, TestContext.Current.CancellationToken)
            .Watch("sending claims");
        // The claim may have reached the server both directly and through the queue, and it must
        // still be paid once.
        _driver.StepUntil(() => ServerView.KnowsAll && Gems == _gemsWithGift, 60);
    }

    /// <summary>The board was closed before the answer came, and the message in the queue does the rest.</summary>
    [Fact]
    public void A_gift_that_nobody_waited_for_is_in_the_purse_too()
    {
        // Makes sure that the gift can be had, so the gems below can't come from an earlier claim.
        Assert.True(_driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)).canClaimToday);
        int before = Gems;
        // Puts the claim straight into the queue, without board or direct call. The 0 is the index
        // of the first day.
        Assert.True(
            _driver.Ask(static _ => ClaimPendingOverlay.EnqueueDailyGiftClaim(AuthRuntimeContext.Uid, Usual, 0))
        );
        // A queued claim isn't shown as gems in advance. They appear only when the server has
        // paid.
        Assert.Equal(before, RewardSettlement.GetDisplayStarGem());
        // Nothing here tells the queue to send. It has to do so by itself.
        _driver.StepUntil(() => Gems == _gemsWithGift, 10);
        Assert.True(HasSessionClaimedToday(Usual));
        // With the gift at index 0 taken, the saved day is 1, the index of the next one.
        Assert.Equal(1, _driver.Find<SaveLoadDataManager>().GetDailyGiftStateForSeason(Usual)?.currentDay);
        Assert.False(_driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)).canClaimToday);
    }

    /// <summary>Also when the server doesn't even tell how things stand.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_refused_gift_stays_where_it_was(bool isStatusRefused)
    {
        OpenByHand();
        DailyGiftSlot first = Board.daySlots.First();
        // With the status refused too, the game can't ask whether the gift is still there and must
        // put it back all the same.
        _driver.Server.Troubled = isStatusRefused ? [Claim, "dailyGetStatus"] : [Claim];
        _driver.Server.IsRefusing = true;
        _driver.Click(first.claimButton);
        // Longer than a lantern needs to burn and its board to close.
        _driver.Run(2.5f);
        Assert.True(Board.IsOpen);
        Assert.False(first.IsClaimed());
        Assert.False(first.completeObject.IsOn);
        Assert.False(Reward.IsOpen);
        // A refusal is an answer. Were the message left in the queue, the gift could be claimed
        // later behind the player's back.
        Assert.Empty(DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid));
        _driver.Server.IsRefusing = false;
        // The same lantern must work again, without the board being opened anew.
        _driver.Click(first.claimButton);
        _driver.StepUntil(() => Reward.IsOpen && Gems == _gemsWithGift, 5);
    }

    /// <summary>Another device sends the same key, and a request that was made by hand may have any.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_gift_that_was_taken_elsewhere_isnt_paid_again(bool isSameKey)
    {
        OpenByHand();
        // By now the answer that filled the board is too old to be used.
        _driver.Run(61);
        DailyGiftSlot first = Board.daySlots.First();
        // Claims past the game's own code, so this device knows nothing of it. With the built key
        // the server sees what looks like a repetition of this device's own claim, with the other
        // key a different claim for the same gift.
        _driver.Ask(_ =>
            BackendClients.Daily.ClaimRewardAsync(
                new()
                {
                    seasonId = Usual,
                    idempotencyKey = isSameKey
                        ? ClaimPendingOverlay.BuildDailyGiftIdempotencyKey(Usual, 0)
                        : "elsewhere",
                },
                CancellationToken.None
            )
        );
        _driver.Click(first.claimButton);
        // The gems of the other device's claim must show here, and the claim from this board may
        // add nothing to them.
        _driver.StepUntil(() => !Board.IsOpen && Gems == _gemsWithGift, 4);
        _driver.Run(1);
        // The board closes without a reward, since this press has brought nothing.
        Assert.Equal((false, true), (Reward.IsOpen, ServerView.KnowsAll));
    }

    /// <summary>The lantern burns for one and a half seconds, and the board closes only then.</summary>
    [Fact]
    public void With_an_answer_after_a_second_the_reward_is_seen()
    {
        OpenByHand();
        // Shorter than the lantern burns, so the answer is there when the board closes.
        _driver.Server.DelaySeconds = 1;
        _driver.Click(Board.daySlots.First().claimButton);
        _driver.StepUntil(() => Reward.IsOpen, 4);
    }

    /// <summary>The queue asks, too, and has its own answer.</summary>
    [Fact]
    public void With_one_of_two_answers_lost_the_reward_is_seen_and_nothing_else_promised()
    {
        OpenByHand();
        _driver.Server.Troubled = [Claim];
        _driver.Server.Behave(LineState.Lost);
        _driver.Click(Board.daySlots.First().claimButton);
        _driver.StepUntil(() => Reward.IsOpen, 4);
        // Looks every half second for fifteen seconds, so a message that comes and goes again is
        // noticed too.
        for (int i = 0; i < 30; i++)
        {
            _driver.Run(0.5f);
            Assert.Equal("", _driver.Message);
        }
    }

    /// <summary>The queue has sent the claim before the server says how things stand.</summary>
    [Fact]
    public void A_claim_that_the_queue_has_sent_isnt_taken_for_one_of_another_device()
    {
        _driver.Server.Troubled = ["dailyGetStatus"];
        // Three seconds in which the queue can send its claim while the direct way still waits for
        // the status.
        _driver.Server.DelaySeconds = 3;
        // The status says that today's gift is gone, as it would after the queue's claim. Taken
        // alone, that looks just like a claim from another device.
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["dailyGetStatus"] = """{"ok":true,"data":{"ok":true,"canClaimToday":false}}""",
        };
        Assert.Equal(
            GiftClaim.Result.Taken,
            _driver.Ask(static _ => new GiftClaim(Usual, 0, ItemIDType.StarGem).Ask()).Result
        );
    }

    [Fact]
    public void Without_a_line_the_board_says_so()
    {
        _driver.Server.IsCut = true;
        _driver.Find<PopupCanvasManager>().OpenZerizDailyGiftForReview();
        _driver.StepUntil(() => _driver.Message.Length > 0, 60);
        Assert.False(Board.IsOpen);
    }

    [Fact]
    public void Two_who_ask_at_once_share_one_call_and_have_an_answer_each()
    {
        (DailyGiftStatus? one, DailyGiftStatus? two) = _driver.Ask(async _ =>
        {
            // Both are started before either is awaited, so the second finds the first under way.
            // The two spellings must lead to the same season, or there would be two calls.
            Task<DailyGiftStatus?> first = GetDailyGiftStatusAsync(" default ", forceRefresh: false),
                second = GetDailyGiftStatusAsync(Usual, forceRefresh: false);
            return (await first, await second);
        });
        Assert.Equal(1, StatusCalls);
        Assert.True(one is { canClaimToday: true, seasonRewards.Count: 14 });
        // Each caller may change its answer without touching that of the other.
        Assert.NotSame(one, two);
    }

    [Fact]
    public void An_answer_from_before_a_claim_offers_the_gift_no_second_time()
    {
        _driver.Server.Troubled = ["dailyGetStatus"];
        _driver.Server.DelaySeconds = 2;
        // This question leaves before the claim and its answer comes after it, so it may still
        // describe the gift as free.
        Task<DailyGiftStatus?> late = GetDailyGiftStatusAsync(Usual, forceRefresh: true);
        // Gives the question time to leave before the claim is made.
        _driver.Run(0.1f);
        Assert.True(_driver.Ask(static _ => ClaimDailyRewardAsync(Usual, 0, null)).ok);
        _driver.StepUntil(() => late.IsCompleted, 5);
        _driver.Server.DelaySeconds = 0;
        // Without forceRefresh a kept answer may serve, so this would be true if the late one had
        // replaced what the claim has taught the game.
        Assert.False(_driver.Ask(_ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)).canClaimToday);
    }

    [Fact]
    public void After_a_failure_the_next_one_asks_again()
    {
        _driver.Server.IsCut = true;
        // A failure gives null and must not be kept as an answer, or the next question would get
        // null as well.
        Assert.Null(_driver.Ask(_ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)));
        _driver.Server.IsCut = false;
        Assert.NotNull(_driver.Ask(_ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)));
    }

    /// <summary>In Korea, where the days begin.</summary>
    [Fact]
    public void After_midnight_no_answer_of_yesterday_serves()
    {
        // Korea is nine hours ahead of UTC, so this is half a minute before midnight there. The 35
        // seconds below end five seconds into the new day.
        var clock = new WallClock(new(2026, 3, 2, 14, 59, 30, TimeSpan.Zero));
        using GameDriver driver = GameDriver.Start("ground", wallClock: clock);
        clock.Game = driver.Game;
        driver.SignIn();
        Assert.True(driver.Ask(static _ => ClaimDailyRewardAsync(Usual, 0, null)).ok);
        Assert.False(MayTake());
        driver.Run(35);
        Assert.True(MayTake());

        // It doesn't force a new question, so an answer kept from yesterday would be used if
        // nothing ruled it out.
        bool MayTake() => driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)).canClaimToday;
    }

    [Fact]
    public void A_gift_that_was_taken_without_a_line_leaves_that_of_the_next_day()
    {
        DateTimeOffset midnight = new(2026, 3, 2, 15, 0, 0, TimeSpan.Zero);
        // Three minutes leave room for the claim to be given up while it is still the old day.
        var clock = new WallClock(midnight.AddMinutes(-3));
        using GameDriver driver = GameDriver.Start("ground", wallClock: clock);
        clock.Game = driver.Game;
        driver.SignInWithPurse();
        Assert.True(driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)).canClaimToday);
        driver.Server.Troubled = [Claim];
        // No claim gets through until this is set back, neither the direct one nor those of the
        // queue.
        driver.Server.LostRequests = int.MaxValue;
        Assert.Equal(GiftClaim.Result.Unanswered, Take(0));
        driver.StepUntil(() => clock.GetUtcNow() > midnight.AddSeconds(5), 300);
        // It isn't offered again.
        Assert.False(IsOffered());
        driver.Server.LostRequests = 0;
        DurableOutboundQueue
            .TryFlushAsync(AuthRuntimeContext.Uid, TestContext.Current.CancellationToken)
            .Watch("sending claims");
        // An empty queue means that the old claim has been settled, and only then can the new day
        // be judged.
        driver.StepUntil(static () => DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0, 60);
        Assert.True(IsOffered());
        // Index 1 is the second gift: the late claim was counted for the first and hasn't used up
        // the new day.
        Assert.Equal(GiftClaim.Result.Taken, Take(1));

        // True means that the board has really opened, so this is more than a question.
        bool IsOffered() =>
            Board.Controller.OpenFromPreloadedStatus(
                driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: false))
            );

        // Claims without a lantern, and gives the result that the board would have to act on.
        GiftClaim.Result Take(int day) => driver.Ask(_ => new GiftClaim(Usual, day, ItemIDType.StarGem).Ask()).Result;
    }

    /// <summary>The server was asked in the last second of the day, and the way back took two.</summary>
    [Theory]
    [InlineData(ClaimWay.Board)]
    [InlineData(ClaimWay.Queue)]
    [InlineData(ClaimWay.TakenElsewhere)]
    public void A_gift_that_is_answered_after_midnight_isnt_that_of_the_new_day(ClaimWay way)
    {
        DateTimeOffset midnight = new(2026, 3, 2, 15, 0, 0, TimeSpan.Zero);
        var clock = new WallClock(midnight.AddSeconds(-30));
        using GameDriver driver = GameDriver.Start("ground", wallClock: clock);
        clock.Game = driver.Game;
        driver.SignIn();
        // This answer is about 29 seconds old when the claim starts and can still be used, so the
        // claim needn't ask again and is itself what crosses midnight.
        Assert.True(driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)).canClaimToday);
        if (way == ClaimWay.TakenElsewhere)
            driver.Ask(static ct =>
                BackendClients.Daily.ClaimRewardAsync(new() { seasonId = Usual, idempotencyKey = "elsewhere" }, ct)
            );
        // From a second before midnight, a delay of two seconds brings the answer about a second
        // after it.
        driver.StepUntil(() => clock.GetUtcNow() > midnight.AddSeconds(-1), 30);
        driver.Server.Troubled = [Claim];
        driver.Server.DelaySeconds = 2;
        if (way == ClaimWay.Queue)
        {
            string uid = AuthRuntimeContext.Uid;
            Assert.True(driver.Ask(_ => ClaimPendingOverlay.EnqueueDailyGiftClaim(uid, Usual, 0)));
            DurableOutboundQueue.TryFlushAsync(uid, TestContext.Current.CancellationToken).Watch("sending claims");
            // The message leaves the queue only when it is settled, so the answer has come by
            // then.
            driver.StepUntil(() => DurableOutboundQueue.SnapshotForUid(uid).Count == 0, 5);
        }
        else
            Assert.Equal(
                way == ClaimWay.Board ? GiftClaim.Result.Taken : GiftClaim.Result.AlreadyTaken,
                driver.Ask(static _ => new GiftClaim(Usual, 0, ItemIDType.StarGem).Ask()).Result
            );
        // The claim belongs to the day on which it was asked for. Noted for today, it would hide
        // the gift of the new day.
        Assert.Equal((true, false), (clock.GetUtcNow() > midnight, HasSessionClaimedToday(Usual)));
    }

    /// <summary>He took it in the last second of the day, and the game first asked how things stand.</summary>
    [Fact]
    public void A_gift_that_is_asked_for_after_midnight_leaves_that_of_the_new_day()
    {
        DateTimeOffset midnight = new(2026, 3, 2, 15, 0, 0, TimeSpan.Zero);
        var clock = new WallClock(midnight.AddSeconds(-1));
        using GameDriver driver = GameDriver.Start("ground", wallClock: clock);
        clock.Game = driver.Game;
        driver.SignIn();
        // Sets the clock to a tenth of a second before midnight, however long the sign-in took. If
        // it reads three seconds past, Begin moves back by 3.1 seconds.
        clock.Begin += midnight.AddSeconds(-0.1) - clock.GetUtcNow();
        driver.Server.Troubled = ["dailyGetStatus"];
        // Twice the time that is left of the day, so the claim itself can only go out after
        // midnight.
        driver.Server.DelaySeconds = 0.2;
        Assert.Equal(
            GiftClaim.Result.Taken,
            driver.Ask(static _ => new GiftClaim(Usual, 0, ItemIDType.StarGem).Ask()).Result
        );
        // Asks the server anew: the claim was counted for the old day, and today's gift is still
        // there.
        Assert.True(driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: true)).canClaimToday);
    }

    /// <summary>The gift of the old day was taken already.</summary>
    [Fact]
    public void Who_asks_in_the_last_second_of_the_day_hears_of_the_new_one()
    {
        DateTimeOffset midnight = new(2026, 3, 2, 15, 0, 0, TimeSpan.Zero);
        var clock = new WallClock(midnight.AddSeconds(-30));
        using GameDriver driver = GameDriver.Start("ground", wallClock: clock);
        clock.Game = driver.Game;
        driver.SignIn();
        // With the old day's gift gone, a true below can only speak of the new day.
        Assert.True(driver.Ask(static _ => ClaimDailyRewardAsync(Usual, 0, null)).ok);
        driver.StepUntil(() => clock.GetUtcNow() > midnight.AddSeconds(-1), 30);
        driver.Server.Troubled = ["dailyGetStatus"];
        // The question leaves before midnight and is answered after it. An answer for the old day
        // would say false.
        driver.Server.DelaySeconds = 2;
        Assert.True(driver.Ask(static _ => GetDailyGiftStatusAsync(Usual, forceRefresh: false)).canClaimToday);
        // Makes sure that midnight has really passed, without which the test would show nothing.
        Assert.True(clock.GetUtcNow() > midnight);
    }

    /// <summary>His lantern has burnt, and the board closed without a reward.</summary>
    [Fact]
    public void Who_waits_for_a_gift_in_vain_reads_that_it_will_come()
    {
        OpenByHand();
        _driver.Server.Troubled = [Claim];
        // Longer than the twelve seconds allowed below, so the message can't be the work of a late
        // answer.
        _driver.Server.DelaySeconds = 30;
        _driver.Click(Board.daySlots.First().claimButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, 12);
        Assert.Equal(Game.Of<Texts>().Get("gift.on_its_way"), _driver.Message);
    }

    /// <summary>
    /// The server may give an item by its name or by its number, and both must lead to the right
    /// picture and count.
    /// </summary>
    [Theory]
    [InlineData("PassExp", ItemIDType.PassExp)]
    [InlineData("2049", ItemIDType.MoonEnergy)]
    public void A_lantern_shows_whatever_a_season_may_give(string type, ItemIDType item)
    {
        var status = new DailyGiftStatus
        {
            seasonId = Usual,
            canClaimToday = true,
            seasonRewards = [new() { [type] = 30 }],
        };
        Assert.True(Board.Controller.OpenFromPreloadedStatus(status));
        DailyGiftSlot first = Board.daySlots.First();
        Assert.Equal(((int)item, 30), (first.Reward?.itemID, first.rewardAmount));
    }

    /// <param name="newcomerDays">0 for a season that begins anew after its last gift.</param>
    [Theory]
    [InlineData(0, "\nTomorrow: <sprite=icons/gem> 5")]
    [InlineData(30, "")]
    public void The_last_gift_promises_another_only_in_a_season_that_begins_anew(int newcomerDays, string promise)
    {
        Content content = GameDriver.ReadContent();
        // Set before the start, so the driver plays with the changed season.
        content.Get<AttendanceSeason>(Usual).newcomerDays = newcomerDays;
        using GameDriver driver = GameDriver.Start("ground", language: "en", content: content);
        // Two days with the first taken, so the one due is the last. "Tomorrow" can then only mean
        // the first gift of a new round, which the row with 0 promises and the row with 30 does
        // not.
        var status = new DailyGiftStatus
        {
            seasonId = Usual,
            currentDay = 1,
            claimedIndices = [0],
            canClaimToday = true,
            seasonRewards = [.. Enumerable.Repeat(new Dictionary<string, int> { ["StarGem"] = 5 }, 2)],
        };
        Assert.True(Board.Controller.OpenFromPreloadedStatus(status));
        Assert.Equal($"Day 2! I almost kept it!{promise}", Board.words.Value);
    }

    [Fact]
    public void The_board_has_a_lantern_for_each_day_and_each_host_has_a_season()
    {
        AttendanceSeason[] seasons = [.. _driver.Content.All<AttendanceSeason>()];
        // A season without days would leave the board empty, and one with more days than slots
        // would have gifts that nobody sees.
        Assert.All(seasons, static season => Assert.InRange(season.days.Count, 1, Board.daySlots.Count()));
        List<GiftHost> hosts = [];
        Board.seat.Object.GetAllInChildren(hosts, alsoInactive: true);
        // The last host stands for no season by name and is checked apart. Those before it must
        // each name a season that exists, or they would never be called.
        Assert.Equal("", hosts[^1].of);
        Assert.All(hosts.SkipLast(1), host => Assert.Contains(host.of, seasons.Select(static season => season.Name)));
    }

    /// <summary>Another server may run a longer season than this game has lanterns for.</summary>
    [Fact]
    public void A_day_without_a_lantern_leaves_the_board_open()
    {
        int lanterns = Board.daySlots.Count();
        // The current day counts from zero, so it points one past the last lantern: with 14 of
        // them, to index 14. The list has one reward more than there are lanterns, so the day
        // itself is valid.
        var status = new DailyGiftStatus
        {
            seasonId = Usual,
            currentDay = lanterns,
            canClaimToday = true,
            seasonRewards = [.. Enumerable.Repeat(new Dictionary<string, int> { ["StarGem"] = 1 }, lanterns + 1)],
        };
        Assert.True(Board.Controller.OpenFromPreloadedStatus(status));
        _driver.Run(0.5f);
        // There is no lantern to light for today, and the button must still close the board.
        _driver.Click(Board.skipButton);
        _driver.Run(0.5f);
        Assert.False(Board.IsOpen);
    }

    /// <summary>As the camp does it for whoever comes.</summary>
    void OpenAtArrival()
    {
        _driver.Game.Add<IDailyGifts>(new ArrivalGifts());
        // Reads the gifts into PreloadSessionCache, from which the first is taken below.
        _driver.Ask(_ => new DailyGiftPreloadItem().RunAsync());
        List<DailyGiftStatus> gifts = PreloadSessionCache.Instance.DailyGifts!; // Just read.
        Assert.Equal([Usual, DailyAttendanceSeasonIds.DudiWelcome], gifts.Select(static gift => gift.seasonId));
        DailyGiftStatus first = gifts[0];
        // Only those still to come may stay in the list, or the usual board would come a second
        // time after its own reward.
        gifts.RemoveAt(0);
        Assert.True(Board.Controller.OpenFromPreloadedStatus(first));
        _driver.Run(0.5f);
    }

    /// <summary>
    /// Takes the way by which the player opens the board himself. It has to ask the server first,
    /// so the board isn't there at once. It also serves to open the board again after a claim.
    /// </summary>
    void OpenByHand()
    {
        _driver.Find<PopupCanvasManager>().OpenZerizDailyGiftForReview();
        _driver.StepUntil(static () => Board.IsOpen, 5);
        _driver.Run(0.5f);
    }

    /// <summary>
    /// The ways by which a claim can be under way when the day ends.
    /// </summary>
    public enum ClaimWay
    {
        /// <summary>
        /// The direct claim, as a press on a lantern makes it.
        /// </summary>
        Board,

        /// <summary>As after a lost answer.</summary>
        Queue,

        /// <summary>The server refuses, since the player has taken this gift on another device.</summary>
        TakenElsewhere,
    }
}
