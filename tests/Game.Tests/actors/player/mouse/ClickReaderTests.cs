/*
 * Clicks made while the camera is still moving after the hero. The tests make the camera follow
 * him, set him walking by a click or a key, and click again before the view has settled. What
 * matters is when a cell is turned into a canvas place: a stored place keeps pointing at the same
 * spot of the screen, while a new call of PlaceOf takes the view as it is by then.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ClickReaderTests : MouseGround
{
    [Fact]
    public void While_the_view_follows_him_a_click_means_the_cell_that_was_seen_there()
    {
        Hero.TeleportToGrid(Driver[4, 6]);
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Driver.Run(1);
        Click(4, 1, 0.3f);
        // Taken while he walks and kept, as the hand aims at what is seen now and clicks 0.2
        // seconds later.
        Vector2 place = PlaceOf(2, 3);
        Driver.Run(0.2f);
        float moved = Vector2.Distance(place, PlaceOf(2, 3));
        // Unless the view has shifted by at least half a cell, the old place could still show the
        // same cell and the test would prove nothing.
        Assert.True(moved >= Driver.Game.Drawing.Camera.UnitsPerCell / 2, $"the view has moved by {moved} only");
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(2);
        Assert.Equal(new Vector2Int(2, 3), Cell);
    }

    /// <summary>The view still follows his last step, and a moment ago he was seen where the mouse is now.</summary>
    [Theory]
    [InlineData(0.3f, 1, 6)]
    [InlineData(0.4f, 0.7f, 6)]
    [InlineData(0.15f, 0, 5)]
    public void A_click_above_his_head_is_a_step_and_a_double_click_only_one(float pause, float up, int row)
    {
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Vector2 place = PlaceOf(4, 5.4f);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(pause);
        // With up at 0 it is a double click on the very same place, which must end in row 5.
        // Otherwise the place is worked out anew in the moved view: 5 + 0.7 is row 5.7, nearest to
        // row 6.
        Driver.Tap(up > 0 ? PlaceOf(4, 5 + up) : place, finger: InputEvent.Mouse);
        Driver.Run(1);
        Assert.Equal(new Vector2Int(4, row), Cell);
    }

    /// <summary>The view still follows his last step, and the free cell lies where he was seen a moment ago.</summary>
    [Theory]
    [InlineData(0.12f)]
    [InlineData(0.28f)]
    public void A_click_out_of_the_red_is_a_step_though_the_view_still_moves(float since)
    {
        Driver.LayFloor(9, 14);
        Hero.TeleportToGrid(Driver[4, 6]);
        BeginFight();
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Driver.Run(1);
        DangerArea.Show(Driver[4, 7], 2);
        Driver.LetPlayerSee();
        // The key takes him up from (4, 6) towards the red cell (4, 7) and so sets the view
        // moving. The click then aims at (4, 8), one cell further.
        Driver.Press(Key.W);
        Driver.Run(since);
        Click(4, 8, 1);
        Assert.Equal(new Vector2Int(4, 8), Cell);
    }

    [Fact]
    public void Whoever_clicks_on_while_the_view_follows_him_gets_further()
    {
        Hero.TeleportToGrid(Driver[4, 7]);
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Driver.Run(1);
        // Worked out once, so that the same spot of the screen shows cells further down as the
        // view follows him.
        Vector2 place = PlaceOf(4, 3);
        for (int click = 0; click < 3; click++)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(0.25f);
        }
        Driver.Run(2);
        // Row 3 is where the first click alone would lead, so a lower row shows that the later
        // ones carried him on.
        Assert.InRange(Cell.y, 0, 2);
    }
}
