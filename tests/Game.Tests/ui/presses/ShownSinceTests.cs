using Engine;
using Xunit;

/// <summary>Something comes to the screen while the player steps in a rhythm.</summary>
public sealed class ShownSinceTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    /// <summary>Nobody has asked before that press, and what it answers must not depend on that.</summary>
    [Theory]
    [InlineData(0, 0, 0.45f, false)]
    [InlineData(0, 0, 0.6f, true)]
    [InlineData(0, 1, 0.6f, false)]
    [InlineData(0, 1, 1.1f, true)]
    [InlineData(0.7f, 0, 0.6f, false)]
    [InlineData(0.7f, 0, 0.8f, true)]
    public void A_press_is_meant_for_it_after_a_rest_in_which_it_could_be_seen(
        float unseen,
        float leastRest,
        float pause,
        bool isMeant
    )
    {
        Walk(steps: 3);
        _driver.Press(Key.D, 0);
        var shown = new ShownSince(unseen, leastRest);
        _driver.Run(pause);
        _driver.Press(Key.D);
        Assert.Equal((isMeant, isMeant), (shown.TakesPresses, shown.HaveHandsRested));
        Walk(steps: 2);
        Assert.Equal(isMeant, shown.TakesPresses);
    }

    [Fact]
    public void Whoever_presses_on_and_on_means_it_at_last_but_his_hands_have_not_rested()
    {
        Walk(steps: 3);
        var shown = new ShownSince();
        Walk(steps: 8);
        Assert.False(shown.TakesPresses);
        Walk(steps: 3);
        Assert.Equal((true, false), (shown.TakesPresses, shown.HaveHandsRested));
    }

    /// <summary>As when he has read the words before it for long, and pressed them away.</summary>
    [Fact]
    public void The_press_that_has_brought_it_is_not_meant_for_it()
    {
        Walk(steps: 1);
        _driver.Run(2);
        ShownSince? shown = null;
        Game.Of<Input>().KeyPressed += _ => shown ??= new(leastRestSeconds: 1);
        Walk(steps: 4);
        Assert.False(shown?.TakesPresses);
    }

    void Walk(int steps)
    {
        for (int step = 0; step < steps; step++)
        {
            _driver.Press(Key.D, 0);
            _driver.Run(0.2f);
        }
    }
}
