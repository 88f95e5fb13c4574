using System.Numerics;
using Engine;
using Xunit;

public sealed class ExitDirectionGuideTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground").LayFloor(20, 12);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_arrow_leads_there_settles_over_it_and_comes_back()
    {
        Player hero = _driver.Put<Player>("warrior", 2, 2);
        SceneObject goal = _driver.Put<Pot>("pot", 10, 2).Object;
        ExitDirectionGuide guide = hero.exitDirectionGuide;
        DirectionPointer arrow = guide.blessingPointer;
        Vector2 Seen() => arrow.arrow.Object.Position;
        Assert.False(guide.IsActive);
        guide.ShowBlessing(goal);
        _driver.Run(1);
        Assert.Equal((true, false, false), (guide.IsActive, arrow.IsHovering, guide.elevatorPointer.IsActive));
        Assert.True(Seen().X > hero.Object.Position.X + 0.6f);
        // Four cells away it stays with him, three cells away it flies.
        hero.TeleportToGrid(_driver[6, 2]);
        _driver.Run(0.5f);
        Assert.False(arrow.IsHovering);
        hero.TeleportToGrid(_driver[7, 2]);
        Vector2 before = Seen();
        _driver.Step();
        Assert.Equal((true, before), (arrow.IsHovering, Seen()));
        _driver.StepUntil(() => arrow.IsSettled, 3);
        Vector2 settled = Seen();
        Assert.Equal(10, settled.X, 0.05f);
        for (int i = 0; i < 240; i++)
        {
            _driver.Step();
            Assert.InRange(Seen().Y - settled.Y, -0.081f, 0.081f);
        }
        Assert.Equal(0, Garbage.Of(() => _driver.Game.Step()));
        // The next goal is near, too.
        guide.ShowBlessing(_driver.Put<Pot>("pot", 8, 4).Object);
        _driver.Run(2);
        Assert.Equal(8, Seen().X, 0.05f);
        hero.TeleportToGrid(_driver[3, 8]);
        _driver.Run(2);
        Assert.Equal((false, false), (arrow.IsHovering, arrow.IsSettled));
        Assert.InRange(Vector2.Distance(Seen(), hero.Object.Position), 0.5f, 1);
        guide.HideBlessing();
        Assert.False(guide.IsActive);
    }
}
