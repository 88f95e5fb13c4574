/*
 * Tests how the static tracker counts hits and times the boss for the goals of a stage. BeginRun
 * starts the measuring for a route, the Record methods add to it, and CreateSnapshot reads the
 * result for the route it is given. The first test starts two drivers one after the other on the
 * same files, to show what outlives a closed game.
 */
using Xunit;
using Tracker = CampaignRunObjectiveTracker;

public sealed class CampaignRunObjectiveTrackerTests
{
    readonly ForgetfulFiles _disk = new();

    static CampaignStageRoute Stage(CampaignDifficulty difficulty = CampaignDifficulty.Normal) =>
        new()
        {
            chapterId = "main_001",
            difficulty = difficulty,
            stageIndex = 3,
        };

    [Fact]
    public void Hits_are_kept_at_once_and_one_more_than_allowed_tells_enough()
    {
        using (GameDriver driver = GameDriver.Start("dim", files: _disk))
        {
            ActiveRunData run = driver.Find<SaveLoadDataManager>().ActiveRun;
            run.runId = "a";
            run.campaignRoute = Stage();
            Tracker.RecordPlayerHit();
            Tracker.BeginRun(run.campaignRoute);
            // Of these 15 hits 11 are kept, one above the limit, since further ones can't change
            // whether the goal is met.
            for (int hit = 0; hit < 15; hit++)
                Tracker.RecordPlayerHit();
            Assert.Equal(11, run.campaignObjectivePlayerHitCount);
            Assert.Equal(11, Tracker.CreateSnapshot(Stage()).playerHitCount);
            // A snapshot for another route than the tracked one holds no hits.
            Assert.Equal(0, Tracker.CreateSnapshot(Stage(CampaignDifficulty.Hard)).playerHitCount);
            Assert.False(Tracker.CreateSnapshot(null).metricsComplete);
        }
        using GameDriver next = GameDriver.Start("dim", files: _disk);
        // The save was never asked to be written here, yet the second game finds the hits of run
        // "a" in the files that both share.
        Assert.Equal((11, 0), (CountedHits.Instance.Of("a"), CountedHits.Instance.Of("b")));
        Tracker.RestoreForContinue(Stage(), 40);
        Assert.Equal(11, Tracker.CreateSnapshot(Stage()).playerHitCount);
        // Nothing is asked there, and nothing is kept.
        Tracker.BeginRun(Stage(CampaignDifficulty.Hard));
        for (int hit = 0; hit < 15; hit++)
            Tracker.RecordPlayerHit();
        // The hard stage has no goals, so its count isn't cut and reaches 15, while the files
        // still hold the 11 of the earlier run.
        Assert.Equal(15, Tracker.CreateSnapshot(Stage(CampaignDifficulty.Hard)).playerHitCount);
        Assert.Equal(11, CountedHits.Instance.Of("a"));
    }

    [Fact]
    public void A_boss_is_timed_once_from_the_start_of_the_fight()
    {
        using GameDriver driver = GameDriver.Start("dim");
        Tracker.BeginRun(Stage());
        // A defeat before the fight has begun leaves the time at -1, which stands for not
        // measured.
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
        // Two seconds before the second begin, which doesn't restart the timing, and one after the
        // pause make 3000 milliseconds. The three paused seconds don't count, and neither does the
        // second after the first defeat.
        Assert.Equal(3000, Tracker.CreateSnapshot(Stage()).bossDefeatElapsedMilliseconds);
        Tracker.CompleteRun(Stage());
        Assert.False(Tracker.IsTracking);
    }
}
