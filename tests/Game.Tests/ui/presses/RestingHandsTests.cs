/*
 * Checks how RestingHands tells a pause from the time between two steps. Walk sets a rhythm of key
 * presses, then time passes in the game or only on the wall clock, and the hands are asked whether
 * they rested, paused, read or called.
 */
using Engine;
using Xunit;

public sealed class RestingHandsTests : IDisposable
{
    readonly WallClock _wall = new();
    readonly GameDriver _driver;

    public RestingHandsTests()
    {
        _driver = GameDriver.Start(wallClock: _wall);
        // Possible only now, as the clock follows a game that must have been started with it.
        _wall.Follow(_driver.Game);
    }

    static RestingHands Hands => Game.Own<RestingHands>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The wait grows with the rhythm: about 0.5 s after quick steps, but about 1 s when they come
    /// every 0.7 s.
    /// </summary>
    [Theory]
    [InlineData(0.2f, 0.45f, 0.55f)]
    [InlineData(0.7f, 0.95f, 1.1f)]
    public void A_slow_walker_has_rested_when_he_misses_a_beat(float beat, float still, float rested)
    {
        Walk(beat);
        _driver.Run(still);
        Assert.False(Hands.HaveRestedFor(0));
        _driver.Run(rested - still);
        Assert.True(Hands.HaveRestedFor(0));
        _driver.Press(Key.D);
        Assert.True(Hands.HavePaused);
    }

    /// <summary>
    /// A beat of 0.7 s asks for a pause of over 1 s, while one of 1 s needs no more than quick
    /// steps do.
    /// </summary>
    [Theory]
    [InlineData(0.3f, 0.75f, 0.85f)]
    [InlineData(0.7f, 1, 1.1f)]
    [InlineData(1, 0.75f, 0.85f)]
    public void Words_are_read_in_a_longer_pause_than_that_between_quick_steps(float beat, float still, float read)
    {
        Assert.False(HasReadAfter(still));
        Assert.True(HasReadAfter(read));

        bool HasReadAfter(float pause)
        {
            Walk(beat);
            double told = _driver.Game.Clock.RealTime;
            _driver.Run(pause);
            _driver.Press(Key.D);
            return Hands.HaveRead(told);
        }
    }

    [Fact]
    public void Hands_rest_while_the_machine_sleeps_but_not_while_a_picture_comes_late()
    {
        Walk(0.2f);
        // Only the wall clock jumps. Two seconds between presses pass for a late picture, five for
        // a real pause.
        _wall.Begin += TimeSpan.FromSeconds(2);
        _driver.Press(Key.D);
        Assert.False(Hands.HavePaused);
        _wall.Begin += TimeSpan.FromSeconds(5);
        _driver.Press(Key.D);
        Assert.True(Hands.HavePaused);
    }

    [Fact]
    public void A_step_asks_for_nothing_unless_it_touches_something()
    {
        _driver.Press(Key.E);
        Assert.True(Hands.HaveCalled);
        _driver.Press(Key.D);
        Assert.False(Hands.HaveCalled);
        Hands.Call();
        Assert.True(Hands.HaveCalled);
    }

    void Walk(float beat)
    {
        _driver.Press(Key.D, 0);
        for (int steps = 0; steps < 3; steps++)
        {
            // One step is left out for the press itself, so four presses lie one beat apart.
            _driver.Run(beat - Clock.StepSeconds);
            _driver.Press(Key.D, 0);
        }
    }
}
