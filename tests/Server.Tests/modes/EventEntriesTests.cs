/*
 * Plays a single account against a test server and checks what entries to special modes cost, pay,
 * give back and refuse. A test starts an account, sends Begin, Claim or Refund from PaidEntries
 * under an attempt id that it picks itself, and moves the account's clock by hand, because claims
 * need time to pass and prices depend on the day. The attempt id ties the calls together: a test
 * repeats a call with the same id to show that keys and rewards move once, and takes a new letter
 * for a new entry. The helpers at the end wrap the advertisement entry, the old challenge and the
 * jump over midnight.
 */
using Xunit;
using static PaidEntries;

public sealed class EventEntriesTests
{
    /// <summary>What a victory on the first level pays.</summary>
    const int SeedsOfGhoul = 2000;

    /// <summary>
    /// The account starts with 3 golden keys, so a doubled entry leaves 3 - 2 = 1. The same id sent
    /// again must still tell 1; a second charge could not even be paid from what is left.
    /// </summary>
    [Fact]
    public async Task An_entry_costs_a_key_for_each_reward_and_is_paid_once()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        RunBeginEventAttemptV2Response paid = await Begin(account, "a", multiplier: 2);
        Assert.Equal((true, true, 1), (paid.ok, paid.charged, paid.keyBalances.goldenKey));
        Assert.Equal(("goldenKey", 2), (paid.entryCostType, paid.entryCostAmount));
        Assert.Equal(("goldenKey", 2), (paid.refundKeyType, paid.refundAmount));
        RunBeginEventAttemptV2Response again = await Begin(account, "a", multiplier: 2);
        Assert.Equal((true, true, 1), (again.ok, again.idempotent, again.keyBalances.goldenKey));
    }

    /// <summary>
    /// Refusals must leave the attempt open: the same id is refused first for being too early and
    /// then for not being won, and still pays afterwards. Only the paid claim closes it, after
    /// which a refund is refused for good.
    /// </summary>
    [Fact]
    public async Task A_victory_is_rewarded_once_and_not_before_there_was_time_for_it()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await Begin(account, "a", multiplier: 2);
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await Claim(account, "a")).error);
        account.WaitMinutes(1);
        Assert.Equal("ERR_NOT_CLEARED", (await Claim(account, "a", isWon: false)).error);
        RunClaimEventRewardResponse won = await Claim(account, "a");
        Assert.Equal((true, "GoldenGhoul", 1), (won.ok, won.mode, won.level));
        Assert.Equal((1, 2), (won.progressHighestGoldenGhoulAfter, won.progressGoldenGhoulRewardLevelAfter));
        // The stake multiplies the reward: 2 * 2000 = 4000 seeds.
        Assert.Equal(2 * SeedsOfGhoul, Assert.Single(won.grantedRewards).finalCount);
        Assert.True((await Claim(account, "a")).idempotent);
        RunRefundEventAttemptV2Response late = await Refund(account, "a");
        Assert.Equal((false, true, "notRefundable"), (late.ok, late.terminal, late.status));
        // The purse is read last, so that neither the repeated claim nor the late refund can have
        // changed it unnoticed.
        Assert.Equal(2 * SeedsOfGhoul, await account.Balance("StarSeed"));
    }

    /// <summary>
    /// One key goes and comes back, 3 - 1 + 1 = 3, and a second refund leaves it at 3. The refunded
    /// id is then dead for both Claim and Begin; otherwise a device could keep the key and win the
    /// reward as well.
    /// </summary>
    [Fact]
    public async Task An_entry_that_was_given_back_pays_nothing_and_never_begins_again()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        await Begin(account, "a");
        RunRefundEventAttemptV2Response refund = await Refund(account, "a");
        Assert.Equal((true, "refunded", true), (refund.terminal, refund.status, refund.refundedToWallet));
        Assert.Equal(("goldenKey", 1), (refund.rewardKeyType, refund.rewardAmount));
        Assert.Equal(3, refund.keyBalances.goldenKey);
        RunRefundEventAttemptV2Response again = await Refund(account, "a");
        Assert.Equal((true, "refunded", 3), (again.idempotent, again.status, again.keyBalances.goldenKey));
        // Without this minute the claim could be refused for coming too early, which would hide
        // whether the refund is what stops it.
        account.WaitMinutes(1);
        Assert.Equal("ERR_ATTEMPT_REFUNDED", (await Claim(account, "a")).error);
        RunBeginEventAttemptV2Response anew = await Begin(account, "a");
        Assert.Equal((false, true), (anew.ok, anew.terminal));
        Assert.Equal(0, await account.Balance("StarSeed"));
    }

    /// <summary>
    /// Requests can overtake each other. A refund for an id that the server has not seen must
    /// therefore be remembered, so that the Begin arriving behind it takes no key: the balance
    /// stays at 3.
    /// </summary>
    [Fact]
    public async Task A_payment_that_comes_after_its_refund_finds_the_door_closed()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        RunRefundEventAttemptV2Response refund = await Refund(account, "a");
        Assert.Equal((true, true, "cancelledBeforeCharge"), (refund.ok, refund.terminal, refund.status));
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
        // A hundred other attempts fill the account's history before the refund. The cancelled id
        // has to be remembered all the same, or the late Begin would charge a key that nobody
        // gives back.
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
    /// Each row gives mode, level, multiplier, the price that the device expects, and the error,
    /// where an empty one means that the entry is accepted. A stake of 4 costs 3 keys while today's
    /// advertisement is unused, so 3 passes and 4 is refused; a stake of 2 has no such discount, so
    /// 1 is refused. Level 2 is locked because level 1 was not won, and level 0 lies below the
    /// first. "9" guards against a number being taken for the name of a mode.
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
        // Begin pays for Stardust with a root key, so that row needs one in the purse.
        await account.AddKeys("rootKey", 1);
        Assert.Equal(error, (await Begin(account, "a", multiplier, price, level, mode)).error);
    }

    /// <summary>
    /// The advertisement has one slot a day, shared by the discount on a stake of 4 and the free
    /// entry. The discounted entry takes all 3 keys and the slot, so "b" is refused; its refund
    /// returns both, and "c" may use the slot again.
    /// </summary>
    [Fact]
    public async Task Todays_advertisement_makes_the_best_reward_cheaper()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        RunBeginEventAttemptV2Response dear = await Begin(account, "a", multiplier: 4, price: 3);
        Assert.Equal((true, 1), (dear.entryDailyAdSlotReserved, dear.dailyEventModeAdEntryCountAfter));
        Assert.Equal(0, dear.keyBalances.goldenKey);
        Assert.Equal("ERR_LIMIT_REACHED", (await Watch(account, "b")).error);
        // Whoever gets his keys back can watch it again.
        RunRefundEventAttemptV2Response refund = await Refund(account, "a");
        Assert.Equal((true, 0), (refund.entryDailyAdSlotReleased, refund.dailyEventModeAdEntryCountAfter));
        Assert.Equal(3, refund.keyBalances.goldenKey);
        Assert.True((await Watch(account, "c")).ok);
    }

    /// <summary>
    /// A free entry charges nothing, yet its refund is worth one key. Unlike the refund of a
    /// discounted entry it does not free the slot, or watching and giving back would yield a key
    /// each time.
    /// </summary>
    [Fact]
    public async Task Todays_advertisement_opens_a_mode_once()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        RunBeginEventAttemptV2Response free = await Watch(account, "a");
        Assert.Equal((true, false), (free.entryAuthorized, free.charged));
        Assert.Equal((0, 1), (free.entryCostAmount, free.refundAmount));
        // Another device may not know of it, and would show the same price again.
        RunBeginEventAttemptV2Response tooCheap = await Begin(account, "b", multiplier: 4, price: 3);
        Assert.Equal(("ERR_ENTRY_COST_CHANGED", 1), (tooCheap.error, tooCheap.dailyEventModeAdEntryCountAfter));
        // Whoever has watched it in vain gets a key.
        RunRefundEventAttemptV2Response refund = await Refund(account, "a");
        Assert.Equal((1, 3 + 1), (refund.rewardAmount, refund.keyBalances.goldenKey));
        // The repeated refund must not add a second key: the balance stays at 4.
        Assert.Equal(3 + 1, (await Refund(account, "a")).keyBalances.goldenKey);
        Assert.Equal("ERR_LIMIT_REACHED", (await Watch(account, "c")).error);
    }

    /// <summary>Otherwise he would have none on the new day.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(4, false)]
    public async Task An_entry_from_just_before_midnight_leaves_that_of_the_new_day(int multiplier, bool isFree)
    {
        // Both ways to use the slot are tried: free with a stake of 1, and discounted with a stake
        // of 4 for 3 keys.
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        WaitForMidnight(account);
        RunBeginEventAttemptV2Response late = await Begin(
            account,
            "a",
            multiplier,
            price: isFree ? 0 : 3,
            isForAdvertisement: isFree
        );
        // The count is that of the new day, and it stays 0 because the entry is booked on the day
        // before. The refund must not push it below 0 either, since that would allow two
        // advertisements today.
        Assert.Equal((true, 0), (late.ok, late.dailyEventModeAdEntryCountAfter));
        // Whoever gives it back has no more than one for today.
        Assert.Equal(0, (await Refund(account, "a")).dailyEventModeAdEntryCountAfter);
        // The second entry within the same few seconds falls on the new day and raises its count
        // to 1; "c" then finds both days used. A minute later the tolerance is over, and "d" is
        // refused by the new day alone.
        RunBeginEventAttemptV2Response next = await Watch(account, "b");
        Assert.Equal((true, 1), (next.ok, next.dailyEventModeAdEntryCountAfter));
        Assert.Equal("ERR_LIMIT_REACHED", (await Watch(account, "c")).error);
        account.WaitMinutes(1);
        Assert.Equal("ERR_LIMIT_REACHED", (await Watch(account, "d")).error);
    }

    /// <summary>
    /// One key is left from the day before. "b" arrives just after midnight and is paid with that
    /// one, so the balance shows the new day's full 3. Nothing remains of the old day for "c",
    /// which takes a new key: 3 - 1 = 2.
    /// </summary>
    [Fact]
    public async Task An_entry_from_just_before_midnight_costs_no_key_of_the_new_day()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        Assert.Equal(1, (await Begin(account, "a", multiplier: 2)).keyBalances.goldenKey);
        WaitForMidnight(account);
        Assert.Equal(3, (await Begin(account, "b")).keyBalances.goldenKey);
        Assert.Equal(2, (await Begin(account, "c")).keyBalances.goldenKey);
    }

    /// <summary>
    /// The call for the old challenge takes no key, so it must not accept a mode that costs one.
    /// The request goes out as raw JSON because the refusal is read from the HTTP status.
    /// </summary>
    [Fact]
    public async Task Nobody_enters_for_free_what_has_a_price()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        Assert.Equal(
            400,
            (await account.Player.Send("runBeginEventAttempt", """{"attemptId":"x","mode":"GoldenGhoul"}""")).Status
        );
    }

    [Fact]
    public async Task The_old_challenge_pays_the_checkpoints_of_a_fall_once()
    {
        // StartChallenge has already begun attempt "a" and let a minute pass, so the claim can
        // follow at once.
        await using OneAccount account = await StartChallenge();
        RunClaimEventRewardResponse lost = await Claim(account, "a", isWon: false, floor: 20);
        // The level that he asked for isn't open, so he has played the highest one that is.
        Assert.Equal((true, "checkpoint", 1), (lost.ok, lost.rewardKind, lost.level));
        // The checkpoints up to floor 20 are worth 100 + 100. The highest cleared level stays 0,
        // as a fall opens nothing.
        Assert.Equal(100 + 100, Assert.Single(lost.grantedRewards).count);
        Assert.Equal(20, lost.progressClassicCheckpointClaimedThroughAfter);
        Assert.Equal(0, lost.progressHighestClassicAfter);
        // Floor 10 lies below the 20 that are already claimed, so the claim has nothing left to
        // pay.
        Assert.Empty((await Claim(account, "a", isWon: false, floor: 10)).grantedRewards);
    }

    /// <summary>
    /// A fall leaves the attempt open, so the same id can go on to win. The victory pays only the
    /// checkpoints beyond floor 20, worth 100 + 300, and not the first 200 again.
    /// </summary>
    [Fact]
    public async Task A_victory_in_the_old_challenge_pays_the_other_checkpoints_and_opens_the_next_level()
    {
        await using OneAccount account = await StartChallenge();
        await Claim(account, "a", isWon: false, floor: 20);
        // The minute that was enough for floor 20 does not yet allow a victory at floor 40; one
        // more does.
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await Claim(account, "a", floor: 40)).error);
        account.WaitMinutes(1);
        RunClaimEventRewardResponse won = await Claim(account, "a", floor: 40);
        Assert.Equal(100 + 300, Assert.Single(won.grantedRewards).count);
        Assert.Equal(40, won.progressClassicCheckpointClaimedThroughAfter);
        Assert.Equal((1, 2), (won.progressHighestClassicAfter, won.progressClassicChallengeLevelAfter));
        Assert.Equal("ERR_ATTEMPT_NOT_FOUND", (await Claim(account, "b")).error);
        // The snapshot is asked for separately to show that the progress was stored and not just
        // told in the answer to the claim.
        SaveSnapshotServerFields known = (await account.Ask<SaveSnapshotResponse>("saveGetSnapshot")).serverFields;
        Assert.Equal((1, 2), (known.highestClassicChallengeCleared, known.classicChallengeLevel));
        Assert.Equal(40, Assert.Single(known.classicCheckpointClaimedThrough).claimedThroughFloor);
    }

    /// <summary>
    /// This account is no developer, so it meets the locks: the ghoul is shut at first and open
    /// after three stages, the challenge is shut after three and open after ten. Each try uses a
    /// new id, so that no earlier refusal can decide the answer.
    /// </summary>
    [Fact]
    public async Task Modes_open_with_the_campaign()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("ERR_LEVEL_LOCKED", (await Begin(account, "a")).error);
        await account.WinFirst(3);
        Assert.Equal("", (await Begin(account, "b")).error);
        Assert.Equal("ERR_LEVEL_LOCKED", (await BeginChallenge(account, "c", level: 1)).error);
        await account.WinFirst(10, from: 3);
        Assert.True((await BeginChallenge(account, "d", level: 1)).ok);
        // Without Astra's gift no star is open.
        Assert.Equal("ERR_LEVEL_LOCKED", (await Begin(account, "e", mode: "Stardust")).error);
    }

    /// <summary>
    /// The refusal must come before the charge: all 3 keys are still there.
    /// </summary>
    [Fact]
    public async Task Higher_stakes_open_with_a_membership()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.WinFirst(3);
        RunBeginEventAttemptV2Response refused = await Begin(account, "a", multiplier: 2);
        Assert.Equal(("ERR_MEMBERSHIP_REQUIRED", 3), (refused.error, refused.keyBalances.goldenKey));
        // The tenth stage brings one.
        await account.WinFirst(10, from: 3);
        Assert.Equal("", (await Begin(account, "b", multiplier: 2)).error);
    }

    [Fact]
    public async Task At_weekends_a_ghoul_pays_twice()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        // Game days are counted at UTC+9, so the weekday has to be read at that offset; in UTC the
        // loop could stop on a different day.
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
        Assert.Equal(2, (await Begin(account, "a", multiplier: 3)).eventRewardMultiplier);
        // The multiplier of the day on which he paid holds until he wins.
        account.WaitDays(3);
        // From Saturday, three days lead to Tuesday. The stake of 3 and the stored multiplier of 2
        // give 3 * 2 * 2000 = 12000, although no boost is active any more.
        Assert.Equal(3 * 2 * SeedsOfGhoul, Assert.Single((await Claim(account, "a")).grantedRewards).count);
        Assert.Empty(
            (
                await account.Ask<SpecialDungeonRewardBoostStatusResponse>(
                    "specialDungeonGetRewardBoostStatus",
                    new SpecialDungeonRewardBoostStatusRequest()
                )
            ).Boosts
        );
        Assert.Equal(1, (await Begin(account, "b")).eventRewardMultiplier);
    }

    /// <summary>
    /// Three seconds into Monday an entry still counts for Sunday and gets its multiplier of 2. One
    /// more minute puts the next entry beyond that tolerance, and it gets 1.
    /// </summary>
    [Fact]
    public async Task An_entry_from_the_last_second_of_a_weekend_pays_twice()
    {
        await using OneAccount account = await OneAccount.StartAsDeveloper();
        while (account.Clock.GetUtcNow().ToOffset(TimeSpan.FromHours(9)).DayOfWeek != DayOfWeek.Sunday)
            account.WaitDays(1);
        WaitForMidnight(account);
        Assert.Equal(2, (await Begin(account, "a")).eventRewardMultiplier);
        account.WaitMinutes(1);
        Assert.Equal(1, (await Begin(account, "b")).eventRewardMultiplier);
    }

    [Fact]
    public async Task Stake_and_weekend_together_pay_at_most_ten_times()
    {
        Content content = SteadyContent.Read();
        // The boost is set for all days of the week, so the test does not depend on the day on
        // which the clock starts. The content has to be changed before the server is started with
        // it.
        ModeBoost boost = content.All<ModeBoost>().Single(static boost => boost.mode == GameModeType.GoldenGhoul);
        (boost.days, boost.rewardMultiplier) = ([.. Enum.GetValues<DayOfWeek>()], 5);
        await using OneAccount account = await OneAccount.Start(content: content);
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        // Begin reports the uncapped 5. The limit shows in the payment: 3 * 5 = 15 is cut to 10,
        // which makes 20000 seeds.
        Assert.Equal(5, (await Begin(account, "a", multiplier: 3)).eventRewardMultiplier);
        account.WaitMinutes(1);
        Assert.Equal(10 * SeedsOfGhoul, Assert.Single((await Claim(account, "a")).grantedRewards).count);
    }

    /// <summary>What was sent just before it arrives now.</summary>
    static void WaitForMidnight(OneAccount account)
    {
        // EndOf yields milliseconds since the Unix epoch. Three seconds past it is late enough to
        // be the new day and early enough for the tolerance that these tests rely on; a whole
        // minute would be too late.
        long midnight = GameDays.EndOf(account.Clock.GetUtcNow().ToUnixTimeMilliseconds());
        account.Clock.AdjustTime(DateTimeOffset.FromUnixTimeMilliseconds(midnight).AddSeconds(3));
    }

    /// <summary>Enters for today's advertisement instead of a key.</summary>
    static Task<RunBeginEventAttemptV2Response> Watch(OneAccount account, string id) =>
        Begin(account, id, price: 0, isForAdvertisement: true);

    /// <summary>A developer who has been in the old challenge for a minute.</summary>
    static async Task<OneAccount> StartChallenge()
    {
        // Level 9 is asked for on purpose though only the first is open: the entry is accepted,
        // and the claim later reports level 1.
        OneAccount account = await OneAccount.StartAsDeveloper();
        Assert.True((await BeginChallenge(account, "a", level: 9)).ok);
        account.WaitMinutes(1);
        return account;
    }

    /// <summary>
    /// Goes through the call that takes no key and names no price, in contrast to Begin. Its
    /// attempts are claimed with the same Claim as paid entries.
    /// </summary>
    static Task<RunBeginEventAttemptResponse> BeginChallenge(OneAccount account, string id, int level) =>
        account.Ask<RunBeginEventAttemptResponse>(
            "runBeginEventAttempt",
            new RunBeginEventAttemptRequest
            {
                attemptId = id,
                mode = "Classic",
                level = level,
            }
        );
}
