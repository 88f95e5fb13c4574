/*
 * Checks that a tall hat, and whatever else reaches over a hero's head, turns partly transparent
 * when a foe or an item is right behind it, and that the foe's health bar moves to where it can be
 * seen. The hero stands at (4, 4) and a higher y lies further back. The tests move or add
 * something there, let 0.1 s or 0.3 s pass and read hatAlpha, the drawn sprites or the bar.
 */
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
        // Straight behind or one column beside that, the foe is hidden. Two rows behind, or next
        // to the hero, it isn't.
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

    /// <summary>The Shaman also has a drum, which hangs too low to hide anybody.</summary>
    [Theory]
    [InlineData("mage")]
    [InlineData("tsubaki")]
    [InlineData("shaman")]
    public void What_reaches_over_the_head_is_no_longer_solid_before_a_foe(string kind)
    {
        const float UnitsPerCell = 100;
        using var driver = GameDriver.Start("ground");
        Figure hero = driver.Put<Player>(kind, 4, 4).Object.GetInChildren<Figure>();
        // On the screen y grows downwards, so the smallest value is the highest point.
        float before = Draw().Where(IsSolid).Min(TopOf);
        driver.Put<Enemy>("patient-foe", 4, 5);
        driver.Run(0.3f);
        SpriteRecord[] drawn = Draw();
        // The highest solid point must sink by a tenth of a cell up to a whole one: the hat no
        // longer counts, but the body still does.
        Assert.InRange(drawn.Where(IsSolid).Min(TopOf) - before, 0.1f * UnitsPerCell, UnitsPerCell);
        float middle = drawn.Average(static sprite => sprite.Y);
        // Just sprites in the upper half may fade, so a drum that hangs low has to stay solid.
        Assert.All(drawn, sprite => Assert.True(IsSolid(sprite) || sprite.Y < middle));

        SpriteRecord[] Draw()
        {
            var list = new SpriteList();
            hero.Draw(list, new View(default, UnitsPerCell));
            return list.Sprites.ToArray();
        }

        // The top byte of the tint is its alpha, from 0 to 255; above 200 counts as solid.
        static bool IsSolid(SpriteRecord sprite) => sprite.Tint >> 24 > 200;
        // Takes the upright share of both axes off the centre, which gives the highest corner of a
        // turned sprite too.
        static float TopOf(SpriteRecord sprite) => sprite.Y - MathF.Abs(sprite.DownY) - MathF.Abs(sprite.RightY);
    }

    [Fact]
    public void What_can_be_picked_up_is_seen_through_it()
    {
        using var driver = GameDriver.Start("ground");
        Player mage = driver.Put<Player>("mage", 4, 4);
        driver.Run(0.3f);
        // Makes sure that the hat is solid before the item lies there, or the last check would
        // prove nothing.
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
        // Behind the hat the bar is above the top of the foe; two rows behind, it is back below
        // the foe's position.
        Assert.True(bar.Object.Position.Y > foe.Renderer.Bounds.Most.Y);
        foe.TeleportToGrid(driver[4, 6]);
        driver.Run(0.1f);
        Assert.True(bar.Object.Position.Y < foe.Object.Position.Y);
    }
}
