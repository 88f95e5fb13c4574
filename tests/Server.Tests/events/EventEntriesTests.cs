/*
 * Checks how an entry to an event mode is paid with keys and then either rewarded or given back,
 * judged by the server's answers and the balances in them. Begin, Claim and Refund come from
 * PaidEntries, and an attemptId ties them together: what happened to an id before decides what
 * later calls with it may do. Each test starts its own account and moves its clock by hand, since
 * a claim that comes too soon is refused. Classic attempts begin through runBeginEventAttempt,
 * which is sent no price here, but end in the same Claim. Only the test about opening modes starts
 * a plain account and has to win levels first.
 */
using Xunit;
using static PaidEntries;

public sealed class EventEntriesTests
{
    [Fact]
    public async Task An_entry_is_paid_once_and_rewarded_once()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // The account starts with three golden keys, so a multiplier of 2 costs two and leaves
        // one. The answer also names what a refund would give back.
        RunBeginEventAttemptV2Response paid = await Begin(account, "a", multiplier: 2);
        Assert.Equal(
            (true, true, "goldenKey", 2, "goldenKey", 2, 1),
            (
                paid.ok,
                paid.charged,
                paid.entryCostType,
                paid.entryCostAmount,
                paid.refundKeyType,
                paid.refundAmount,
                paid.keyBalances.goldenKey
            )
        );
        // The same attemptId again stands for a request that is repeated. It must succeed without
        // a second charge, so the balance stays at 1 and doesn't fall below zero.
        paid = await Begin(account, "a", multiplier: 2);
        Assert.Equal((true, true, 1), (paid.ok, paid.idempotent, paid.keyBalances.goldenKey));
        // Too quick, not said to be won, won, and told again.
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await Claim(account, "a")).error);
        account.WaitMinutes(1);
        // Neither refusal closes the attempt: the claim that follows with the same id is still
        // paid.
        Assert.Equal("ERR_NOT_CLEARED", (await Claim(account, "a", isWon: false)).error);
        RunClaimEventRewardResponse won = await Claim(account, "a");
        // A win at level 1 is worth 2000, here times the multiplier of 2 that was paid for. It
        // also opens reward level 2.
        Assert.Equal(
            (true, "GoldenGhoul", 1, 1, 2, 4000),
            (
                won.ok,
                won.mode,
                won.level,
                won.progressHighestGoldenGhoulAfter,
                won.progressGoldenGhoulRewardLevelAfter,
                Assert.Single(won.grantedRewards).finalCount
            )
        );
        Assert.True((await Claim(account, "a")).idempotent);
        // An attempt that was rewarded can't be given back as well, or the player would have both
        // the reward and his keys. The answer is terminal, and so asking again is of no use.
        RunRefundEventAttemptV2Response late = await Refund(account, "a");
        Assert.Equal((false, true, "notRefundable"), (late.ok, late.terminal, late.status));
        // The claim was sent twice after the win. A balance of 4000 and not 8000 shows that the
        // idempotent answer added nothing.
        Assert.Equal(4000, await account.Balance("StarSeed"));
    }

    [Fact]
    public async Task An_entry_that_was_given_back_pays_nothing_and_never_begins_again()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await Begin(account, "b");
        RunRefundEventAttemptV2Response refund = await Refund(account, "b");
        Assert.Equal(
            (true, "refunded", true, "goldenKey", 1, 3),
            (
                refund.terminal,
                refund.status,
                refund.refundedToWallet,
                refund.rewardKeyType,
                refund.rewardAmount,
                refund.keyBalances.goldenKey
            )
        );
        // The second refund repeats the outcome of the first, but the balance stays at 3: the one
        // key comes back once.
        refund = await Refund(account, "b");
        Assert.Equal((true, "refunded", 3), (refund.idempotent, refund.status, refund.keyBalances.goldenKey));
        account.WaitMinutes(1);
        // Enough time has passed for a claim, so it is the refund that stands in its way and not
        // the waiting time.
        Assert.Equal("ERR_ATTEMPT_REFUNDED", (await Claim(account, "b")).error);
        RunBeginEventAttemptV2Response again = await Begin(account, "b");
        Assert.Equal((false, true), (again.ok, again.terminal));
        Assert.Equal(0, await account.Balance("StarSeed"));
    }

    [Fact]
    public async Task A_payment_that_comes_after_its_refund_finds_the_door_closed()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // Nothing was begun under this id. The three refunds are sent one after the other, from
        // left to right, so the later two also check that a repeated cancellation is still told as
        // one.
        Assert.Equal(
            (true, true, "cancelledBeforeCharge"),
            (
                (await Refund(account, "a")).ok,
                (await Refund(account, "a")).terminal,
                (await Refund(account, "a")).status
            )
        );
        // The payment arrives after its cancellation. It must be refused for good and cost
        // nothing, so three keys are still there; otherwise the player would pay for an entry that
        // his game has given up.
        RunBeginEventAttemptV2Response late = await Begin(account, "a");
        Assert.Equal(
            (false, true, "ERR_ATTEMPT_CANCELLED_BEFORE_CHARGE", 3),
            (late.ok, late.terminal, late.error, late.keyBalances.goldenKey)
        );
    }

    [Fact]
    public async Task The_door_stays_closed_behind_a_hundred_lost_challenges()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // The account has a hundred begun attempts before the refund comes. The mark that the
        // refund leaves for an unknown id must be kept all the same, or the late payment would be
        // charged.
        for (int i = 0; i < 100; i++)
            await account.Ask<RunBeginEventAttemptResponse>(
                "runBeginEventAttempt",
                new RunBeginEventAttemptRequest { attemptId = $"lost {i}", mode = "Classic" }
            );
        await Refund(account, "a");
        RunBeginEventAttemptV2Response late = await Begin(account, "a");
        Assert.Equal(("ERR_ATTEMPT_CANCELLED_BEFORE_CHARGE", 3), (late.error, late.keyBalances.goldenKey));
    }

    /// <summary>
    /// The price is what the game believes the entry to cost, and the server refuses one that
    /// differs from its own. A multiplier of 4 costs three keys here, since the day's advertisement
    /// is still unused: 3 is accepted and 4 is refused. A multiplier of 2 costs two, so 1 is too
    /// little. Level 0 is as locked as one that isn't reached yet, and a number in place of a
    /// mode's name is no mode.
    /// </summary>
    [Theory]
    [InlineData("Stardust", 1, 1, 1, "")]
    [InlineData("GoldenGhoul", 1, 4, 3, "")]
    [InlineData("GoldenGhoul", 1, 4, 4, "ERR_ENTRY_COST_CHANGED")]
    [InlineData("GoldenGhoul", 1, 2, 1, "ERR_ENTRY_COST_CHANGED")]
    [InlineData("GoldenGhoul", 2, 1, 1, "ERR_LEVEL_LOCKED")]
    [InlineData("GoldenGhoul", 0, 1, 1, "ERR_LEVEL_LOCKED")]
    [InlineData("Classic", 1, 1, 0, "ERR_INVALID_MODE")]
    [InlineData("9", 1, 1, 1, "ERR_INVALID_MODE")]
    public async Task The_server_knows_what_an_entry_costs(
        string mode,
        int level,
        int multiplier,
        int price,
        string error
    )
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await account.AddKeys("rootKey", 1);
        // An empty error means that the entry was accepted. Each row has a fresh account, so no
        // row uses up the keys or the advertisement of another.
        Assert.Equal(error, (await Begin(account, "a", multiplier, price, level, mode)).error);
    }

    [Fact]
    public async Task Todays_advertisement_opens_a_mode_once_or_makes_its_best_reward_cheaper()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // Three keys for a multiplier of 4 is the cheaper price, and it takes the day's
        // advertisement for this mode: the count goes to 1 and the balance from 3 to 0.
        RunBeginEventAttemptV2Response dear = await Begin(account, "a", multiplier: 4, price: 3);
        Assert.Equal(
            (true, 1, 0),
            (dear.entryDailyAdSlotReserved, dear.dailyEventModeAdEntryCountAfter, dear.keyBalances.goldenKey)
        );
        // The dear entry holds the only advertisement of the day, so a free one can't have it too.
        Assert.Equal("ERR_LIMIT_REACHED", (await Begin(account, "b", price: 0, isForAdvertisement: true)).error);
        // A refund of a paid entry undoes both halves: the three keys come back and the
        // advertisement is free again. The free entry below depends on that.
        RunRefundEventAttemptV2Response refund = await Refund(account, "a");
        Assert.Equal(
            (true, 0, 3),
            (refund.entryDailyAdSlotReleased, refund.dailyEventModeAdEntryCountAfter, refund.keyBalances.goldenKey)
        );
        // An entry for the advertisement is authorized without being charged. Its cost is 0 and
        // yet its refund is 1, so the refund can't be worked out from the cost.
        RunBeginEventAttemptV2Response free = await Begin(account, "c", price: 0, isForAdvertisement: true);
        Assert.Equal(
            (true, false, 0, 1),
            (free.entryAuthorized, free.charged, free.entryCostAmount, free.refundAmount)
        );
        // With the advertisement used by the free entry, the cheaper price is gone and an offer of
        // three keys no longer matches.
        Assert.Equal("ERR_ENTRY_COST_CHANGED", (await Begin(account, "d", multiplier: 4, price: 3)).error);
        // Who has watched the advertisement in vain gets a key.
        Assert.Equal(
            (1, 4),
            ((await Refund(account, "c")).rewardAmount, (await Refund(account, "c")).keyBalances.goldenKey)
        );
        // Unlike the refund of the dear entry, that of the free one doesn't release the
        // advertisement. The player got a key for it, and with a second free entry he could
        // collect keys without end.
        Assert.Equal("ERR_LIMIT_REACHED", (await Begin(account, "e", price: 0, isForAdvertisement: true)).error);
    }

    [Fact]
    public async Task Nobody_enters_for_free_what_has_a_price()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // The request is sent as raw text to read the status of the answer. A mode that costs keys
        // is refused here with 400, because this call carries no price and would be a way around
        // paying.
        Assert.Equal(
            400,
            (await account.Player.Send("runBeginEventAttempt", """{"attemptId":"x","mode":"GoldenGhoul"}""")).Status
        );
    }

    [Fact]
    public async Task The_old_challenge_pays_each_checkpoint_once()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // A level that isn't open is played as the highest one that is.
        Assert.True(
            (
                await account.Ask<RunBeginEventAttemptResponse>(
                    "runBeginEventAttempt",
                    new RunBeginEventAttemptRequest
                    {
                        attemptId = "a",
                        mode = "Classic",
                        level = 9,
                    }
                )
            ).ok
        );
        account.WaitMinutes(1);
        // One minute is enough for a lost run up to floor 20. The answer tells level 1 although 9
        // was asked for, and pays 200 without counting the level as cleared.
        RunClaimEventRewardResponse lost = await Claim(account, "a", isWon: false, floor: 20);
        Assert.Equal(
            (true, "checkpoint", 1, 200, 20, 0),
            (
                lost.ok,
                lost.rewardKind,
                lost.level,
                Assert.Single(lost.grantedRewards).count,
                lost.progressClassicCheckpointClaimedThroughAfter,
                lost.progressHighestClassicAfter
            )
        );
        // Floor 10 lies below the 20 that are paid already, so the claim succeeds with nothing in
        // it. A lost run leaves the attempt open for further claims.
        Assert.Empty((await Claim(account, "a", isWon: false, floor: 10)).grantedRewards);
        // The same minute is too short for a win at floor 40. After a second one the claim goes
        // through.
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await Claim(account, "a", floor: 40)).error);
        account.WaitMinutes(1);
        // The win is paid through the same attempt as the lost run. It pays 400, moves the paid
        // checkpoints from 20 to 40, and makes level 2 the next one.
        RunClaimEventRewardResponse won = await Claim(account, "a", floor: 40);
        Assert.Equal(
            (400, 40, 1, 2),
            (
                Assert.Single(won.grantedRewards).count,
                won.progressClassicCheckpointClaimedThroughAfter,
                won.progressHighestClassicAfter,
                won.progressClassicChallengeLevelAfter
            )
        );
        Assert.Equal("ERR_ATTEMPT_NOT_FOUND", (await Claim(account, "b")).error);
        // The snapshot must agree with the last answer, since it is read from the account anew and
        // would show a claim that was answered but not kept.
        SaveSnapshotServerFields known = (await account.Ask<SaveSnapshotResponse>("saveGetSnapshot")).serverFields;
        Assert.Equal(
            (1, 2, 40),
            (
                known.highestClassicChallengeCleared,
                known.classicChallengeLevel,
                Assert.Single(known.classicCheckpointClaimedThrough).claimedThroughFloor
            )
        );
    }

    [Fact]
    public async Task Modes_open_with_the_campaign_and_high_stakes_with_a_membership()
    {
        await using OneAccount account = await OneAccount.Start();
        RunBeginEventAttemptRequest classic = new()
        {
            attemptId = "c",
            mode = "Classic",
            level = 1,
        };
        Assert.Equal("ERR_LEVEL_LOCKED", (await Begin(account, "a")).error);
        // Three won levels open the ghoul but not yet the challenge, which is why Classic is still
        // refused below.
        await account.WinFirst(3);
        // The three calls run in order. The first takes one of three keys, the second is refused
        // for its multiplier, and the third is refused alike and shows that two keys are left: a
        // refusal costs nothing.
        Assert.Equal(
            ("", "ERR_MEMBERSHIP_REQUIRED", 2),
            (
                (await Begin(account, "b")).error,
                (await Begin(account, "c", multiplier: 2)).error,
                (await Begin(account, "d", multiplier: 2)).keyBalances.goldenKey
            )
        );
        Assert.Equal(
            "ERR_LEVEL_LOCKED",
            (await account.Ask<RunBeginEventAttemptResponse>("runBeginEventAttempt", classic)).error
        );
        await account.WinFirst(10, from: 3);
        // Without Astra's gift no star is open.
        Assert.Equal(
            ("", "ERR_LEVEL_LOCKED"),
            ((await Begin(account, "e", multiplier: 2)).error, (await Begin(account, "f", mode: "Stardust")).error)
        );
        // The request is used again under a new id, so that its answer can't be mixed up with the
        // one that was refused.
        classic.attemptId = "g";
        Assert.True((await account.Ask<RunBeginEventAttemptResponse>("runBeginEventAttempt", classic)).ok);
    }

    [Fact]
    public async Task At_weekends_a_ghoul_pays_twice_and_nobody_gets_more_than_ten_times()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // The day is read at nine hours ahead of UTC, not in UTC, so the clock must stand on a
        // Saturday there. The loop ends after six steps at the latest.
        while (account.Clock.GetUtcNow().ToOffset(TimeSpan.FromHours(9)).DayOfWeek != DayOfWeek.Saturday)
            account.WaitDays(1);
        SpecialDungeonRewardBoostStatusEntry boost = Assert.Single(
            (
                await account.Ask<SpecialDungeonRewardBoostStatusResponse>(
                    "specialDungeonGetRewardBoostStatus",
                    new SpecialDungeonRewardBoostStatusRequest()
                )
            ).Boosts
        );
        Assert.Equal(("GoldenGhoul", 2), (boost.Mode, boost.RewardMultiplier));
        // The event's multiplier of 2 is told apart from the player's own 3. Both together give
        // the 6 in the reward below.
        Assert.Equal(2, (await Begin(account, "a", multiplier: 3)).eventRewardMultiplier);
        // The multiplier of the day on which he paid holds until he wins.
        account.WaitDays(3);
        Assert.Equal(2000 * 6, Assert.Single((await Claim(account, "a")).grantedRewards).count);
        Assert.Empty(
            (
                await account.Ask<SpecialDungeonRewardBoostStatusResponse>(
                    "specialDungeonGetRewardBoostStatus",
                    new SpecialDungeonRewardBoostStatusRequest()
                )
            ).Boosts
        );
        // Three days after Saturday it is Tuesday, so a new entry gets no boost, though the older
        // one was still paid with it.
        Assert.Equal(1, (await Begin(account, "b")).eventRewardMultiplier);
    }
}
