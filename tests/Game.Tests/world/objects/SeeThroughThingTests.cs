/*
 * Checks that a thing turns partly transparent when an enemy stands behind it within its own area,
 * which for the umbrella is wider and higher than for the pillar.
 */
using Engine;
using Xunit;

public sealed class SeeThroughThingTests
{
    [Theory]
    [InlineData("pillar", 0, 1, true)]
    [InlineData("pillar", 0, -1, false)]
    [InlineData("pillar", 1, 1, false)]
    [InlineData("star-umbrella", -1, 2, true)]
    [InlineData("star-umbrella", -2, 2, false)]
    [InlineData("star-umbrella", 0, 3, false)]
    public void Whoever_stands_behind_it_is_seen_through_it(string name, int aside, int behind, bool isSeen)
    {
        using var driver = GameDriver.Start("ground");
        GridFeature thing = driver.Put<GridFeature>(name, 4, 4);
        driver.Put<Enemy>("patient-foe", 4 + aside, 4 + behind);
        driver.Run(0.3f);
        Assert.Equal(isSeen, thing.Object.NeedInChildren<Sprite>().dye.A < 1);
        Pool.Return(thing.Object);
        // The pool may hand the same object out again, so it must come back fully opaque.
        Assert.Equal(1, driver.Put<GridFeature>(name, 4, 0).Object.NeedInChildren<Sprite>().dye.A);
    }
}
