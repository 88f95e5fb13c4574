using Microsoft.Data.Sqlite;
using Xunit;

/// <summary>Runs of which the server hears later than of what came after them, or from two machines.</summary>
public sealed class LateRunsTests
{
    /// <summary>What a run on the first stage pays in star seeds, for each cleared floor and for a victory.</summary>
    const int ForFloor = 50,
        ForVictory = 10 * ForFloor;

    /// <summary>So many star seeds can be found on a floor at most.</summary>
    const int LyingOnFloor = 300;

    /// <summary>The server believes in no victory that took less.</summary>
    const double ShortestRunMinutes = 0.5;

    /// <summary>He has won without a line, after he had fallen in the same run on another machine.</summary>
    [Fact]
    public async Task A_victory_that_is_told_too_late_opens_its_stage_and_pays_the_rest()
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.WaitMinutes(ShortestRunMinutes);
        Assert.Equal(3 * ForFloor, (await account.Fall("a", 3)).grantedStarSeed);
        Assert.Equal("", await Keep(account, "a"));
        Assert.Equal("", await Keep(account, "a"));
        RunConfirmClearResponse clear = await account.Clear("a", 0);
        Assert.Equal((true, true), (clear.ok, clear.idempotent));
        Assert.Equal((0, ForVictory), (clear.highestNormalStageCleared, clear.starSeedBalanceAfter));
        // What lies on the floors of the run can be found only once.
        await account.FindAll("StarSeed", 10 * LyingOnFloor);
        Assert.True((await account.Enter(1)).ok);
    }

    [Fact]
    public async Task A_victory_is_told_late_only_of_a_run_that_was_lost_and_could_be_won_by_now()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal("ERR_RUN_SESSION_PENDING", await Keep(account, "never paid"));
        await account.Enter(0, "a");
        account.WaitMinutes(ShortestRunMinutes - 0.1);
        Assert.Equal("ERR_RUN_ALREADY_ENDED", await Keep(account, "a"));
        await account.Fall("a", 3);
        Assert.Equal("ERR_RUN_SESSION_PENDING", await Keep(account, "a"));
        // Three of the floors were walked on the other machine meanwhile, which doesn't make the run shorter.
        account.WaitMinutes(0.1);
        Assert.Equal("", await Keep(account, "a"));
    }

    /// <summary>
    /// One machine had no line, so the device has given the reward itself. The other one had a line.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public async Task A_run_that_was_won_on_two_machines_pays_once(bool isToldFirst)
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.WaitMinutes(5);
        if (isToldFirst)
            await Reward(account, ForVictory, "StageClear");
        await account.Clear("a", 0);
        if (!isToldFirst)
            await Reward(account, ForVictory, "StageClear");
        Assert.Equal(ForVictory, await account.Balance("StarSeed"));
    }

    /// <summary>Both machines were without a line, so each has given its reward itself, under the same key.</summary>
    [Theory, InlineData(5, 5 * ForFloor), InlineData(10, ForVictory)]
    public async Task Two_devices_that_tell_late_of_a_run_are_paid_its_better_end(int floors, int seeds)
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Enter(0, "a");
        account.WaitMinutes(5);
        await Fall(3);
        await Reward(account, 3 * ForFloor, "StageDefeat");
        if (floors < 10)
            await Fall(floors);
        else
            Assert.Equal("", await Keep(account, "a"));
        await Reward(account, seeds, "StageDefeat");
        Assert.Equal(seeds, await account.Balance("StarSeed"));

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
    }

    /// <summary>
    /// An old run has no number of cleared floors, and its answer is forgotten: the test takes both out of the
    /// database.
    /// </summary>
    [Fact]
    public async Task A_run_that_was_lost_long_ago_pays_nothing_more()
    {
        using var folder = new TestFolder();
        string file = folder["accounts.db"];
        await using (OneAccount account = await OneAccount.Start(file))
        {
            await account.Enter(0, "a");
            account.WaitMinutes(5);
            Assert.Equal(3 * ForFloor, (await account.Fall("a", 3)).grantedStarSeed);
            // What lay on those floors, and on the one on which he fell.
            await account.Earn("StarSeed", 4 * LyingOnFloor);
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
            // The clock began anew with the server.
            account.WaitMinutes(15);
            RunRecordDeathV3Response again = await account.Fall("a", 3);
            Assert.Equal(
                (true, true, true, 3 * ForFloor, 1),
                (again.ok, again.idempotent, again.rewardIdempotent, again.grantedStarSeed, again.deathCount)
            );
            Assert.False((await account.Earn("StarSeed", 1)).ok);
        }
    }

    /// <summary>Tells that the run was won all the same. Returns why the server doesn't believe it.</summary>
    static async Task<string> Keep(OneAccount account, string run) =>
        (await account.Ask<RunKeepClearResponse>("gameRunKeepClear", new RunKeepClearRequest { runId = run })).error;

    /// <summary>What a device that had no line has given for the run by itself.</summary>
    static Task Reward(OneAccount account, int seeds, string reason) =>
        account.Ask<WalletMutateCurrencyResponse>(
            "gameWalletMutateCurrency",
            new WalletMutateCurrencyRequest
            {
                currency = "StarSeed",
                delta = seeds,
                reason = reason,
                idempotencyKey = "runReward:a:0:StarSeed",
            }
        );
}
