using Engine;
using Xunit;

public sealed class SeeThroughThingTests
{
    [Fact]
    public void Whoever_stands_behind_a_pillar_is_seen_through_it()
    {
        using var driver = GameDriver.Start("ground");
        GridFeature pillar = driver.Put<GridFeature>("pillar", 4, 4);
        Enemy foe = driver.Put<Enemy>("patient-foe", 4, 5);
        Assert.True(IsSeenThrough(5));
        Assert.False(IsSeenThrough(3));

        bool IsSeenThrough(int row)
        {
            foe.TeleportToGrid(driver[4, row]);
            driver.Run(0.3f);
            return pillar.Object.GetInChildren<Sprite>()?.dye.A < 1;
        }
    }
}
