/*
 * Checks when PointingHand takes a click as meant and when it takes a steering thumb as rested, by
 * mixing key presses, taps and directions told to ScreenPresses with time that passes.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PointingHandTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    static PointingHand Hand => Game.Own<PointingHand>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_click_counts_as_meant_only_while_the_hero_is_steered_with_keys()
    {
        _driver.Press(Key.D);
        Assert.True(IsClickMeant());
        Game.Own<ScreenPresses>().TellSent(Direction.Up);
        Assert.False(IsClickMeant());
        // One key right after steering on the screen isn't enough; the click counts again after
        // two more seconds.
        _driver.Press(Key.D);
        Assert.False(IsClickMeant());
        _driver.Run(2);
        Assert.True(IsClickMeant());
    }

    [Fact]
    public void A_thumb_that_steers_rests_once_it_has_not_pressed_for_two_seconds()
    {
        Tap(finger: 1);
        Assert.True(Hand.HasThumbRested());
        Game.Own<ScreenPresses>().TellSent(Direction.Up);
        _driver.Run(1.5f);
        Tap(finger: 1);
        // Three seconds since the steering, but only 1.5 since the last tap; 0.6 more make 2.1.
        _driver.Run(1.5f);
        Assert.False(Hand.HasThumbRested());
        _driver.Run(0.6f);
        Assert.True(Hand.HasThumbRested());
    }

    bool IsClickMeant()
    {
        // One step back, so that the tap that follows surely lies after it.
        double before = _driver.Game.Clock.RealTime - Clock.StepSeconds;
        Tap(InputEvent.Mouse);
        return Hand.HasClicked(before);
    }

    void Tap(int finger) => _driver.Tap(new Vector2(540, 1400), finger: finger);
}
