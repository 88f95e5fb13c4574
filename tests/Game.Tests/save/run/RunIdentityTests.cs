/*
 * Checks how a run gets its id and seeds, when it keeps them, and what beginning it resets. The id
 * and seeds are made before the run starts, by EnsureClientRunSessionForNormalRun or by
 * PrepareClientRunSessionForCampaignEntry; BeginRun then marks it as in progress and keeps the id.
 * The tests share no run: xUnit creates the class anew for each of them, and with it a driver.
 */
using System.Text.RegularExpressions;
using Xunit;

public sealed partial class RunIdentityTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Read anew at each use, because the instance belongs to the game that the driver has started.
    /// </summary>
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static ActiveRunData Run => Save.ActiveRun;

    /// <summary>The server computes them too.</summary>
    [Theory]
    [InlineData("abc", 440_920_331)]
    [InlineData("", 723_336_619)]
    [InlineData(null, 723_336_619)]
    public void Seeds_follow_from_texts(string? text, long seed) => Assert.Equal(seed, StableHash.Of(text, "runSeed"));

    [Fact]
    public void A_normal_run_gets_its_name_and_seeds_once()
    {
        Assert.True(Save.EnsureClientRunSessionForNormalRun(1, "test"));
        string id = Run.runId;
        long seed = Run.runSeed;
        long cards = Run.karmaRng.seed;
        Assert.Matches(ClientRun(), id);
        // The seed for karma cards is not drawn separately. It is the hash of the run's seed and
        // the player type, here 1, so the same run always gets the same cards seed.
        Assert.Equal(
            (true, StableHash.Of($"{seed}|karma|player:1", ""), 1),
            (seed > 0, cards, Run.karmaRng.playerType)
        );
        // The id exists already, so the call returns false and the other player type, 2, changes
        // nothing.
        Assert.False(Save.EnsureClientRunSessionForNormalRun(2, "test"));
        Assert.Equal((id, seed, cards), (Run.runId, Run.runSeed, Run.karmaRng.seed));
    }

    [Fact]
    public void Other_modes_need_none_and_a_run_that_goes_on_keeps_what_it_has()
    {
        Save.Progress.gameMode = GameModeType.Classic;
        Assert.False(Save.EnsureClientRunSessionForNormalRun(0, "test"));
        Assert.Equal("", Run.runId);
        Save.Progress.gameMode = GameModeType.Normal;
        // A run in progress that has an id but no seed is left alone: the seed stays 0 and no
        // karma seed is issued, since new seeds would change a run halfway.
        Run.runId = "old";
        Run.runInProgress = true;
        Assert.True(Save.EnsureClientRunSessionForNormalRun(0, "test"));
        Assert.Equal(("old", 0, false), (Run.runId, Run.runSeed, Run.karmaRng.IsIssued));
    }

    [Fact]
    public void Another_stage_is_another_run()
    {
        Save.PrepareClientRunSessionForCampaignEntry(Stage(3), 0);
        string first = Run.runId;
        long seed = Run.runSeed;
        // Preparing the same stage again before the run begins keeps both id and seed.
        Save.PrepareClientRunSessionForCampaignEntry(Stage(3), 0);
        Assert.Equal((first, seed, 3), (Run.runId, Run.runSeed, Run.normalStageIndex));
        Save.PrepareClientRunSessionForCampaignEntry(Stage(4), 0);
        Assert.NotEqual((first, 3), (Run.runId, Run.campaignRoute?.stageIndex));
        // A route that names no chapter or stage is refused with an exception.
        Assert.Throws<ArgumentException>(() => Save.PrepareClientRunSessionForCampaignEntry(new(), 0));
        Save.BeginRun();
        // Once the run has begun it can't be swapped for another stage.
        Assert.Throws<InvalidOperationException>(() => Save.PrepareClientRunSessionForCampaignEntry(Stage(4), 0));

        static CampaignStageRoute Stage(int index) => new() { chapterId = "main_001", stageIndex = index };
    }

    [Fact]
    public void A_run_that_begins_has_used_nothing_yet()
    {
        Save.EnsureClientRunSessionForNormalRun(0, "test");
        string id = Run.runId;
        // A negative count is treated as 0 before the new run is added, so -4 becomes 1 and not
        // -3.
        Save.Local.runCount = -4;
        Run.continueUsed = true;
        Run.continueUsedCount = 2;
        Run.adReviveUsed = true;
        Run.stageBossDefeated = true;
        Run.nextPickupSpawnSeq = 9;
        Save.BeginRun();
        Assert.Equal((1, true, id), (Save.Local.runCount, Run.runInProgress, Run.runId));
        Assert.Equal(
            (false, 0, false, false, 0),
            (Run.continueUsed, Run.continueUsedCount, Run.adReviveUsed, Run.stageBossDefeated, Run.nextPickupSpawnSeq)
        );
    }

    /// <summary>
    /// The anchors cover the whole text: the prefix, a hex part of any length, and exactly 32
    /// lowercase hex digits.
    /// </summary>
    [GeneratedRegex(@"\Arun_client_[0-9a-f]+_[0-9a-f]{32}\z")]
    private static partial Regex ClientRun();
}
