using Engine;
using Xunit;

public sealed class SeeThroughHatTests
{
    [Fact]
    public void A_foe_behind_the_hat_is_seen_through_it()
    {
        using var driver = GameDriver.Start("ground");
        Player mage = driver.Put<Player>("mage", 4, 4);
        Enemy foe = driver.Put<Enemy>("patient-foe", 4, 5);
        Assert.True(IsSeenThrough(4, 5));
        Assert.True(IsSeenThrough(5, 5));
        Assert.False(IsSeenThrough(4, 6));
        Assert.False(IsSeenThrough(5, 4));

        bool IsSeenThrough(int x, int y)
        {
            foe.TeleportToGrid(driver[x, y]);
            driver.Run(0.3f);
            return mage.Object.GetInChildren<Figure>().hatAlpha < 1;
        }
    }

    [Theory]
    [InlineData("mage")]
    [InlineData("tsubaki")]
    public void Hat_and_parasol_are_no_longer_solid_before_a_foe(string kind)
    {
        const float UnitsPerCell = 100;
        using var driver = GameDriver.Start("ground");
        Figure hero = driver.Put<Player>(kind, 4, 4).Object.GetInChildren<Figure>();
        float before = SolidTop();
        driver.Put<Enemy>("patient-foe", 4, 5);
        driver.Run(0.3f);
        Assert.InRange(SolidTop() - before, 0.1f * UnitsPerCell, UnitsPerCell);

        float SolidTop()
        {
            const uint Solid = 200;
            var drawn = new SpriteList();
            hero.Draw(drawn, new View(default, UnitsPerCell));
            return drawn
                .Sprites.ToArray()
                .Where(static sprite => sprite.Tint >> 24 > Solid)
                .Min(static sprite => sprite.Y - MathF.Abs(sprite.DownY) - MathF.Abs(sprite.RightY));
        }
    }

    [Fact]
    public void What_can_be_picked_up_is_seen_through_it()
    {
        using var driver = GameDriver.Start("ground");
        Player mage = driver.Put<Player>("mage", 4, 4);
        driver.Run(0.3f);
        Assert.Equal(1, mage.Object.GetInChildren<Figure>().hatAlpha);
        ItemEntity.Drop(driver.Content.Get<Item>("Key"), null, driver[4, 5].vector3Pos, "");
        driver.Run(0.3f);
        Assert.True(mage.Object.GetInChildren<Figure>().hatAlpha < 1);
    }

    [Fact]
    public void The_health_of_a_foe_behind_the_hat_is_seen_over_his_head()
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Player>("mage", 4, 4);
        Enemy foe = driver.Put<Enemy>("patient-foe", 4, 5);
        HpBarBehaviour bar = foe.Object.GetInChildren<HpBarBehaviour>();
        driver.Run(0.1f);
        Assert.True(bar.Object.Position.Y > foe.Renderer.Bounds.Most.Y);
        foe.TeleportToGrid(driver[4, 6]);
        driver.Run(0.1f);
        Assert.True(bar.Object.Position.Y < foe.Object.Position.Y);
    }
}
