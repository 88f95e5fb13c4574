using Engine;
using Xunit;

public sealed class RhythmTryoutTests
{
    /// <summary>
    /// The way from a real key, with its own moment, to the judgement. Sound runs on through a slow picture, whose steps are
    /// made up for afterwards.
    /// </summary>
    [Theory]
    [InlineData(0, 0, "100", "Perfect!\n0 ms")]
    [InlineData(0.11, 0, "70", "Good\n+110 ms")]
    [InlineData(-0.11, 0, "70", "Good\n-110 ms")]
    [InlineData(0, 0.1, "100", "Perfect!\n0 ms")]
    public void A_press_counts_when_it_was_made(double late, double slowPicture, string score, string call)
    {
        using var driver = GameDriver.Start("rhythm", language: "en");
        MoonCollectRhythmChart chart = driver.Content.Get<MoonCollectRhythmChart>("prison-1");
        driver.Run(0.1f);
        const double LeadInSeconds = 1.25;
        double landing = driver.Game.Clock.RealTime + LeadInSeconds + chart.TimeAtBeat(chart.notes[0].hitBeat);
        Key key = chart.notes[0].direction switch { MoonCollectDirection.Up => Key.W, MoonCollectDirection.Right => Key.D, MoonCollectDirection.Down => Key.S, _ => Key.A };
        driver.Press(Key.Space);
        driver.Input.Feed(new(landing + late, InputKind.KeyDown, key));
        driver.Run((float)(landing - driver.Game.Clock.RealTime - 0.05));
        Game.Of<SoundMixer>().Step(slowPicture);
        driver.Run(0.25f);
        RhythmScreen told = driver.Find<RhythmScreen>();
        Assert.Equal((score, "1", call), (told.score.Value, told.combo.Value, told.call.Value));
        // Not even a press that is lost leaves its player guessing.
        driver.Press(key);
        Assert.StartsWith("Too soon", told.call.Value);
    }

    [Fact]
    public void A_song_can_play_itself_and_one_that_nobody_plays_is_lost()
    {
        using var driver = GameDriver.Start("rhythm", language: "en");
        RhythmScreen told = driver.Find<RhythmScreen>();
        driver.Run(0.1f);
        driver.Press(Key.P);
        driver.StepUntil(() => told.call.Value.StartsWith("Full combo"), maxSeconds: 80);
        driver.Press(Key.P);
        driver.Press(Key.N);
        driver.StepUntil(() => told.call.Value.StartsWith("No hearts left"), maxSeconds: 20);
        Assert.Contains("Lanterns on the Quay", told.song.Value);
    }
}
