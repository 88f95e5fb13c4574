/*
 * Plays the rhythm tryout in a simulated game and checks how presses are judged, how a song ends,
 * and how the developer panel opens and leaves it. Each test starts its own driver, moves
 * simulated time on by hand, and reads the session or the texts on the screen. Keys go in through
 * Press, except in the first test, where Feed gives a press a moment of its own, apart from the
 * steps of the picture.
 */
using Engine;
using Xunit;

public sealed class RhythmTryoutTests
{
    /// <summary>
    /// The way from a real key, with its own moment, to the judgement. Sound runs on through a slow picture, whose
    /// steps are made up for afterwards.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "100", "PERFECT")]
    [InlineData(0.11, 0, "70", "GOOD")]
    [InlineData(-0.11, 0, "70", "GOOD")]
    [InlineData(0, 0.1, "100", "PERFECT")]
    public void A_press_counts_when_it_was_made(double late, double slowPicture, string score, string call)
    {
        using var driver = GameDriver.Start("rhythm", language: "en");
        MoonCollectRhythmChart chart = driver.Content.Get<MoonCollectRhythmChart>("prison-1");
        driver.Run(0.1f);
        MoonCollectSession session = driver.Find<RhythmTryout>().Session;
        // StepEnd minus AudioTime is the moment at which the song stood at zero, told by the clock
        // of the input. With StepEnd 5, AudioTime 2 and a first note at 4, the note lands at 7.
        double landing = driver.Input.StepEnd - session.AudioTime + chart.TimeAtBeat(chart.notes[0].hitBeat);
        Key key = chart.notes[0].direction switch
        {
            MoonCollectDirection.Up => Key.W,
            MoonCollectDirection.Right => Key.D,
            MoonCollectDirection.Down => Key.S,
            _ => Key.A,
        };
        driver.Input.Feed(new(landing + late, InputKind.KeyDown, key));
        // Stops 0.05 s before the landing. A press that is 0.11 s early already lies 0.06 s back
        // by then, one that is late is still to come.
        driver.Run((float)(landing - driver.Game.Clock.RealTime - 0.05));
        // Moves the sound alone. With 0.1 it runs past the landing while the picture is still
        // before it, and the score must not suffer.
        Game.Of<SoundMixer>().Step(slowPicture);
        driver.Run(0.25f);
        MoonFesUI told = driver.Find<MoonFesUI>();
        Assert.Equal((score, "1", call), (told.score.Value, told.combo.Value, told.call.word.Value));
        driver.Press(key);
        Assert.Equal("Still swinging", told.call.detail.Value);
    }

    [Fact]
    public void A_song_can_play_itself_and_one_that_nobody_plays_is_lost()
    {
        using var driver = GameDriver.Start("rhythm", language: "en");
        RhythmTryout told = driver.Find<RhythmTryout>();
        driver.Run(0.1f);
        driver.Press(Key.P);
        // Kept for the whole test: the same session goes on counting in the song that N brings.
        MoonCollectSession session = told.Session;
        string first = told.song.Value;
        driver.StepUntil(() => told.said.Value == "You made it!", maxSeconds: 80);
        Assert.True(session.PlayRun.FullCombo);
        // The song must stop playing itself before the next one starts, or no note would be
        // missed.
        driver.Press(Key.P);
        driver.Press(Key.N);
        driver.StepUntil(() => session.ResultMissCount > 0, maxSeconds: 10);
        driver.Press(Key.P); // What is past stays missed.
        driver.Press(Key.P);
        Assert.Equal(0, session.LateInputCount);
        driver.StepUntil(() => told.said.Value.StartsWith("No hearts left"), maxSeconds: 20);
        Assert.NotEqual(first, told.song.Value);
    }

    [Fact]
    public void The_developer_panel_opens_it_over_a_game_that_waits()
    {
        using var driver = GameDriver.Start("1.Game", isDeveloper: true);
        driver.StepUntil(() => Whereabouts.IsInCamp, maxSeconds: 30);
        driver.PressInPanel(Key.F9, "cheat.moon.go");
        driver.Run(0.5f);
        Assert.Equal(0, driver.Game.Clock.Scale);
        Assert.NotNull(driver.Find<RhythmTryout>().Session.PlayRun);
        driver.PressInPanel(Key.F9, "cheat.moon.go"); // Again, over the first song.
        driver.Run(0.5f);
        driver.Press(Key.X);
        // One X must be enough although the panel opened it twice. A second tryout left behind
        // would still be found here.
        Assert.Equal((1, true), (driver.Game.Clock.Scale, driver.Game.Scenes.Find<RhythmTryout>() is null));
        Assert.False(GameManager.Instance.onPopupOpen);
        // Whoever loses a song sees how it went, and is back.
        driver.PressInPanel(Key.F9, "cheat.moon.go");
        driver.StepUntil(
            () => driver.Find<TransitionCanvasManager>().resultPanel.moonEventConfirmButton is { IsInReach: true },
            maxSeconds: 30
        );
        driver.Click(driver.Find<TransitionCanvasManager>().resultPanel.moonEventConfirmButton);
        driver.Run(3);
        Assert.Equal((1, true), (driver.Game.Clock.Scale, driver.Game.Scenes.Find<RhythmTryout>() is null));
    }
}
