/*
 * Checks the rounds of an event that hands out coins: runs that bring them home, gifts, and the
 * exchange where they are spent. A test first calls WaitForEvent for the running round and passes
 * the status it gets to Begin, Settle and Claim, which send its eventId. A run is begun under an
 * id and settled under the same one, and the day's limit belongs to the day on which it began. A
 * status is a picture of one moment, so tests fetch a new one after moving the clock. Refusals
 * come as exceptions, which OneAccount.Refusal turns into text.
 */
using System.Reflection;
using Xunit;

/// <summary>Lanterns: a gift, what foes drop, and a run of the challenge.</summary>
public sealed class EventRoundsTests
{
    const string Lanterns = "harvest_lanterns";

    /// <summary>
    /// How many lanterns runs bring home one after the other, and how many are counted of each: 60 a day. A number with
    /// a plus is hours between two runs.
    /// </summary>
    [Theory]
    [InlineData("25", "25")]
    [InlineData("25 25 25", "25 25 10")]
    [InlineData("500 3", "60 0")]
    [InlineData("-5 7", "0 7")]
    [InlineData("60 +24 60 1", "60 60 0")]
    public async Task Each_run_is_paid_once_and_no_more_than_the_day_allows(string runs, string paid)
    {
        await using OneAccount account = await OneAccount.Start();
        GenericEventStatus lanterns = await account.WaitForEvent(Lanterns);
        Assert.Equal(
            (60, 0, 15, 85, true),
            (
                lanterns.dailyDropCap,
                lanterns.dailyDropCount,
                lanterns.monsterDropWeight,
                lanterns.monsterEmptyWeight,
                lanterns.UsesIndividualMonsterDrops
            )
        );
        List<int> granted = [];
        // Pauses and runs share one list, so their order in the text is the order in time.
        foreach (string run in runs.Split(' '))
        {
            if (run.StartsWith('+'))
            {
                // int.Parse reads the plus as a sign, so "+24" becomes 24 hours, or 1440 minutes.
                // A pause adds nothing to the granted list and so needs no place in the expected
                // text.
                account.WaitMinutes(60 * int.Parse(run));
                continue;
            }
            // The count of settled runs gives each run its own name. With a name used twice, the
            // server would answer with the result of the older run.
            string name = $"run {granted.Count}";
            await Begin(account, lanterns, name);
            // Settling again with another reason and 60 drops must not change anything: the first
            // report counts and its amount is told once more. For three runs of 25, the third gets
            // 60 - 50 = 10, and its repetition says 10 as well.
            GenericEventResponse first = await Settle(account, lanterns, name, "defeated", int.Parse(run)),
                again = await Settle(account, lanterns, name, "completed", 60);
            Assert.Equal(
                (false, true, first.dropGrantedAmount, first.status.balance),
                (first.idempotent, again.idempotent, again.dropGrantedAmount, again.status.balance)
            );
            granted.Add(first.dropGrantedAmount);
        }
        Assert.Equal(paid, string.Join(' ', granted));
        // No gift is claimed in this test, so the balance must be the sum of the drops. For "60
        // +24 60 1" that is 120, over two days.
        Assert.Equal(granted.Sum(), (await account.WaitForEvent(Lanterns)).balance);
    }

    /// <summary>
    /// A lost run counts as much as a won one, but one that ends with a return to the camp doesn't.
    /// Normal runs are begun without trackParticipation, so they earn nothing even when completed.
    /// </summary>
    [Theory]
    [InlineData("Classic", "completed", true)]
    [InlineData("Classic", "defeated", true)]
    [InlineData("Classic", "camp_return", false)]
    [InlineData("Normal", "completed", false)]
    public async Task A_run_of_the_challenge_is_rewarded_once_a_day(string mode, string reason, bool isEarned)
    {
        await using OneAccount account = await OneAccount.Start();
        GenericEventStatus lanterns = await account.WaitForEvent(Lanterns);
        // Before a run was settled there is nothing to claim. This refusal must come first, since
        // the run below may earn the reward.
        Assert.EndsWith(
            "FAILED_PRECONDITION",
            await OneAccount.Refusal(() => Claim(account, lanterns, "participation", "early"))
        );
        await Begin(account, lanterns, "a", mode);
        lanterns = (await Settle(account, lanterns, "a", reason, 0)).status;
        Assert.Equal(
            (isEarned, isEarned, false),
            (lanterns.participated, lanterns.participationClaimable, lanterns.participationClaimed)
        );
        if (!isEarned)
            return;
        // The second claim has another key and still counts as a repetition: the reward is bound
        // to the day and not to the key, so the balance stays at 150.
        GenericEventResponse paid = await Claim(account, lanterns, "participation", "a"),
            again = await Claim(account, lanterns, "participation", "b");
        Assert.Equal(
            (150, false, 150L, true, 150L),
            (paid.grantedAmount, paid.idempotent, paid.status.balance, again.idempotent, again.status.balance)
        );
        account.WaitDays(1);
        Assert.False((await account.WaitForEvent(Lanterns)).participated);
    }

    [Fact]
    public async Task The_gift_is_given_once_a_day_whatever_the_request_is_called()
    {
        await using OneAccount account = await OneAccount.Start();
        GenericEventStatus lanterns = await account.WaitForEvent(Lanterns);
        // The same key tells the first answer again with its 100, while a new key on the same day
        // is told 0. In both cases the balance stays at 100.
        foreach (
            (string key, bool isRepeated, int granted) in new[] { ("a", false, 100), ("a", true, 100), ("b", true, 0) }
        )
        {
            GenericEventResponse answer = await Claim(account, lanterns, "login", key);
            Assert.Equal(
                (isRepeated, granted, 100L, false, true),
                (
                    answer.idempotent,
                    answer.grantedAmount,
                    answer.status.balance,
                    answer.status.loginClaimable,
                    answer.status.loginClaimed
                )
            );
        }
        Assert.EndsWith(
            "INVALID_ARGUMENT",
            await OneAccount.Refusal(() => Claim(account, lanterns, "everything", "c"))
        );
        account.WaitDays(1);
        // Key "a" was used the day before and is accepted again, so a key only holds for its day.
        // The gift makes 100 + 100 = 200.
        Assert.Equal(200, (await Claim(account, lanterns, "login", "a")).status.balance);
    }

    /// <summary>Otherwise it would use up the gift of the new day, or come too late for the event's last one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_gift_that_was_claimed_just_before_midnight_is_that_of_the_old_day(bool isLastDay)
    {
        await using OneAccount account = await OneAccount.Start();
        GenericEventStatus lanterns = await account.WaitForEvent(Lanterns);
        // This is the first millisecond after the old day, or after the whole event. One less
        // still belongs to the old day, which is why takenOn is made from end - 1.
        long end = isLastDay
            ? lanterns.endsAtUtcMs
            : GameDays.EndOf(account.Clock.GetUtcNow().ToUnixTimeMilliseconds());
        // The request arrives three seconds too late, as if it had been on its way over midnight.
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(end).AddSeconds(3));
        GenericEventResponse answer = await account.Ask<GenericEventResponse>(
            "gameGenericEventClaimReward",
            new GenericEventRequest
            {
                eventId = lanterns.eventId,
                rewardKind = EventRewardKind.Login,
                takenOn = GameDays.KeyAt(end - 1),
                idempotencyKey = "late",
            }
        );
        // The old day's gift is paid in both cases. After an ordinary midnight the new day's gift
        // must still be waiting; after the event's last day there is none.
        Assert.Equal((100, !isLastDay), (answer.grantedAmount, answer.status.loginClaimable));
    }

    /// <summary>Without a line at its end, a run takes nothing from the day on which the player comes back.</summary>
    [Fact]
    public async Task Lanterns_count_for_the_day_on_which_their_run_began()
    {
        await using OneAccount account = await OneAccount.Start();
        GenericEventStatus lanterns = await account.WaitForEvent(Lanterns);
        // Both runs begin on the same day, so they share its 60 lanterns.
        foreach (string run in (string[])["a", "b"])
            await Begin(account, lanterns, run);
        account.WaitDays(4);
        // This run fills the day on which it began. Today's count must stay at 0, or the player
        // would have lost lanterns by coming back.
        Assert.Equal(60, (await Settle(account, lanterns, "a", "defeated", 60)).dropGrantedAmount);
        Assert.Equal(0, (await account.WaitForEvent(Lanterns)).dailyDropCount);
        // The rest was found after midnight.
        Assert.Equal(5, (await Settle(account, lanterns, "b", "defeated", 5)).dropGrantedAmount);
        // The second run finds its own day full, so its five are counted today instead of being
        // lost.
        Assert.Equal(5, (await account.WaitForEvent(Lanterns)).dailyDropCount);
    }

    /// <summary>
    /// Hours after the event, and what ten lanterns of a run that begins then are worth. The server may also hear of
    /// one that it never knew.
    /// </summary>
    [Theory]
    [InlineData(1, 10)]
    [InlineData(23, 10)]
    [InlineData(25, 0)]
    [InlineData(24 * 9, 0)]
    public async Task What_comes_late_is_accepted(int hours, int paid)
    {
        await using OneAccount account = await OneAccount.Start();
        GenericEventStatus lanterns = await account.WaitForEvent(Lanterns);
        await Begin(account, lanterns, "a");
        // The clock is set from the event's end, so the hours are exact. Gifts are refused from
        // the first hour on, as the end of this test checks, while runs are still heard.
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(lanterns.endsAtUtcMs).AddHours(hours));
        // A run can still begin 23 hours after the end but not 25 hours after it. The refused one
        // is settled below nevertheless and must be answered with 0 and not with an error.
        if (paid > 0)
            await Begin(account, lanterns, "b");
        else
            Assert.EndsWith("FAILED_PRECONDITION", await OneAccount.Refusal(() => Begin(account, lanterns, "b")));
        // This run began during the event, so it is paid in full however late it is settled, even
        // after nine days.
        Assert.Equal(10, (await Settle(account, lanterns, "a", "completed", 10)).dropGrantedAmount);
        // A run that the server never saw begin is treated like one that begins now: ten lanterns
        // in the first hours, nothing later. With the run above that makes at most 30, so the
        // limit of 60 plays no part.
        foreach (string run in (string[])["b", "never begun"])
            Assert.Equal(paid, (await Settle(account, lanterns, run, "completed", 10)).dropGrantedAmount);
        // A kind of gift that the server doesn't know would be refused as a mistake.
        foreach (FieldInfo kind in typeof(EventRewardKind).GetFields())
            Assert.EndsWith(
                "FAILED_PRECONDITION",
                await OneAccount.Refusal(() => Claim(account, lanterns, $"{kind.GetRawConstantValue()}", "a"))
            );
    }

    [Fact]
    public void Each_event_is_traded_on_its_own_days_for_its_own_coin()
    {
        // Without this check the loop would pass on an empty list and prove nothing.
        Assert.NotEmpty(OneAccount.Content.All<ServerEvent>());
        foreach (ServerEvent one in OneAccount.Content.All<ServerEvent>())
        {
            ExchangePage page = OneAccount.Content.Get<ExchangePage>(one.exchangePage);
            // With another coin, the event's earnings couldn't be spent on its page; with other
            // days, the page would be closed while the event runs or open without it.
            Assert.Equal(
                (one.currency, one.round.days, one.round.first, one.round.last),
                (page.paidWith, page.round.days, page.round.first, page.round.last)
            );
        }
    }

    /// <summary>
    /// How often an offer was bought is counted as long as the event lasts, and anew in the next one.
    /// </summary>
    [Fact]
    public async Task Its_exchange_counts_for_the_whole_event()
    {
        await using OneAccount account = await OneAccount.Start();
        GenericEventStatus lanterns = await account.WaitForEvent(Lanterns);
        // Six gifts of 100 have to pay for both purchases, so that a later refusal comes from the
        // limit and not from an empty purse.
        await TakeGifts(6);
        Assert.Equal("1 left", await Buy("a"));
        Assert.Equal("0 left", await Buy("b"));
        account.WaitDays(1);
        // A new day doesn't bring back the offer, although the key is new: two purchases are the
        // limit for the round.
        Assert.Equal("ERR_PURCHASE_LIMIT", await Buy("c"));
        DateTimeOffset before = account.Clock.GetUtcNow();
        // By then, whatever was wished for in the last second has arrived.
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(lanterns.endsAtUtcMs).AddMinutes(1));
        Assert.Equal("ERR_EXCHANGE_CLOSED", await Buy("d"));
        // TakeGifts reads this variable when it is called, so it must be set to the new round
        // before gifts are taken again.
        lanterns = await account.WaitForEvent(Lanterns);
        await TakeGifts(3);
        // One is left after one purchase, as at the start of the first round, so the earlier two
        // aren't counted here.
        Assert.Equal("1 left", await Buy("e"));
        // A clock that was only ahead brings back what was counted before.
        account.Clock.AdjustTime(before);
        Assert.Equal("ERR_PURCHASE_LIMIT", await Buy("f"));

        async Task TakeGifts(int days)
        {
            for (int day = 0; day < days; day++)
            {
                // The same key serves on every day, since a gift is counted by its day. The clock
                // moves on after each claim, so the last one is followed by a day too.
                await Claim(account, lanterns, "login", "a");
                account.WaitDays(1);
            }
        }

        // Gives one text for either outcome, so that a test can compare what is left or why it was
        // refused.
        async Task<string> Buy(string key)
        {
            ShopExecuteExchangeResponseFb answer = await account.Exchange("lanterns_skin_ticket", key: key);
            return answer.ok ? $"{answer.remainingPurchaseCount} left" : answer.error;
        }
    }

    /// <summary>
    /// Only a Classic run asks to be counted as participation, and that is decided here and not
    /// when it is settled.
    /// </summary>
    static Task<GenericEventResponse> Begin(
        OneAccount account,
        GenericEventStatus one,
        string run,
        string mode = "Classic"
    ) =>
        account.Ask<GenericEventResponse>(
            "gameGenericEventBeginRun",
            new GenericEventRequest
            {
                eventId = one.eventId,
                modeId = mode,
                runId = run,
                trackParticipation = mode == "Classic",
            }
        );

    /// <summary>
    /// No mode is sent, so whether a run earns participation must be known from its beginning.
    /// Reason and drops are passed on unchecked, which lets a test report a negative number.
    /// </summary>
    static Task<GenericEventResponse> Settle(
        OneAccount account,
        GenericEventStatus one,
        string run,
        string reason,
        int drops
    ) =>
        account.Ask<GenericEventResponse>(
            "gameGenericEventSettleRun",
            new GenericEventRequest
            {
                eventId = one.eventId,
                runId = run,
                reason = reason,
                dropCount = drops,
            }
        );

    /// <summary>
    /// No takenOn is sent, so a gift counts for the server's present day. The test about midnight
    /// builds its own request for that reason.
    /// </summary>
    static Task<GenericEventResponse> Claim(OneAccount account, GenericEventStatus one, string kind, string key) =>
        account.Ask<GenericEventResponse>(
            "gameGenericEventClaimReward",
            new GenericEventRequest
            {
                eventId = one.eventId,
                rewardKind = kind,
                idempotencyKey = key,
            }
        );
}
