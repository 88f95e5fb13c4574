/*
 * Checks that a rat at column 5 has moved and faded out within a second, while one at column 7
 * stays.
 */
using Engine;
using Xunit;

public sealed class RunsOffTests : HeroGround
{
    [Theory]
    [InlineData(5, false)]
    [InlineData(7, true)]
    public void Rats_run_off_when_the_hero_comes_near(int column, bool stays)
    {
        Sprite rat = Driver.Put<RunsOff>("prison-rat", column, 4).Object.NeedInChildren<Sprite>();
        Driver.Run(1);
        Assert.Equal((stays, stays), (rat.tint.A > 0, rat.Object.LocalPosition.X == 0));
    }
}
