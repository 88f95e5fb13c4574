using Xunit;

public sealed class RunsTests
{
    [Fact]
    public async Task A_victory_opens_the_next_stage_and_is_rewarded_once()
    {
        await using OneAccount account = await OneAccount.Start();
        WalletSatietyResponse paid = await account.Enter(0, "a");
        Assert.Equal(
            (true, "a", 7L, 8L, 50 - OneAccount.RunPrice, 3, 3),
            (paid.ok, paid.runId, paid.runSeed, paid.karmaRngSeed, paid.satiety, paid.goldenKey, paid.dimensionKey)
        );
        account.WaitMinutes(5);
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
                await account.Balance("StarSeed")
            )
        );
        Assert.True((await account.Enter(1)).ok);
    }

    [Fact]
    public async Task Who_has_fallen_is_paid_his_floors_and_gets_no_further_in_that_run()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.WaitMinutes(5);
        RunRecordDeathV3Response lost = await account.Fall("a", 4);
        Assert.Equal((true, 1, 200), (lost.ok, lost.deathCount, lost.grantedStarSeed));
        Assert.Equal("ERR_RUN_ALREADY_DEFEATED", (await account.Clear("a", 0)).error);
        // On another machine that run goes no further, either.
        Assert.Equal("ERR_RUN_ID_MISMATCH", (await Reach(account, "a", 5)).error);
    }

    [Fact]
    public async Task A_restart_of_the_server_loses_neither_a_run_nor_how_far_he_came()
    {
        using var folder = new TestFolder();
        string file = folder["accounts.db"];
        await using (OneAccount account = await OneAccount.Start(file))
        {
            await account.Enter(0, "a");
            account.WaitMinutes(5);
            Assert.Equal(4, (await Reach(account, "a", 4)).checkpointFloor);
            await account.Clear("a", 0);
            await account.Enter(1, "b");
            account.WaitMinutes(5);
            // One floor of a later stage is worth more.
            Assert.Equal(400, (await account.Fall("b", 4)).grantedStarSeed);
            await account.Enter(1, "c");
        }
        await using (OneAccount account = await OneAccount.Start(file))
        {
            // The clock began anew with the server.
            account.WaitMinutes(15);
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
            SaveSnapshotRunStats runs = snapshot.serverFields.runStats;
            Assert.Equal(
                ("", 1, 2, 1, 4),
                (
                    snapshot.json,
                    snapshot.serverFields.highestNormalStageCleared,
                    runs.clearCount,
                    runs.deathCount,
                    Assert.Single(snapshot.serverFields.bestSurviveFloorsByStage).bestFloor1Based
                )
            );
        }
    }

    [Fact]
    public async Task A_run_has_to_be_unlocked_paid_and_walked()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("ERR_NORMAL_STAGE_LOCKED", (await account.Enter(1)).error);
        Assert.Equal("ERR_INVALID_AMOUNT", (await account.Enter(0, amount: 0)).error);
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await account.Clear("never paid", 0)).error);
        Assert.True((await account.Enter(0, "a")).ok);
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await account.Clear("a", 0)).error);
        account.WaitMinutes(1);
        Assert.Equal("ERR_RUN_STAGE_MISMATCH", (await account.Clear("a", 1)).error);
        Assert.True((await account.Clear("a", 0)).ok);
        // Whoever has played without a line tells of his runs all at once, in their order.
        account.WaitMinutes(10);
        for (int stage = 1; stage < 4; stage++)
        {
            Assert.True((await account.Enter(stage, $"{stage}")).ok);
            Assert.True((await account.Clear($"{stage}", stage)).ok);
        }
    }

    [Fact]
    public async Task A_run_costs_stamina_that_comes_back_with_time_or_when_it_could_not_begin()
    {
        await using OneAccount account = await OneAccount.Start();
        for (int run = 0; run < 4; run++)
            await account.Enter(0);
        account.WaitMinutes(11);
        WalletSatietyResponse broke = await account.Enter(0, "e");
        Assert.Equal((true, 2), (broke.ok, broke.satiety));
        broke = await account.Enter(0);
        Assert.Equal(
            (false, "ERR_NOT_ENOUGH_SATIETY", 2, 50, 3),
            (broke.ok, broke.error, broke.satiety, broke.maxSatiety, broke.goldenKey)
        );
        RunAbortRoomInstantiateFailureResponse refund = await account.Ask<RunAbortRoomInstantiateFailureResponse>(
            "runAbortRoomInstantiateFailure",
            new RunAbortRoomInstantiateFailureRequest { runId = "e", idempotencyKey = "abort" }
        );
        Assert.Equal((true, 10, 12), (refund.runAborted, refund.refundedSatiety, refund.satiety));
        // Stamina that came back doesn't count as food that he has eaten.
        Assert.Equal(4 * OneAccount.RunPrice, (await account.Satiety()).achievementLifetimeSatietySpent);
        account.WaitDays(1);
        Assert.Equal(50, (await account.Satiety()).satiety);
    }

    [Fact]
    public async Task A_run_is_one_run_whatever_it_is_asked_by()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal((true, false, 40), await Start("a", 1));
        Assert.Equal((true, true, 40), await Start("a", 1));
        WalletSatietyResponse toldLater = await account.Ask<WalletSatietyResponse>(
            "gameWalletSpendSatiety",
            new WalletSpendSatietyRequest
            {
                amount = 10,
                clientRunId = "a",
                idempotencyKey = "told later",
            }
        );
        Assert.Equal((true, 40), (toldLater.idempotent, (await account.Satiety()).satiety));
        // Until a floor was walked, another multiplier costs the difference.
        Assert.Equal((true, true, 10), await Start("a", 4));
        Assert.Equal((true, true, 30), await Start("a", 2));
        account.WaitMinutes(5);
        await account.Ask<SaveCheckpointResponse>(
            "saveCheckpoint",
            new SaveCheckpointRequest { runId = "a", nextFloor = 1 }
        );
        Assert.Equal((false, true, 31), await Start("a", 1));
        // A run that was given back doesn't begin when its payment arrives at last.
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
    }

    [Fact]
    public async Task A_reward_is_paid_once_whoever_tells_of_it_first()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        Assert.False((await account.Earn("StarSeed", 800)).ok);
        account.WaitMinutes(1);
        // What lies on 10 floors, and the run's own 500.
        Assert.Equal(
            (false, true),
            ((await account.Earn("StarSeed", 3501)).ok, (await account.Earn("StarSeed", 3500)).ok)
        );
        RunConfirmClearResponse clear = await account.Clear("a", 0);
        Assert.Equal((true, 0, 3500), (clear.ok, clear.grantedStarSeed, clear.starSeedBalanceAfter));
    }

    [Theory, InlineData(9.0 / 24), InlineData(30), InlineData(365)]
    public async Task A_clock_that_was_ahead_once_costs_neither_a_clear_nor_stamina(double daysAhead)
    {
        await using OneAccount account = await OneAccount.Start();
        DateTimeOffset right = account.Clock.GetUtcNow();
        account.Clock.Advance(TimeSpan.FromDays(daysAhead));
        await account.Enter(0, "a");
        account.WaitMinutes(1);
        Assert.True((await account.Clear("a", 0)).ok);
        Assert.True((await account.Collect("preservedFood", 1)).ok);
        account.Clock.AdjustTime(right);
        // The clock is right again while he plays the next run.
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await account.Clear((await account.Enter(1, "b")).runId, 1)).error);
        account.WaitMinutes(1);
        Assert.True((await account.Clear("b", 1)).ok);
        account.WaitMinutes(9);
        // In ten minutes 2 have grown back.
        Assert.Equal(50 - 2 * OneAccount.RunPrice + 2, (await account.Satiety()).satiety);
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
    }

    [Fact]
    public async Task The_first_lessons_end_once()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(
            (true, false),
            (
                (await account.Ask<TutorialSetDoneResponse>("tutorialSetDone")).changed,
                (await account.Ask<TutorialSetDoneResponse>("tutorialSetDone")).changed
            )
        );
    }

    static Task<SaveCheckpointResponse> Reach(OneAccount account, string run, int floor) =>
        account.Ask<SaveCheckpointResponse>(
            "saveCheckpoint",
            new SaveCheckpointRequest
            {
                runId = run,
                nextFloor = floor,
                stageType = (int)StageType.Prison,
                survivedFloor1Based = floor,
            }
        );
}
