/*
 * Checks what a click means once a breakable wall has fallen: a blow too many at first, an
 * ordinary step later. Each test grants one pickaxe, opens the wall by a single click and then
 * clicks again.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ClickedWallTests : MouseGround
{
    /// <summary>Whoever expects to click more often does so before he can see that the wall is open.</summary>
    [Theory]
    [InlineData(0.2f, 1, 4)]
    [InlineData(0.2f, 2, 4)]
    [InlineData(0.2f, 3, 4)]
    [InlineData(0.6f, 1, 5)]
    public void Clicks_on_a_wall_that_has_just_fallen_lead_nowhere(float pause, int clicks, int row)
    {
        ItemManager.Instance.AddPickaxes(1);
        Wall wall = Driver.Put<Wall>("breakable-wall", 4, 5);
        Click(4, 5, 0);
        Driver.StepUntil(() => !wall.IsAlive, maxSeconds: 1);
        Driver.Run(pause);
        for (; clicks > 0; clicks--)
            Click(4, 5, 0.2f);
        Driver.Run(0.4f);
        // Row 4 means that he stayed: 0.2 seconds after the fall even three clicks move nobody,
        // while after 0.6 seconds one click takes him into row 5.
        Assert.Equal(new Vector2Int(4, row), Cell);
    }

    /// <summary>The mouse rests, but the view goes with him.</summary>
    [Fact]
    public void Who_has_walked_by_keys_through_a_wall_that_he_opened_is_not_led_back()
    {
        ItemManager.Instance.AddPickaxes(1);
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Wall wall = Driver.Put<Wall>("breakable-wall", 4, 3);
        Vector2 place = PlaceOf(4, 3);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.False(wall.IsAlive);
        for (int steps = 0; steps < 2; steps++)
        {
            Driver.Press(Key.S);
            Driver.Run(0.5f);
        }
        Driver.Run(1);
        // The canvas point is unchanged, but the view has moved, so it covers another cell now.
        // Look it up before the tap, because his walk moves the view again.
        Grid? pointedAt = GridRepository.Instance.CellAt(Driver.Game.Drawing.Camera.ToWorld(place));
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.Equal(pointedAt, Hero.ThisGrid);
    }
}
