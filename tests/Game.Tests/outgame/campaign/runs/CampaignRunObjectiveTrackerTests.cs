/*
 * Checks how the static run tracker counts hits and times a boss, through the snapshots it makes
 * for a stage route. The tracker has no instance of its own here, so each test starts a game first
 * and then calls BeginRun, the Record methods and CreateSnapshot in that order. Normal stages have
 * a capped count that is stored per run id, while hard stages count on without storing.
 */
using Xunit;
using Tracker = CampaignRunObjectiveTracker;

public sealed class CampaignRunObjectiveTrackerTests
{
    /// <summary>The star for few hits allows ten, so one more tells enough.</summary>
    const int MostCounted = 11;

    /// <summary>
    /// Both games of the first test get these files, which is how the second one can find the hits
    /// of the first.
    /// </summary>
    readonly ForgetfulFiles _disk = new();

    [Fact]
    public void Hits_are_counted_from_the_start_of_a_run_and_outlive_the_game()
    {
        using (GameDriver driver = GameDriver.Start("dim", files: _disk))
        {
            ActiveRunData run = driver.Find<SaveLoadDataManager>().ActiveRun;
            run.runId = "a";
            run.campaignRoute = Stage();
            TakeHits(1);
            Tracker.BeginRun(run.campaignRoute);
            // Fifteen hits go past the limit, so the run data and the snapshot both stop at 11.
            TakeHits(15);
            Assert.Equal(MostCounted, run.campaignObjectivePlayerHitCount);
            Assert.Equal(MostCounted, Tracker.CreateSnapshot(Stage()).playerHitCount);
            // Other stages know nothing of them.
            Assert.Equal(0, Tracker.CreateSnapshot(Stage(CampaignDifficulty.Hard)).playerHitCount);
            Assert.False(Tracker.CreateSnapshot(null).metricsComplete);
        }
        using GameDriver next = GameDriver.Start("dim", files: _disk);
        // The stored hits are found by run id before anything is restored. An unknown id gives 0.
        Assert.Equal(MostCounted, CountedHits.Instance.Of("a"));
        Assert.Equal(0, CountedHits.Instance.Of("b"));
        // Continuing the stage brings the stored count back into the tracker, so the snapshot
        // starts from 11 again and not from 0.
        Tracker.RestoreForContinue(Stage(), 40);
        Assert.Equal(MostCounted, Tracker.CreateSnapshot(Stage()).playerHitCount);
    }

    /// <summary>They have no stars, so the number is only for the report.</summary>
    [Fact]
    public void Hits_on_hard_stages_are_all_counted_and_none_is_kept()
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.Find<SaveLoadDataManager>().ActiveRun.runId = "a";
        Tracker.BeginRun(Stage(CampaignDifficulty.Hard));
        TakeHits(15);
        Assert.Equal(15, Tracker.CreateSnapshot(Stage(CampaignDifficulty.Hard)).playerHitCount);
        Assert.Equal(0, CountedHits.Instance.Of("a"));
    }

    [Fact]
    public void A_boss_is_timed_once_from_the_start_of_the_fight()
    {
        using GameDriver driver = GameDriver.Start("dim");
        Tracker.BeginRun(Stage());
        // A defeat without a begun fight is ignored, and the time stays at -1.
        Tracker.RecordBossDefeated();
        Assert.Equal(-1, Tracker.CreateSnapshot(Stage()).bossDefeatElapsedMilliseconds);
        Tracker.BeginBossEncounter();
        driver.Run(2);
        Tracker.BeginBossEncounter();
        driver.Game.Clock.Pause(this);
        driver.Run(3);
        driver.Game.Clock.Release(this);
        driver.Run(1);
        Tracker.RecordBossDefeated();
        driver.Run(1);
        Tracker.RecordBossDefeated();
        // Two seconds before the pause and one after it make 3000. The paused three seconds don't
        // count, the second begin doesn't restart the time, and the second defeat a second later
        // doesn't replace it.
        Assert.Equal(3000, Tracker.CreateSnapshot(Stage()).bossDefeatElapsedMilliseconds);
        Tracker.CompleteRun(Stage());
        Assert.False(Tracker.IsTracking);
    }

    static CampaignStageRoute Stage(CampaignDifficulty difficulty = CampaignDifficulty.Normal) =>
        new()
        {
            chapterId = "main_001",
            difficulty = difficulty,
            stageIndex = 3,
        };

    static void TakeHits(int count)
    {
        for (int hit = 0; hit < count; hit++)
            Tracker.RecordPlayerHit();
    }
}
