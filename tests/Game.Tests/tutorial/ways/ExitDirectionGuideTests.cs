/*
 * Checks how the arrow of a blessing moves between the hero and its goal on an empty floor of 20
 * by 12 cells. The hero starts at column 2 and the goal stands at column 10, so the arrow first
 * stays beside him. From three cells away it hovers over the goal instead, and it returns when he
 * leaves. Teleports change the distance, and the steps after them let the arrow react.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ExitDirectionGuideTests : IDisposable
{
    /// <summary>The column in which the goal stands. The hero begins in the second one.</summary>
    const int Goal = 10;

    readonly GameDriver _driver = GameDriver.Start("ground").LayFloor(20, 12);
    readonly Player _hero;
    readonly SceneObject _goal;

    public ExitDirectionGuideTests()
    {
        _hero = _driver.Put<Player>("warrior", 2, 2);
        _goal = _driver.Put<Pot>("pot", Goal, 2).Object;
    }

    ExitDirectionGuide Guide => _hero.exitDirectionGuide;
    DirectionPointer Arrow => Guide.blessingPointer;
    Vector2 Seen => Arrow.arrow.Object.Position;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_arrow_beside_the_hero_points_at_a_far_goal_until_it_is_hidden()
    {
        Assert.False(Guide.IsActive);
        Guide.ShowBlessing(_goal);
        _driver.Run(1);
        Assert.Equal((true, false, false), (Guide.IsActive, Arrow.IsHovering, Guide.elevatorPointer.IsActive));
        // The goal lies to the right, so the arrow must stand more than 0.6 cells to that side of
        // the hero.
        Assert.True(Seen.X > _hero.Object.Position.X + 0.6f);
        Guide.HideBlessing();
        Assert.False(Guide.IsActive);
    }

    [Fact]
    public void Three_cells_before_the_goal_the_arrow_flies_there_and_settles_over_it()
    {
        const float Sway = 0.081f;
        Guide.ShowBlessing(_goal);
        _driver.Run(1);
        // Column 6 is four cells from the goal, one too many, so the arrow stays with the hero.
        _hero.TeleportToGrid(_driver[Goal - 4, 2]);
        _driver.Run(0.5f);
        Assert.False(Arrow.IsHovering);
        _hero.TeleportToGrid(_driver[Goal - 3, 2]);
        // Taken after the teleport and before the next step: the arrow may change its state in
        // that step, but must start its flight from where it was, without a jump.
        Vector2 before = Seen;
        _driver.Step();
        Assert.Equal((true, before), (Arrow.IsHovering, Seen));
        _driver.StepUntil(() => Arrow.IsSettled, 3);
        Vector2 settled = Seen;
        Assert.Equal(Goal, settled.X, 0.05f);
        // The arrow keeps swaying once it has settled, so 240 steps are checked against a range
        // and not one value.
        for (int i = 0; i < 240; i++)
        {
            _driver.Step();
            Assert.InRange(Seen.Y - settled.Y, -Sway, Sway);
        }
        Assert.Equal(0, Garbage.Of(() => _driver.Game.Step()));
    }

    [Fact]
    public void The_arrow_flies_on_to_the_next_goal_and_comes_back_to_a_hero_who_walks_away()
    {
        Guide.ShowBlessing(_goal);
        _hero.TeleportToGrid(_driver[Goal - 3, 2]);
        _driver.StepUntil(() => Arrow.IsSettled, 3);
        // The hero at (7, 2) is also close to the new goal at (8, 4), so the arrow flies from one
        // goal to the other.
        Guide.ShowBlessing(_driver.Put<Pot>("pot", 8, 4).Object);
        _driver.Run(2);
        Assert.Equal(8, Seen.X, 0.05f);
        // From (3, 8) the goal is five columns and four rows away, which is beyond the reach of
        // three cells.
        _hero.TeleportToGrid(_driver[3, 8]);
        _driver.Run(2);
        Assert.Equal((false, false), (Arrow.IsHovering, Arrow.IsSettled));
        Assert.InRange(Vector2.Distance(Seen, _hero.Object.Position), 0.5f, 1);
    }
}
