/*
 * Follows a hero's two signs, for a tap and for a hold, which are shown once UntaughtPresses
 * expects them. Each press that succeeds teaches its own sign away, and a foe beside him hides
 * what is left.
 */
using Engine;
using Xunit;

public sealed class PressSignsTests
{
    [Fact]
    public void Whoever_skipped_the_lessons_sees_how_to_press_until_he_has_done_it()
    {
        using var driver = GameDriver.Start("ground").LayFloor(5, 8);
        Game.Own<UntaughtPresses>().Expect();
        PressSigns signs = driver.Put<Player>("warrior", 2, 0).Object.GetInChildren<PressSigns>()!; // Every hero has them.
        driver.Run(0.1f);
        Assert.Equal((true, true), Seen());
        driver.Press(Key.W);
        driver.Run(0.6f);
        Assert.Equal((false, true), Seen());
        // Let go too early, it was no skill.
        driver.Press(Key.W, 0.3f);
        driver.Run(0.6f);
        Assert.Equal((false, true), Seen());
        // Who stands beside him isn't covered.
        driver.Put<Enemy>("sparring-foe", 3, 1);
        driver.Run(0.1f);
        Assert.Equal((false, false), Seen());
        // The foe hides the signs already, so Seen can't tell whether this longer hold has
        // counted.
        driver.Press(Key.W, 1.2f);
        driver.Run(0.6f);
        Assert.Equal((false, false), Seen());
        // A new instance finds nothing untaught either, so what he learnt is kept outside the
        // object.
        Assert.True(new UntaughtPresses().IsNone);

        (bool Tap, bool Hold) Seen() => (signs.tap.Object.IsActive, signs.hold.Object.IsActive);
    }
}
