/*
 * Plays runs of one player against the server and checks what each answer says about stamina,
 * rewards and progress. A run is paid for by Enter or Start, then the test moves the account's
 * clock, then Clear or Fall ends the run under the same run id. The wait matters, because a
 * victory told right after the start is answered with ERR_RUN_SESSION_PENDING. Several tests send
 * a call twice, to see that the second answer is marked idempotent and pays nothing more. Every
 * test starts an account of its own, so the run id "a" can serve in nearly all of them.
 */
using Xunit;

public sealed class RunsTests
{
    /// <summary>The stamina that everybody begins with, which is also the most that grows back.</summary>
    const int FirstStamina = 50;

    /// <summary>What a floor of the first stage pays.</summary>
    const int SeedsOfFloor = 50;

    [Fact]
    public async Task A_run_costs_stamina_and_keeps_the_seeds_that_the_device_has_drawn()
    {
        await using OneAccount account = await OneAccount.Start();
        WalletSatietyResponse paid = await account.Enter(0, "a");
        Assert.Equal((true, "a", FirstStamina - OneAccount.RunPrice), (paid.ok, paid.runId, paid.satiety));
        // This test sets neither 7 nor 8 itself, so both have to agree with what OneAccount.Enter
        // sends for the run.
        Assert.Equal((7L, 8L), (paid.runSeed, paid.karmaRngSeed));
        Assert.Equal((3, 3), (paid.goldenKey, paid.dimensionKey));
    }

    [Fact]
    public async Task A_victory_opens_the_next_stage_and_is_rewarded_once()
    {
        // Ten floors at 50 each make 500. The balance further down must still be 500 after the
        // second Clear, not 1000.
        const int Seeds = 10 * SeedsOfFloor;
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.WaitMinutes(5);
        RunConfirmClearResponse clear = await account.Clear("a", 0);
        Assert.Equal((true, 0, Seeds), (clear.ok, clear.highestNormalStageCleared, clear.grantedStarSeed));
        // Only the first victory on a stage brings gems.
        Assert.Equal("StarGem", Assert.Single(clear.grantedClearRewards).itemType);
        RunConfirmClearResponse again = await account.Clear("a", 0);
        Assert.Equal((true, true), (again.ok, again.idempotent));
        Assert.Equal(Seeds, await account.Balance("StarSeed"));
        // Stage 1 is locked for a new account, so this succeeds only because the victory on stage
        // 0 was recorded.
        Assert.True((await account.Enter(1)).ok);
    }

    /// <summary>
    /// A defeat closes the run for both ways of going on: Clear and a checkpoint are each refused,
    /// with different errors. Four cleared floors pay 4 * 50 = 200.
    /// </summary>
    [Fact]
    public async Task Who_has_fallen_is_paid_his_floors_and_gets_no_further_in_that_run()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.WaitMinutes(5);
        RunRecordDeathV3Response lost = await account.Fall("a", 4);
        Assert.Equal((true, 1, 4 * SeedsOfFloor), (lost.ok, lost.deathCount, lost.grantedStarSeed));
        Assert.Equal("ERR_RUN_ALREADY_DEFEATED", (await account.Clear("a", 0)).error);
        // On another machine that run goes no further, either.
        Assert.Equal("ERR_RUN_ID_MISMATCH", (await Reach(account, "a", 5)).error);
    }

    /// <summary>
    /// Leaves three runs in the database: "a" won, "b" lost and "c" still open. The second server
    /// has to know all of them from the file alone.
    /// </summary>
    [Fact]
    public async Task A_restart_of_the_server_loses_neither_a_run_nor_how_far_he_came()
    {
        using var folder = new TestFolder();
        string file = folder["accounts.db"];
        // The block disposes of the first account before the second one opens the same file.
        await using (OneAccount account = await OneAccount.Start(file))
        {
            await account.Enter(0, "a");
            account.WaitMinutes(5);
            Assert.Equal(4, (await Reach(account, "a", 4)).checkpointFloor);
            await account.Clear("a", 0);
            await account.Enter(1, "b");
            account.WaitMinutes(5);
            // A floor of the second stage is worth twice as much.
            Assert.Equal(4 * 2 * SeedsOfFloor, (await account.Fall("b", 4)).grantedStarSeed);
            // Stays open across the restart, so that the second server has a run to go on with and
            // to confirm.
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
            // Raises the highest cleared stage from 0 to 1, which the late answer for "a" must not
            // lower again.
            Assert.Equal(1, (await account.Clear("c", 1)).highestNormalStageCleared);
            // An answer that was missed long ago doesn't take back what came after it.
            RunConfirmClearResponse old = await account.Clear("a", 0);
            Assert.Equal((true, true), (old.idempotent, old.rewardIdempotent));
            // The reward is the 500 of the old victory, while the highest stage is today's 1 and
            // not the 0 that was told then.
            Assert.Equal((10 * SeedsOfFloor, 1), (old.grantedStarSeed, old.highestNormalStageCleared));
            Assert.True((await account.Enter(2)).ok);
            SaveSnapshotResponse snapshot = await account.Ask<SaveSnapshotResponse>("saveGetSnapshot");
            SaveSnapshotServerFields known = snapshot.serverFields;
            Assert.Equal("", snapshot.json);
            Assert.Equal(1, known.highestNormalStageCleared);
            // The two victories are "a" and "c", the defeat is "b". Asking again for "a" has not
            // been counted as a third victory.
            Assert.Equal((2, 1), (known.runStats.clearCount, known.runStats.deathCount));
            Assert.Equal(4, Assert.Single(known.bestSurviveFloorsByStage).bestFloor1Based);
        }
    }

    /// <summary>
    /// Walks through the refusals in the order in which a run can meet them. The refused calls must
    /// leave nothing behind: "a" can still be entered after them, and still be won after a Clear
    /// that named the wrong stage.
    /// </summary>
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
        // The clock stands still in this loop, so the ten minutes before it have to suffice for
        // all three runs. Each Clear must precede the next Enter, since it unlocks the following
        // stage.
        for (int stage = 1; stage < 4; stage++)
        {
            Assert.True((await account.Enter(stage, $"{stage}")).ok);
            Assert.True((await account.Clear($"{stage}", stage)).ok);
        }
    }

    /// <summary>
    /// The run id decides whether a run was paid, not the idempotency key: the last request has a
    /// key of its own, "told later", yet takes nothing from the 40 that are left.
    /// </summary>
    [Fact]
    public async Task A_run_is_paid_once_whichever_function_is_asked_for_it()
    {
        const int Left = FirstStamina - 10;
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal((true, false, Left), await Start(account, "a", multiplier: 1));
        Assert.Equal((true, true, Left), await Start(account, "a", multiplier: 1));
        WalletSatietyResponse toldLater = await account.Ask<WalletSatietyResponse>(
            "gameWalletSpendSatiety",
            new WalletSpendSatietyRequest
            {
                amount = 10,
                clientRunId = "a",
                idempotencyKey = "told later",
            }
        );
        Assert.True(toldLater.idempotent);
        Assert.Equal(Left, (await account.Satiety()).satiety);
    }

    /// <summary>
    /// Start sends the same key for each multiplier, so the server has to compare amounts: from 1
    /// to 4 it takes 30 more (50 - 40 = 10 left), from 4 to 2 it gives 20 back (30 left).
    /// </summary>
    [Fact]
    public async Task Until_a_floor_was_walked_another_multiplier_costs_the_difference()
    {
        await using OneAccount account = await OneAccount.Start();
        await Start(account, "a", multiplier: 1);
        Assert.Equal((true, true, FirstStamina - 4 * 10), await Start(account, "a", multiplier: 4));
        Assert.Equal((true, true, FirstStamina - 2 * 10), await Start(account, "a", multiplier: 2));
        // Meanwhile one has grown back.
        account.WaitMinutes(5);
        await account.Ask<SaveCheckpointResponse>(
            "saveCheckpoint",
            new SaveCheckpointRequest { runId = "a", nextFloor = 1 }
        );
        // The checkpoint has fixed the multiplier at 2. The change is refused and stamina stays at
        // 30 + 1 = 31, where a refund would have made it 41.
        Assert.Equal((false, true, FirstStamina - 2 * 10 + 1), await Start(account, "a", multiplier: 1));
    }

    /// <summary>
    /// The refund comes before the payment it belongs to. The late payment then counts as already
    /// settled, so the run doesn't begin and all 50 stamina remain.
    /// </summary>
    [Fact]
    public async Task A_run_that_was_given_back_does_not_begin_when_its_payment_arrives_at_last()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.GiveBack("a");
        Assert.Equal((false, true, FirstStamina), await Start(account, "a", multiplier: 1));
    }

    [Fact]
    public async Task A_reward_is_paid_once_whoever_tells_of_it_first()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        // Right after the start no time has passed in which so much could be found. The same
        // account may have far more a minute later.
        Assert.False((await account.Earn("StarSeed", 800)).ok);
        account.WaitMinutes(1);
        // What lies on the ten floors, and what they pay.
        const int Seeds = 10 * 300 + 10 * SeedsOfFloor;
        await account.FindAll("StarSeed", Seeds);
        RunConfirmClearResponse clear = await account.Clear("a", 0);
        // Everything the run can yield, 3000 + 500 = 3500, was already credited, so the victory
        // grants 0 and the balance stays at 3500.
        Assert.Equal((true, 0, Seeds), (clear.ok, clear.grantedStarSeed, clear.starSeedBalanceAfter));
    }

    /// <summary>
    /// The cases put the clock 9 hours, 30 days and 365 days ahead. What was stored under the wrong
    /// time must not block the next run or the growth of stamina once the clock has gone back.
    /// </summary>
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
        // Sets the clock back to the moment before the jump, so the first run now lies in the
        // future.
        account.Clock.AdjustTime(right);
        // The clock is right again while he plays the next run.
        Assert.Equal("ERR_RUN_SESSION_PENDING", (await account.Clear((await account.Enter(1, "b")).runId, 1)).error);
        account.WaitMinutes(1);
        Assert.True((await account.Clear("b", 1)).ok);
        account.WaitMinutes(9);
        // In ten minutes 2 have grown back.
        Assert.Equal(FirstStamina - 2 * OneAccount.RunPrice + 2, (await account.Satiety()).satiety);
    }

    /// <summary>
    /// Without the flag the 30 is ignored and the answer shows -1, the value of an account that has
    /// cleared nothing. With the flag the request is refused outright; it is sent as raw JSON so
    /// that the status 403 can be read.
    /// </summary>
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
        Assert.True((await account.Ask<TutorialSetDoneResponse>("tutorialSetDone")).changed);
        Assert.False((await account.Ask<TutorialSetDoneResponse>("tutorialSetDone")).changed);
    }

    /// <summary>
    /// Tells the server that the player has come to a floor, and hands back the answer unchecked,
    /// so that callers can look at a refusal as well.
    /// </summary>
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

    /// <returns>Whether the run begins, whether it was paid before, and the stamina that is left.</returns>
    static async Task<(bool Begins, bool WasPaid, int Stamina)> Start(OneAccount account, string run, int multiplier)
    {
        // The amount follows the multiplier, ten stamina for each, but the key depends on the run
        // alone. Calling this twice for one run is therefore a repetition to the server, even with
        // another multiplier.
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
