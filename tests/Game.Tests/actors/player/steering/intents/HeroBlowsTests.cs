/*
 * Checks how long a blow told to HeroBlows by Note counts as still striking or still fighting,
 * with key presses and game time from a driver that each test starts and disposes of.
 */
using Engine;
using Xunit;

public sealed class HeroBlowsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    static HeroBlows Blows => Game.Own<HeroBlows>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Quick_presses_after_a_blow_are_more_of_them_for_two_seconds()
    {
        Assert.False(Blows.IsStillStriking);
        _driver.Press(Key.D);
        Blows.Note();
        for (int presses = 0; presses < 6; presses++)
        {
            _driver.Run(0.25f);
            _driver.Press(Key.D);
            Assert.True(Blows is { IsStillStriking: true, IsStillFighting: false });
        }
        // This gap is as short as the earlier ones, so only the time since Note differs: seven
        // pauses make 1.75 s, and the presses add to that.
        _driver.Run(0.25f);
        _driver.Press(Key.D);
        Assert.False(Blows.IsStillStriking);
    }

    [Fact]
    public void A_fight_goes_on_until_a_press_comes_from_rested_hands()
    {
        _driver.Press(Key.D);
        Blows.Note(atFoe: true);
        Assert.True(Blows is { IsStillStriking: true, IsStillFighting: true });
        // Without any press, 0.6 s is enough to end the striking, but the fight ends only with the
        // press after it.
        _driver.Run(0.6f);
        Assert.True(Blows is { IsStillStriking: false, IsStillFighting: true });
        _driver.Press(Key.D);
        Assert.True(Blows is { IsStillStriking: false, IsStillFighting: false });
    }
}
