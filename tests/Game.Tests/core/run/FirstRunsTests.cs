/*
 * Checks which foes and blessings are held back from an account with few runs behind it. The tests
 * start the game through GameDriver, write a run or death count into the save and ask the game's
 * own managers what may appear. Begin sets the count after the camp is ready and before the run
 * begins, so that the run is built under it. MeetsThem then reads the spawn data of the rooms
 * without walking through them, and disposes its driver before the next seed is played.
 */
using Xunit;

/// <summary>A new account goes through the gate.</summary>
public sealed class FirstRunsTests
{
    /// <summary>Three dungeons are looked at, so that chance doesn't hide anybody.</summary>
    [Fact]
    public void Who_calls_others_or_shoots_and_flees_waits_for_the_fourth_floor_until_three_runs_were_played()
    {
        // The floors count from 0 here. With no run behind him, a seed must show none of these
        // foes on floors 0 to 2, and at least one somewhere on floors 0 to 8.
        for (int seed = 1; seed <= 3; seed++)
        {
            Assert.Equal(
                (false, true),
                (MeetsThem(seed, runsBefore: 0, lastFloor: 3), MeetsThem(seed, runsBefore: 0, lastFloor: 9))
            );
            Assert.False(MeetsThem(seed, runsBefore: 2, lastFloor: 3));
        }
        // One seed out of three is enough, because chance still decides whether such a foe turns
        // up within three floors.
        Assert.Contains(Enumerable.Range(1, 3), seed => MeetsThem(seed, runsBefore: 3, lastFloor: 3));
    }

    /// <summary>Older saves have counted no runs, but they have counted deaths.</summary>
    [Fact]
    public void Whoever_has_fallen_many_times_has_them_behind_him()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        driver.WaitForPlay();
        Check(static () => FirstRuns.AreNext);
        driver.BeginRun();
        Check(static () => FirstRuns.AreNow);

        // Setting the deaths back to 0 makes him a newcomer again, so the second check, inside the
        // run, starts from the same state as the first one in the camp.
        void Check(Func<bool> areFirst)
        {
            Assert.True(areFirst());
            save.Server.deathCount = 40;
            Assert.False(areFirst());
            save.Server.deathCount = 0;
        }
    }

    [Fact]
    public void Blessings_for_critical_hits_wait_for_a_hero_who_has_any()
    {
        using GameDriver driver = Begin(1, runsBefore: 0);
        BlessingOffers offers = BlessManager.Instance.Offers;
        Bless spike = driver.Content.Get<Bless>("spike-gun");
        Player hero = GameManager.Instance.ActivePlayer;
        // The first value is the premise that his critical rate is below 10. The same blessing is
        // refused in a plain draw and let through when the fallback is allowed.
        Assert.Equal(
            (true, false, true),
            (
                hero.CriticalRate < 10,
                MayCome(),
                offers.MayBeDrawn(spike, allowDiscardedFallback: true, isOpenToAll: true)
            )
        );
        HeroCheats.CheatAddCriticalRate(10);
        Assert.True(MayCome());
        // With the rate taken back, the last check can pass by the four counted runs alone.
        HeroCheats.CheatResetCriticalRate();
        driver.Find<SaveLoadDataManager>().Local.normalRunCount = 4;
        Assert.True(MayCome());

        bool MayCome() => offers.MayBeDrawn(spike, allowDiscardedFallback: false, isOpenToAll: true);
    }

    /// <summary>The statue of the camp draws its blessings by the same rule.</summary>
    [Fact]
    public void Blessings_that_need_something_else_wait_until_three_runs_were_played()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForPlay();
        foreach (int runsBefore in (int[])[0, 2, 3])
        {
            driver.Find<SaveLoadDataManager>().Local.normalRunCount = runsBefore;
            // With 0 or 2 runs the expected answer is false for each late blessing. With 3 it is
            // true, except for those that IsInVain rules out.
            Assert.All(driver.Content.All<Bless>().Where(static blessing => blessing.isForLater), late =>
                Assert.Equal(
                    runsBefore == 3 && !BlessingOffers.IsInVain(late),
                    BlessManager.Instance.Offers.MayBeDrawn(late, allowDiscardedFallback: false, isOpenToAll: true)
                )
            );
        }
    }

    /// <summary>
    /// lastFloor is a count: 3 looks at floors 0, 1 and 2. A foe whose ID isn't in the database
    /// doesn't match the pattern and counts as harmless.
    /// </summary>
    static bool MeetsThem(int seed, int runsBefore, int lastFloor)
    {
        using GameDriver driver = Begin(seed, runsBefore);
        return Enumerable
            .Range(0, lastFloor)
            .SelectMany(floor =>
                StageManager.Instance.GetRoom(floor).instantiatedRoom.Get<RoomController>().EnemySpawnDatas
            )
            .Any(static foe => DataManager.Instance.EnemyDB.GetEnemyByID(foe.SpawnID) is { newcomersFromFloor: > 1 });
    }

    /// <summary>
    /// The caller owns the driver that is returned and has to dispose it.
    /// </summary>
    static GameDriver Begin(int seed, int runsBefore)
    {
        GameDriver driver = GameDriver.Start("1.Game", seed);
        driver.SignIn();
        driver.WaitForPlay();
        driver.Find<SaveLoadDataManager>().Local.normalRunCount = runsBefore;
        driver.BeginRun();
        return driver;
    }
}
