using Microsoft.Data.Sqlite;
using Xunit;

public sealed class RunsTests
{
    [Fact]
    public async Task From_a_new_account_to_the_third_stage_also_after_a_restart()
    {
        string folder = Directory.CreateTempSubdirectory("books-tests-").FullName,
            file = Path.Combine(folder, "accounts.db");
        await using (OneAccount account = await OneAccount.Start(file))
        {
            WalletSatietyResponse paid = await account.Enter(0, "a");
            Assert.Equal(
                (true, "a", 7L, 8L, 50 - OneAccount.RunPrice, 3, 3),
                (paid.ok, paid.runId, paid.runSeed, paid.karmaRngSeed, paid.satiety, paid.goldenKey, paid.dimensionKey)
            );
            account.Wait(5);
            Assert.Equal(
                4,
                (
                    await account.Ask<SaveCheckpointResponse>(
                        "saveCheckpoint",
                        new SaveCheckpointRequest
                        {
                            runId = "a",
                            nextFloor = 4,
                            stageType = (int)StageType.Prison,
                            survivedFloor1Based = 4,
                        }
                    )
                ).checkpointFloor
            );
            RunConfirmClearResponse clear = await account.Clear("a", 0);
            // 10 floors of the first stage, and 50 gems for the first time.
            Assert.Equal(
                (true, 0, 500, "StarGem"),
                (
                    clear.ok,
                    clear.highestNormalStageCleared,
                    clear.grantedStarSeed,
                    Assert.Single(clear.grantedClearRewards).itemType
                )
            );
            Assert.Equal(
                (true, true, 500),
                (
                    (await account.Clear("a", 0)).idempotent,
                    (await account.Clear("a", 0)).ok,
                    (await account.Earn("StarSeed", 0)).entries[2].amount
                )
            );

            await account.Enter(1, "b");
            account.Wait(5);
            RunRecordDeathV3Response lost = await account.Fall("b", 4);
            Assert.Equal((true, 1, 400), (lost.ok, lost.deathCount, lost.grantedStarSeed));
            Assert.Equal("ERR_RUN_ALREADY_DEFEATED", (await account.Clear("b", 1)).error);
            // Whoever still plays it elsewhere gets no further.
            Assert.Equal(
                "ERR_RUN_ID_MISMATCH",
                (
                    await account.Ask<SaveCheckpointResponse>(
                        "saveCheckpoint",
                        new SaveCheckpointRequest { runId = "b", nextFloor = 5 }
                    )
                ).error
            );
            await account.Enter(1, "c");
        }
        await using (OneAccount account = await OneAccount.Start(file))
        {
            account.Wait(15);
            RunValidateContinueResponse goesOn = await account.Ask<RunValidateContinueResponse>(
                "runValidateContinue",
                new RunValidateContinueRequest { runId = "c" }
            );
            Assert.Equal((true, true, "c"), (goesOn.ok, goesOn.runInProgress, goesOn.serverRunId));
            Assert.Equal(1, (await account.Clear("c", 1)).highestNormalStageCleared);
            // An answer that was missed long ago doesn't take back what came after it.
            RunConfirmClearResponse old = await account.Clear("a", 0);
            Assert.Equal(
                (true, 500, 1),
                (old.idempotent && old.rewardIdempotent, old.grantedStarSeed, old.highestNormalStageCleared)
            );
            Assert.True((await account.Enter(2)).ok);
            SaveSnapshotResponse snapshot = await account.Ask<SaveSnapshotResponse>("saveGetSnapshot");
            Assert.Equal(
                ("", 1, 2, 1, 4),
                (
                    snapshot.json,
                    snapshot.serverFields.highestNormalStageCleared,
                    snapshot.serverFields.runStats.clearCount,
                    snapshot.serverFields.runStats.deathCount,
                    Assert.Single(snapshot.serverFields.bestSurviveFloorsByStage).bestFloor1Based
                )
            );
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task A_run_is_paid_unlocked_walked_and_counted_once()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("ERR_NORMAL_STAGE_LOCKED", (await account.Enter(1)).error);
        Assert.Equal("ERR_INVALID_AMOUNT", (await account.Enter(0, amount: 0)).error);
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await account.Clear("never paid", 0)).error);
        Assert.True((await account.Enter(0, "a")).ok);
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await account.Clear("a", 0)).error);
        account.Wait(1);
        Assert.Equal("ERR_RUN_STAGE_MISMATCH", (await account.Clear("a", 1)).error);
        Assert.True((await account.Clear("a", 0)).ok);
        // As whoever played without a line tells it: all at once, in order.
        account.Wait(10);
        for (int stage = 1; stage < 4; stage++)
        {
            Assert.True((await account.Enter(stage, $"{stage}")).ok);
            Assert.True((await account.Clear($"{stage}", stage)).ok);
        }
        WalletSatietyResponse broke = await account.Enter(4, "e");
        Assert.Equal((true, 2), (broke.ok, broke.satiety));
        broke = await account.Enter(4);
        Assert.Equal(
            (false, "ERR_NOT_ENOUGH_SATIETY", 2, 50, 3),
            (broke.ok, broke.error, broke.satiety, broke.maxSatiety, broke.goldenKey)
        );
        RunAbortRoomInstantiateFailureResponse refund = await account.Ask<RunAbortRoomInstantiateFailureResponse>(
            "runAbortRoomInstantiateFailure",
            new RunAbortRoomInstantiateFailureRequest { runId = "e", idempotencyKey = "abort" }
        );
        Assert.Equal((true, 10, 12), (refund.runAborted, refund.refundedSatiety, refund.satiety));
        account.Wait(60 * 24);
        Assert.Equal(50, (await account.Ask<WalletSatietyResponse>("walletGetSatiety")).satiety);
    }

    /// <summary>He has won without a line, after he had fallen in the same run on another machine.</summary>
    [Fact]
    public async Task A_victory_that_is_told_too_late_opens_its_stage_and_pays_the_rest()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        Assert.Equal("ERR_RUN_SESSION_PENDING", await Keep("never paid"));
        account.Wait(0.5);
        Assert.Equal(("ERR_RUN_ALREADY_ENDED", 150), (await Keep("a"), (await account.Fall("a", 3)).grantedStarSeed));
        // Nobody can have walked the rest of it by now.
        Assert.Equal("ERR_RUN_SESSION_PENDING", await Keep("a"));
        account.Wait(5);
        Assert.Equal(("", ""), (await Keep("a"), await Keep("a")));
        RunConfirmClearResponse clear = await account.Clear("a", 0);
        Assert.Equal(
            (true, true, 0, 500),
            (clear.ok, clear.idempotent, clear.highestNormalStageCleared, clear.starSeedBalanceAfter)
        );
        // What lies on its floors he finds once.
        Assert.Equal(
            (false, true),
            ((await account.Earn("StarSeed", 3001)).ok, (await account.Earn("StarSeed", 3000)).ok)
        );
        Assert.True((await account.Enter(1)).ok);

        async Task<string> Keep(string run) =>
            (
                await account.Ask<RunKeepClearResponse>("gameRunKeepClear", new RunKeepClearRequest { runId = run })
            ).error;
    }

    [Fact]
    public async Task A_run_is_one_run_whatever_it_is_asked_by()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal((true, false, 40), await Start("a", 1));
        Assert.Equal((true, true, 40), await Start("a", 1));
        Assert.Equal(
            (true, 40),
            (
                (
                    await account.Ask<WalletSatietyResponse>(
                        "gameWalletSpendSatiety",
                        new WalletSpendSatietyRequest
                        {
                            amount = 10,
                            clientRunId = "a",
                            idempotencyKey = "told later",
                        }
                    )
                ).idempotent,
                await Left()
            )
        );
        // Until a floor was walked, another multiplier costs the difference.
        Assert.Equal((true, true, 10), await Start("a", 4));
        Assert.Equal((true, true, 30), await Start("a", 2));
        account.Wait(5);
        await account.Ask<SaveCheckpointResponse>(
            "saveCheckpoint",
            new SaveCheckpointRequest { runId = "a", nextFloor = 1 }
        );
        Assert.Equal((false, true, 31), await Start("a", 1));
        // What came back doesn't begin when its payment arrives at last.
        await account.Ask<RunAbortRoomInstantiateFailureResponse>(
            "runAbortRoomInstantiateFailure",
            new RunAbortRoomInstantiateFailureRequest { runId = "b", idempotencyKey = "abort" }
        );
        Assert.Equal((false, true, 31), await Start("b", 1));

        async Task<(bool, bool, int)> Start(string run, int multiplier)
        {
            CampaignStartRunResponse answer = await account.Ask<CampaignStartRunResponse>(
                "gameCampaignStartRun",
                new CampaignStartRunRequest
                {
                    route = new() { chapterId = "main_001" },
                    amount = 10 * multiplier,
                    rewardMultiplier = multiplier,
                    clientRunId = run,
                    clientRunSeed = 5,
                    clientKarmaRngSeed = 6,
                    idempotencyKey = "campaignStart:" + run,
                }
            );
            return (answer.ok, answer.idempotent, answer.satiety);
        }

        async Task<int> Left() => (await account.Ask<WalletSatietyResponse>("walletGetSatiety")).satiety;
    }

    [Fact]
    public async Task The_campaign_gives_stars_for_what_was_shown_and_opens_behind_its_last_stage()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Server.MarkDeveloper(account.Player.Identity.uid);
        Assert.Equal(
            48,
            (
                await account.Ask<MergeHighestNormalStageClearedResponse>(
                    "saveMergeHighestNormalStageCleared",
                    new MergeHighestNormalStageClearedRequest
                    {
                        highestNormalStageCleared = 48,
                        devCheatSetAuthority = true,
                    }
                )
            ).highestNormalStageCleared
        );
        var route = new CampaignStageRoute { chapterId = "main_001", stageIndex = 49 };
        CampaignStartRunResponse start = await account.Ask<CampaignStartRunResponse>(
            "gameCampaignStartRun",
            new CampaignStartRunRequest
            {
                route = route,
                amount = OneAccount.RunPrice,
                clientRunId = "a",
                clientRunSeed = 5,
                clientKarmaRngSeed = 6,
                idempotencyKey = "campaignStart:a",
            }
        );
        Assert.Equal((true, "a", 1f, 49), (start.ok, start.runId, start.rewardScale, start.route.stageIndex));
        account.Wait(5);
        var asked = new CampaignConfirmClearRequest
        {
            runId = "a",
            route = route,
            metrics = new()
            {
                playerHitCount = 11,
                bossDefeatElapsedMilliseconds = 60_000,
                metricsComplete = true,
            },
        };
        Assert.Equal(
            1,
            Assert
                .Single(
                    (
                        await account.Ask<StageBossKillResponse>(
                            "gameStageBossKillRecord",
                            new StageBossKillRequest { runId = "a" }
                        )
                    ).counts
                )
                .bossKillCount
        );
        CampaignConfirmClearResponse clear = await account.Ask<CampaignConfirmClearResponse>(
            "gameCampaignConfirmClear",
            asked
        );
        Assert.Equal(
            (true, 2, "main_001:Hard main_002:Normal"),
            (clear.ok, clear.awardedStars, string.Join(' ', clear.newlyUnlockedTrackKeys))
        );
        // The device claims the seeds of such a run itself: 50 for each of 10 floors, 50 times.
        Assert.False((await account.Earn("StarSeed", 25_000 + 3001)).ok);
        Assert.True((await account.Earn("StarSeed", 25_000 + 3000)).ok);
        Assert.False((await account.Earn("StarSeed", 1)).ok);
        Assert.Equal(
            50,
            (await account.Ask<CampaignGetProgressResponse>("gameCampaignGetProgress"))
                .campaignProgress
                .tracks[0]
                .highestClearedStageIndex + 1
        );
        // An old stage pays half.
        route.stageIndex = 3;
        Assert.Equal(
            0.5f,
            (
                await account.Ask<CampaignStartRunResponse>(
                    "gameCampaignStartRun",
                    new CampaignStartRunRequest
                    {
                        route = route,
                        amount = OneAccount.RunPrice,
                        idempotencyKey = "b",
                    }
                )
            ).rewardScale
        );
    }

    [Fact]
    public async Task A_reward_is_paid_once_whoever_tells_of_it_first()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        Assert.False((await account.Earn("StarSeed", 800)).ok);
        account.Wait(1);
        // What lies on 10 floors, and the run's own 500.
        Assert.Equal(
            (false, true),
            ((await account.Earn("StarSeed", 3501)).ok, (await account.Earn("StarSeed", 3500)).ok)
        );
        RunConfirmClearResponse clear = await account.Clear("a", 0);
        Assert.Equal((true, 0, 3500), (clear.ok, clear.grantedStarSeed, clear.starSeedBalanceAfter));
    }

    /// <summary>
    /// On one machine without a line, where the device gives the reward itself, and on another one with.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public async Task A_run_that_was_won_on_two_machines_pays_once(bool isToldFirst)
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.Wait(5);
        if (isToldFirst)
            await Reward();
        await account.Clear("a", 0);
        if (!isToldFirst)
            await Reward();
        Assert.Equal(
            500,
            (await account.Earn("StarSeed", 0)).entries.Single(static one => one.currency == "StarSeed").amount
        );

        Task Reward() =>
            account.Ask<WalletMutateCurrencyResponse>(
                "gameWalletMutateCurrency",
                new WalletMutateCurrencyRequest
                {
                    currency = "StarSeed",
                    delta = 500,
                    reason = "StageClear",
                    idempotencyKey = "runReward:a:0:StarSeed",
                }
            );
    }

    /// <summary>Both were without a line, so each device has given its reward itself, under the same key.</summary>
    [Theory, InlineData(5, 250), InlineData(10, 500)]
    public async Task Two_devices_that_tell_late_of_a_run_are_paid_its_better_end(int floors, int seeds)
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.Wait(5);
        await Fall(3);
        await Reward(150);
        if (floors < 10)
            await Fall(floors);
        else
            Assert.True(
                (
                    await account.Ask<RunKeepClearResponse>("gameRunKeepClear", new RunKeepClearRequest { runId = "a" })
                ).ok
            );
        await Reward(seeds);
        Assert.Equal(
            seeds,
            (await account.Earn("StarSeed", 0)).entries.Single(static one => one.currency == "StarSeed").amount
        );

        Task Fall(int floors) =>
            account.Ask<RunRecordDeathV3Response>(
                "gameRunRecordDeath",
                new RunRecordDeathV3Request
                {
                    runId = "a",
                    idempotencyKey = "recordDeath:a",
                    clearedFloors = floors,
                }
            );
        Task Reward(int amount) =>
            account.Ask<WalletMutateCurrencyResponse>(
                "gameWalletMutateCurrency",
                new WalletMutateCurrencyRequest
                {
                    currency = "StarSeed",
                    delta = amount,
                    reason = "StageDefeat",
                    idempotencyKey = "runReward:a:0:StarSeed",
                }
            );
    }

    /// <summary>It has ended before the server knew how many floors that were.</summary>
    [Fact]
    public async Task A_run_that_was_lost_long_ago_pays_nothing_more()
    {
        string folder = Directory.CreateTempSubdirectory("books-tests-").FullName,
            file = Path.Combine(folder, "accounts.db");
        await using (OneAccount account = await OneAccount.Start(file))
        {
            await account.Enter(0, "a");
            account.Wait(5);
            Assert.Equal(150, (await account.Fall("a", 3)).grantedStarSeed);
            await account.Earn("StarSeed", 4 * 300);
            Assert.False((await account.Earn("StarSeed", 1)).ok);
        }
        using (var database = new SqliteConnection($"Data Source={file};Pooling=false"))
        {
            database.Open();
            using SqliteCommand forget = database.CreateCommand();
            forget.CommandText =
                """update entries set text = replace(text, '"cleared":3,', '') where text like '%"cleared":3,%'; """
                + """delete from entries where name like 'gameRunRecordDeath/%'""";
            Assert.Equal(2, forget.ExecuteNonQuery());
        }
        await using (OneAccount account = await OneAccount.Start(file))
        {
            account.Wait(15);
            RunRecordDeathV3Response again = await account.Fall("a", 3);
            Assert.Equal(
                (true, true, true, 150, 1),
                (again.ok, again.idempotent, again.rewardIdempotent, again.grantedStarSeed, again.deathCount)
            );
            Assert.False((await account.Earn("StarSeed", 1)).ok);
        }
        Directory.Delete(folder, recursive: true);
    }

    [Theory, InlineData(9.0 / 24), InlineData(30), InlineData(365)]
    public async Task A_clock_that_was_ahead_once_costs_neither_a_clear_nor_stamina(double daysAhead)
    {
        await using OneAccount account = await OneAccount.Start();
        DateTimeOffset right = account.Clock.GetUtcNow();
        account.Clock.Advance(TimeSpan.FromDays(daysAhead));
        await account.Enter(0, "a");
        account.Wait(1);
        Assert.True((await account.Clear("a", 0)).ok);
        await account.Earn("preservedFood", 1);
        account.Clock.AdjustTime(right);
        // It is right again while he plays the next one.
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await account.Clear((await account.Enter(1, "b")).runId, 1)).error);
        account.Wait(1);
        Assert.True((await account.Clear("b", 1)).ok);
        account.Wait(9);
        Assert.Equal(32, (await account.Ask<WalletSatietyResponse>("walletGetSatiety")).satiety);
    }

    [Fact]
    public async Task Only_developers_write_their_own_progress()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(
            -1,
            (
                await account.Ask<MergeHighestNormalStageClearedResponse>(
                    "saveMergeHighestNormalStageCleared",
                    new MergeHighestNormalStageClearedRequest { highestNormalStageCleared = 30 }
                )
            ).highestNormalStageCleared
        );
        Assert.Equal(
            403,
            (
                await account.Player.Send(
                    "saveMergeHighestNormalStageCleared",
                    """{"highestNormalStageCleared":30,"devCheatSetAuthority":true}"""
                )
            ).Status
        );
        Assert.Equal(
            (true, false),
            (
                (await account.Ask<TutorialSetDoneResponse>("tutorialSetDone")).changed,
                (await account.Ask<TutorialSetDoneResponse>("tutorialSetDone")).changed
            )
        );
    }
}
