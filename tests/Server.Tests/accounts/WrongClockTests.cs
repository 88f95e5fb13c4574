using Xunit;

/// <summary>A machine whose clock is wrong for a while, and the server inside the game with it.</summary>
public sealed class WrongClockTests
{
    const int Starts = 500,
        DaysOff = 365;

    /// <summary>An account that was deleted for good can't be brought back.</summary>
    [Fact]
    public async Task Nothing_is_deleted_for_good_before_the_clock_has_been_past_its_end_for_a_day()
    {
        await using OneAccount account = await OneAccount.Start();
        TestPlayer guest = await TestPlayer.SignIn(account.Server, 2);
        await guest.Ask<BootstrapUserResponse>("gameAuthBootstrapUser");
        await account.Ask<AccountRequestDeletionResponse>("accountRequestDeletion");
        await Change();
        DateTimeOffset right = account.Clock.GetUtcNow();
        // Right, then 200 days ahead for five hours, and after that by turns far ahead and right again.
        foreach (double hours in (double[])[0, 200 * 24, 200 * 24 + 5, 100 * 24, 0.2, 300 * 24, 0.5])
            await CleanUpAt(right.AddHours(hours));
        Assert.Equal(
            (AccountStatusValues.DeletionRequested, true, false),
            (
                await Status(),
                (await Change()).idempotent,
                (await guest.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created
            )
        );
        foreach (int days in (int[])[31, 32])
            await CleanUpAt(right.AddDays(days));
        // A clock that is behind brings nothing back.
        account.Clock.AdjustTime(right.AddDays(3));
        Assert.Equal(AccountStatusValues.Deleted, await Status());

        async Task CleanUpAt(DateTimeOffset now)
        {
            account.Clock.AdjustTime(now);
            await account.Server.ForgetAbandonedGuests(TestContext.Current.CancellationToken);
            await account.Server.DeleteAccountsDue(TestContext.Current.CancellationToken);
            await account.Server.ForgetOldAnswers(TestContext.Current.CancellationToken);
        }

        Task<WalletMutateCurrencyResponse> Change() =>
            account.Ask<WalletMutateCurrencyResponse>(
                "gameWalletMutateCurrency",
                new WalletMutateCurrencyRequest { currency = "StarGem", idempotencyKey = "once" }
            );
        async Task<string> Status() => (await account.Ask<AccountStatusGetResponse>("accountStatusGet")).status;
    }

    /// <summary>
    /// The player starts the game on wrong days. Each start asks the server what it always asks, and now and then he
    /// also takes what he is offered.
    /// </summary>
    [Fact]
    public async Task Once_the_clock_is_right_again_nothing_is_lost_and_nothing_is_given_twice()
    {
        await using OneAccount account = await OneAccount.Start();
        // There is a season at the border then, which has its own gift each day.
        account.Clock.AdjustTime(new(2026, 12, 20, 3, 0, 0, TimeSpan.Zero));
        var player = new DailyPlayer(account);
        await player.TakeFirstGifts();
        // One more box can be opened today, in six hours.
        await player.Open(viaAd: false);
        await player.Open(viaAd: true);
        await player.TakeAll();
        DateTimeOffset right = account.Clock.GetUtcNow();
        (string before, int pickaxes) = (await player.Tell(), await player.Pickaxes());
        Assert.Contains("timed_chocolate", before, StringComparison.Ordinal);
        var chance = new Random(1);
        for (int start = 0; start < Starts; start++)
        {
            account.Clock.AdjustTime(right.AddDays((chance.NextDouble() * 2 - 1) * DaysOff));
            await player.Tell();
            await player.Pickaxes();
            if (start % 50 == 0)
                await player.TakeAll();
            if (start % 100 != 0)
                continue;
            account.Clock.AdjustTime(right);
            Assert.Equal(before, await player.Tell());
        }
        account.Clock.AdjustTime(right);
        Assert.Equal(before, await player.Tell());
        Assert.Equal(0, await player.TakeAll());
        Assert.True(await player.Pickaxes() >= pickaxes);
        // Pickaxes come back as fast as ever.
        await player.Dig(await player.Pickaxes());
        account.WaitMinutes(MineRules.SecondsForPickaxe / 60d);
        Assert.Equal(1, await player.Pickaxes());
    }

    /// <summary>A player who knows what he has, and what he can have once a day.</summary>
    sealed class DailyPlayer(OneAccount account)
    {
        const string Season = "daily_2026_normal";

        /// <summary>The letters, a step in a quest and some blows: one of each kind that a server remembers.</summary>
        public async Task TakeFirstGifts()
        {
            await account.ClaimLetter("welcome");
            await account.Ask<MailGrantSelfResponse>(
                "mailGrantSelf",
                new MailGrantSelfRequest { reasonCode = "tutorial_clear_bundle", idempotencyKey = "letter" }
            );
            await Dig(20);
            await account.Ask<QuestReportResponse>(
                "questReportProgress",
                new QuestReportRequest { questId = (await Quests()).selectedQuests[0], amount = 1 }
            );
        }

        public Task Dig(int pickaxes) =>
            account.Ask<HiddenMineStateResponse>(
                "stoneHiddenMineSpendPickaxe",
                new HiddenMineSpendPickaxeRequest { amount = pickaxes }
            );

        public Task<GachaRollResponse> Open(bool viaAd) =>
            account.Ask<GachaRollResponse>(
                "gachaRoll",
                new GachaRollRequest
                {
                    count = 1,
                    isFree = true,
                    viaAd = viaAd,
                }
            );

        public async Task<int> Pickaxes() =>
            (
                await account.Ask<HiddenMineStateResponse>(
                    "stoneHiddenMineSeedIfEmpty",
                    new HiddenMineSeedIfEmptyRequest()
                )
            ).goldenPickaxe;

        /// <summary>How many were granted of all that can be had once a day.</summary>
        public async Task<int> TakeAll()
        {
            bool[] granted =
            [
                (
                    await account.Ask<MembershipClaimDailyStarGemResponse>(
                        "gameMembershipClaimDailyStarGem",
                        new MembershipClaimDailyStarGemRequest()
                    )
                ).ok,
                (
                    await account.Ask<SweepTicketEconomyMutationResponse>(
                        "gameSweepTicketClaimPackageDailySupply",
                        new SweepTicketIdempotentRequest()
                    )
                ).ok,
                (
                    await account.Ask<BorderBlockadeClaimDailyBonusResponse>(
                        "gameBorderBlockadeClaimDailyBonus",
                        new BorderBlockadeClaimDailyBonusRequest { eventId = "borderBlockade_2026_s1" }
                    )
                ).ok,
                (
                    await account.Ask<DailyClaimResponse>(
                        "dailyClaimReward",
                        new DailyClaimRequest { seasonId = Season, day = (await Gifts()).currentDay }
                    )
                ).ok,
            ];
            return granted.Count(static isGranted => isGranted);
        }

        /// <summary>All that must be the same when the clock is right again.</summary>
        public async Task<string> Tell()
        {
            GachaFreeStatusResponse box = await account.Ask<GachaFreeStatusResponse>("gachaGetFreeStatus");
            BorderBlockadeGetActiveEventsResponse raid = await account.Ask<BorderBlockadeGetActiveEventsResponse>(
                "gameBorderBlockadeGetActiveEvents",
                new BorderBlockadeGetActiveEventsRequest()
            );
            return string.Join(
                '\n',
                [
                    .. (await account.Letters())
                        .Select(static letter => $"{letter.mailId} {letter.status} {letter.rewards.Count}")
                        .Order(),
                    .. (await account.Bag()).timedChocolateBatches.Select(static batch =>
                        $"timed_chocolate {batch.count}"
                    ),
                    $"boxes {box.opensRemainingToday}",
                    $"gift {(await Gifts()).canClaimToday}",
                    .. (await Quests()).questEntries.Select(static one => $"{one.questId} {one.progress}"),
                    .. raid.seasons.Select(static season => $"{season.eventId} {season.dailyBonusClaimable}"),
                ]
            );
        }

        Task<QuestDailyStatusResponse> Quests() =>
            account.Ask<QuestDailyStatusResponse>("questGetDailyStatus", new QuestDailyStatusRequest());

        Task<DailyStatusResponse> Gifts() =>
            account.Ask<DailyStatusResponse>("dailyGetStatus", new DailyStatusRequest { seasonId = Season });
    }
}
