/*
 * Checks that a song in full swing allocates nothing while it runs. Each test first plays 25 s, so
 * that whatever is made once has been made, and then measures 4 s more with Garbage.Of. The first
 * test moves the input time, the session, its view and the mixer by hand; the second steps the
 * whole game and draws its screens. Both also check that the song was really being played.
 */
using Engine;
using Xunit;

public sealed class SongCostTests
{
    /// <summary>Foes come, hop and fall, and blows flash, without anything being made for it.</summary>
    [Fact]
    public void The_fullest_moment_of_a_song_makes_no_garbage()
    {
        using var visit = new SongVisit();
        visit.Session.SelectSong(visit.Session.Settings.songs.Length - 1);
        visit.Session.SelectDifficulty(MoonCollectDifficulty.MaxLevel);
        visit.Session.StartPlay();
        MoonCollectRhythmRun run = visit.Run;
        // Play doesn't step the driver, so the input's time is carried on from here by hand.
        double end = visit.Driver.Input.StepEnd;
        int next = 0;
        // Sorted before the measurement, as sorting makes garbage of its own. Play walks the list
        // once, with next kept from one call to the following one.
        MoonCollectAttackTimeline.Press[] presses = [.. SongPlayer.WantedBy(run).OrderBy(press => press.time)];
        Play(25);
        Assert.Equal(0, Garbage.Of(() => Play(4)));
        // A song without hits would be clean as well, so the combo shows that blows landed.
        Assert.True(run.Combo > 50);

        void Play(double seconds)
        {
            for (int steps = (int)(seconds * Clock.StepsPerSecond); steps > 0; steps--)
            {
                visit.Driver.Input.Begin(end += Clock.StepSeconds);
                for (; next < presses.Length && presses[next].time <= visit.Session.PlayTime; next++)
                    visit.Session.Attack(presses[next].direction);
                visit.Session.UpdateView();
                Game.Of<SoundMixer>().Step(Clock.StepSeconds);
            }
        }
    }

    /// <summary>Score and combo grow with each blow, and are written anew in each picture.</summary>
    [Fact]
    public void A_new_score_makes_no_garbage_either()
    {
        using var driver = GameDriver.Start("rhythm");
        // One list for all pictures, as a new one for each would count as garbage.
        var seen = new SpriteList();
        driver.Run(0.1f);
        driver.Press(Key.P);
        Play(25);
        MoonCollectRhythmRun run = driver.Find<RhythmTryout>().Session.PlayRun;
        int before = run.Score;
        Assert.Equal(0, Garbage.Of(() => Play(4)));
        Assert.True(run.Score > before && !run.Finished);
        Assert.Equal($"{run.Score}", driver.Find<MoonFesUI>().score.Value);
        Assert.Equal($"{run.Combo}", driver.Find<MoonFesUI>().combo.Value);

        void Play(int seconds)
        {
            for (int steps = seconds * Clock.StepsPerSecond; steps > 0; steps--)
            {
                driver.Step();
                seen.Clear();
                driver.Game.Screens.Draw(seen);
            }
        }
    }
}
