using System.Numerics;
using Engine;
using Xunit;

/// <summary>One more click with a mouse that rests where the player has clicked on a foe.</summary>
public sealed class ClickedBlowAgainTests : MouseGround
{
    [Fact]
    public void While_the_view_follows_him_clicks_on_one_place_mean_the_same_foe()
    {
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Enemy foe = Stand(4, 7);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        Vector2 place = PlaceOf(4, 7);
        for (int clicks = 1; clicks <= 2; clicks++)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(2.5f);
            Assert.Equal((clicks, new Vector2Int(4, 6)), (blows, Cell));
        }
    }

    [Fact]
    public void While_the_view_follows_him_impatient_clicks_on_one_place_mean_the_same_foe()
    {
        Driver.LayFloor(9, 14);
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Driver.Run(1);
        Enemy foe = Stand(4, 9);
        int health = foe.CurrentHp;
        Vector2 place = PlaceOf(4, 9);
        for (int clicks = 0; clicks < 8; clicks++)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(0.2f);
        }
        Assert.Equal((new Vector2Int(4, 8), true), (Cell, foe.CurrentHp < health));
    }

    /// <summary>The foe to whom he was sent has moved, and another one has come under the mouse.</summary>
    [Theory]
    [InlineData(5, 5, true)]
    [InlineData(0, 8, false)]
    public void Clicks_that_go_on_strike_the_foe_beside_him_or_else_the_one_under_the_mouse(int x, int y, bool isBeside)
    {
        Enemy foe = Stand(4, 7),
            other = Stand(8, 8);
        int health = foe.CurrentHp; // The same for both.
        Vector2 place = PlaceOf(4, 7);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(0.1f);
        foe.TeleportToGrid(Driver[x, y]);
        other.TeleportToGrid(Driver[4, 7]);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(1.5f);
        Assert.Equal((isBeside, !isBeside), (foe.CurrentHp < health, other.CurrentHp < health));
    }

    /// <summary>
    /// The first one came to meet him. The hand has rested since, and another one is under the mouse.
    /// </summary>
    [Fact]
    public void After_a_pause_a_click_strikes_the_foe_under_the_mouse()
    {
        Enemy foe = Stand(7, 4),
            other = Stand(8, 8);
        Vector2 place = PlaceOf(7, 4);
        Driver.Tap(place, finger: InputEvent.Mouse);
        foe.TeleportToGrid(Driver[5, 5]);
        Driver.Run(2.5f);
        other.TeleportToGrid(GridRepository.Instance.CellAt(Driver.Game.Drawing.Camera.ToWorld(place))!);
        int health = foe.CurrentHp;
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(3);
        Assert.Equal((true, health), (other.CurrentHp < other.MaxHp, foe.CurrentHp));
    }

    /// <summary>The foe whom he strikes goes round him, or another one takes the free place.</summary>
    [Theory]
    [InlineData(4, 5, false)]
    [InlineData(7, 4, true)]
    [InlineData(4, 5, true)]
    public void Clicks_that_go_on_strike_whoever_stands_at_his_side_by_now(int x, int y, bool isAnother)
    {
        Enemy foe = Stand(5, 4),
            other = Stand(5, 6);
        Click(5, 4, 0.3f);
        foe.TeleportToGrid(Driver[x, y]);
        if (isAnother)
            other.TeleportToGrid(Driver[5, 4]);
        Enemy struck = isAnother ? other : foe;
        for (int clicks = 0; clicks < 3; clicks++)
        {
            int health = struck.CurrentHp;
            Click(5, 4, 0.3f);
            Assert.Equal((new Vector2Int(4, 4), true), (Cell, struck.CurrentHp < health));
        }
    }

    /// <summary>It came to meet him, and the mouse still rests where it was first seen.</summary>
    [Fact]
    public void A_second_click_strikes_a_foe_once_more_who_was_clicked_on_from_afar()
    {
        Enemy foe = Stand(8, 4);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        Vector2 place = PlaceOf(8, 4);
        Driver.Tap(place, finger: InputEvent.Mouse);
        foe.TeleportToGrid(Driver[6, 4]);
        Driver.Run(2);
        Assert.Equal(1, blows);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(0.6f);
        Assert.Equal((2, new Vector2Int(5, 4)), (blows, Cell));
    }

    /// <summary>The view has gone with him, so the mouse doesn't rest on any cell that the player means.</summary>
    [Fact]
    public void A_second_click_strikes_a_foe_once_more_who_has_changed_sides()
    {
        Driver.Find<CameraController>().PrepareFollowTargetImmediate(Hero.Object);
        Enemy foe = Stand(4, 7);
        int blows = 0;
        foe.HealthSystem.OnDamaged += _ => blows++;
        Vector2 place = PlaceOf(4, 7);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(2);
        foe.TeleportToGrid(Driver[5, 6]);
        Driver.Run(1);
        Driver.Tap(place, finger: InputEvent.Mouse);
        Driver.Run(0.6f);
        Assert.Equal((2, new Vector2Int(4, 6)), (blows, Cell));
    }

    /// <summary>That was long ago, and the player sees the free cell to which he points.</summary>
    [Theory]
    [InlineData(4, 5, 0)]
    [InlineData(4, 5, 2)]
    [InlineData(5, 5, 0)]
    public void Once_the_foe_has_gone_round_him_a_click_where_it_stood_is_a_step(int x, int y, int clicksBefore)
    {
        Enemy foe = Stand(5, 4);
        Click(5, 4, 0.3f);
        foe.TeleportToGrid(Driver[x, y]);
        for (int clicks = 0; clicks < clicksBefore; clicks++)
            Click(5, 4, 0.3f);
        Driver.Run(1);
        Click(5, 4);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }
}
