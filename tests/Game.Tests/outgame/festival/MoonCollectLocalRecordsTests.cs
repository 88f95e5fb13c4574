/*
 * Checks how the best score and the full-combo medal of a song and level are saved in the
 * key-value store and read back. Runs come from small charts, are struck with chosen delays and
 * advanced past the end of the song, because an unfinished run is not saved. Some tests write the
 * stored JSON themselves to set up an older, damaged or device-wide record. Store and signed-in
 * account belong to the running GameDriver, so each test starts one before touching a record.
 */
using Engine;
using Xunit;

public sealed class MoonCollectLocalRecordsTests
{
    /// <summary>
    /// The song id is percent-escaped, here the space and the slash, and the level follows the last
    /// dot.
    /// </summary>
    const string Song = "moon song/1",
        Key = "MoonCollect.LocalRecords.v1.moon%20song%2F1.3";

    [Fact]
    public void The_best_score_and_the_medal_are_kept_each_for_itself()
    {
        using var driver = GameDriver.Start();
        KeyValueStore store = Game.Of<KeyValueStore>();
        // The third blow is 0.3 s late, outside the 0.18 s of a Good, so two hits make 200 points
        // and there is no medal.
        Assert.True(MoonCollectLocalRecords.SaveCompletedRun(Song, 3, Played(0, 0, 0.3)));
        Assert.Equal("""{"hasRecord":true,"bestScore":200,"fullComboAchieved":false}""", store.GetText(Key));
        // An equal result improves nothing, so the save reports false.
        Assert.False(MoonCollectLocalRecords.SaveCompletedRun(Song, 3, Played(0, 0, 0.3)));
        // A full combo of Goods.
        store.SetText(Key, """{"hasRecord":true,"bestScore":2000,"fullComboAchieved":false}""");
        // Three blows 0.1 s late score less than 2000 but complete the combo: the medal alone
        // makes the save report true, and the higher score stays.
        Assert.True(MoonCollectLocalRecords.SaveCompletedRun(Song, 3, Played(0.1, 0.1, 0.1)));
        MoonCollectLocalRecords.Record best = MoonCollectLocalRecords.Load(Song, 3);
        Assert.Equal((2000, true), (best.bestScore, best.fullComboAchieved));
        Assert.False(MoonCollectLocalRecords.Load(Song, 2).hasRecord);
    }

    [Fact]
    public void Only_a_finished_song_counts_and_a_damaged_record_is_none()
    {
        using var driver = GameDriver.Start();
        foreach (string damaged in new[] { "{", "null", "7" })
        {
            Game.Of<KeyValueStore>().SetText(Key, damaged);
            Assert.False(MoonCollectLocalRecords.Load(Song, 3).hasRecord);
        }
        // In turn: stopped at 20 s of a 40 s song, finished but only practice, and ended by the
        // unstruck foe that takes the single half heart.
        MoonCollectRhythmRun unfinished = Songs.Chart("8 Up").Run(),
            practice = Songs.Chart("8 Up").Run(practice: true),
            lost = Songs.Chart("8 Up").Run(halfHearts: 1);
        unfinished.Advance(20);
        practice.Advance(50);
        lost.Advance(50);
        Assert.All([null, unfinished, practice, lost], run =>
            Assert.False(MoonCollectLocalRecords.SaveCompletedRun(Song, 3, run))
        );
        Assert.Throws<ArgumentException>("songId", () => MoonCollectLocalRecords.Load(" ", 1));
        Assert.Throws<ArgumentOutOfRangeException>("difficulty", () => MoonCollectLocalRecords.Load(Song, 6));
    }

    [Fact]
    public void Each_account_has_records_of_its_own_and_the_first_takes_over_those_of_the_device()
    {
        using var driver = GameDriver.Start();
        Game.Of<KeyValueStore>().SetText(Key, """{"hasRecord":true,"bestScore":150,"fullComboAchieved":false}""");
        Assert.Equal((150, 0), (BestOf("ann"), BestOf("bob")));
        // Tuple elements are evaluated from left to right, so bob signed in last and this run is
        // saved for him.
        Assert.True(MoonCollectLocalRecords.SaveCompletedRun(Song, 3, Played(0, 0, 0.3)));
        Assert.Equal((150, 200), (BestOf("ann"), BestOf("bob")));

        // Signs the account in and leaves it so; the order of calls decides who inherits the
        // device's record.
        int BestOf(string uid)
        {
            driver.SignIn(uid);
            return MoonCollectLocalRecords.Load(Song, 3).bestScore;
        }
    }

    /// <summary>A song of three foes, each struck so late.</summary>
    static MoonCollectRhythmRun Played(params double[] lateSeconds)
    {
        MoonCollectRhythmRun run = Songs.Chart("8 Up", "10 Up", "12 Up").Run();
        // The foes are due at 4, 5 and 6 s; the delay is added to each.
        for (int i = 0; i < lateSeconds.Length; i++)
            run.Attack(MoonCollectDirection.Up, run.HitTime(i) + lateSeconds[i]);
        run.Advance(50);
        return run;
    }
}
