/*
 * Tests the on-screen direction pad and swipes through a started game, from the touch to the cell
 * on which the hero ends. The constructor taps an empty place with a finger, so a test begins with
 * the pad showing and the hero on (4, 4). Tests then touch, move and lift numbered fingers or the
 * mouse, and read what the pad holds. A step needs game time, so the driver runs before the cell
 * is compared. Swipes count only once SwipeInputSettings.Enabled is set.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class TouchControlsTests : IDisposable
{
    /// <summary>A place on the canvas where no button lies.</summary>
    static readonly Vector2 _world = new(540, 1400);

    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;
    readonly VirtualController _pad;

    public TouchControlsTests()
    {
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Open<FixedCanvasManager>();
        _pad = _driver.Find<VirtualController>();
        // A finger is what brings the pad, and a tap where no button lies shows it without moving
        // the hero.
        _driver.Tap(_world);
    }

    Vector2Int Cell => _hero.ThisGrid.pos;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_comes_with_a_finger_and_goes_with_a_key()
    {
        Assert.True(_pad.upButton.IsActive);
        Vector2 up = _driver.PlaceOf(_pad.upButton);
        _driver.Touch(1, up);
        _driver.Press(Key.D);
        _driver.Run(0.5f);
        // The key hides the pad while finger 1 still lies on its up button. The press is dropped,
        // so only the key's step from (4, 4) to (5, 4) remains, and the later lift must not add
        // one upwards.
        Assert.Equal((false, null, new Vector2Int(5, 4)), (_pad.upButton.IsActive, _pad.Held, Cell));
        _driver.Lift(1, up);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
        _driver.Touch(1, _world);
        _driver.StepUntil(() => _pad.upButton.IsActive, maxSeconds: 0.1f);
        // The earlier press ended because the pad vanished, not through a lift, so this makes sure
        // that its light didn't stay on.
        Assert.False(_pad.upButton.light.Object.IsActive);
    }

    /// <summary>He has touched the screen once, and goes on with the mouse.</summary>
    [Fact]
    public void It_goes_with_a_click_into_the_room_but_the_mouse_can_press_it()
    {
        _driver.Tap(_driver.PlaceOf(_pad.upButton), finger: InputEvent.Mouse);
        _driver.Run(0.5f);
        Assert.Equal((true, new Vector2Int(4, 5)), (_pad.upButton.IsActive, Cell));
        // Cell (5, 5) lies beside the hero, who is on (4, 5) by now, so the same click hides the
        // pad and makes him step.
        _driver.Tap(_driver.Find<Camera>().ToCanvas(new(5, 5)), finger: InputEvent.Mouse);
        _driver.Run(0.5f);
        Assert.Equal((false, new Vector2Int(5, 5)), (_pad.upButton.IsActive, Cell));
    }

    [Fact]
    public void One_direction_counts_and_a_second_finger_does_not()
    {
        Vector2 left = _driver.PlaceOf(_pad.leftButton),
            right = _driver.PlaceOf(_pad.rightButton);
        _driver.Touch(1, right);
        _driver.Touch(2, left);
        Assert.Equal(Direction.Right, _pad.Held);
        _driver.Lift(2, left);
        Assert.Equal(Direction.Right, _pad.Held);
        // Called directly, a new direction replaces the one a finger holds, and the light moves
        // along with it.
        _pad.BeginDirectionalInput(Direction.Left);
        _driver.Step();
        Assert.Equal(
            (Direction.Left, true, false),
            (_pad.Held, _pad.leftButton.light.Object.IsActive, _pad.rightButton.light.Object.IsActive)
        );
        // Finger 1 began on the right button, but left has taken over since. Lifting it must not
        // cause a step to the right; releasing left gives the one step to (3, 4).
        _driver.Lift(1, right);
        _pad.ReleaseDirectionalInput(Direction.Left);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(3, 4), Cell);
    }

    /// <summary>Unlike a finger that is lost, this is asked for by whoever needs the hero to stand still.</summary>
    [Fact]
    public void Aborting_what_is_held_stops_the_hero_too()
    {
        // The attack keeps the hero busy, so finding him idle right after the abort shows that his
        // action was ended along with the held direction.
        _hero.PerformAttackAction(_hero.normalAttack);
        _pad.BeginDirectionalInput(Direction.Up);
        _driver.Step();
        _pad.AbortDirectionalInput();
        Assert.Equal((null, CharacterState.Idle), (_pad.Held, _hero.CurrentState));
    }

    [Fact]
    public void A_press_during_a_slide_does_not_outlast_it()
    {
        Grid cell = _hero.ThisGrid;
        // The flag stands in for real ice. The press starts while it is set and is released 0.05
        // seconds after it is cleared, yet it may not turn into a step.
        _hero.MoveSystem.isIceSlipping = true;
        _driver.Run(0.05f);
        _pad.BeginDirectionalInput(Direction.Up);
        _driver.Run(0.05f);
        _hero.MoveSystem.isIceSlipping = false;
        _driver.Run(0.05f);
        _pad.ReleaseDirectionalInput(Direction.Up);
        _driver.Run(0.5f);
        Assert.Equal(cell, _hero.ThisGrid);
    }

    [Fact]
    public void A_finger_that_slides_off_lets_go_and_one_that_is_taken_away_meant_nothing()
    {
        Vector2 up = _driver.PlaceOf(_pad.upButton);
        _driver.Touch(1, up);
        // Sliding off counts as letting go of the button: nothing is held any more, but the press
        // still earns its step to (4, 5).
        _driver.MoveFinger(1, _world);
        Assert.Null(_pad.Held);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 5), Cell);
        _driver.Lift(1, _world);

        _driver.Touch(1, up);
        // Takes the finger away without a proper lift. That cancels the press, so he is still on
        // (4, 5) from the first half.
        _driver.LiftAll();
        _driver.Run(0.5f);
        Assert.Equal((null, new Vector2Int(4, 5)), (_pad.Held, Cell));
    }

    /// <summary>A card has shown him the better way, and that is over.</summary>
    [Fact]
    public void A_pad_that_goes_from_under_the_mouse_means_no_step()
    {
        _driver.Press(Key.D);
        // The key has hidden the pad and moved him to (5, 4); an enforced direction brings the pad
        // back. The button's place is asked for only after that has had time to happen.
        _pad.SetDirectionalEnforceVisual(Direction.Up, _pad.upButton.face.picture);
        _driver.Run(0.5f);
        Vector2 up = _driver.PlaceOf(_pad.upButton);
        _driver.Touch(InputEvent.Mouse, up);
        Assert.Equal(Direction.Up, _pad.Held);
        // The pad goes while the mouse is still down on it, so the lift that follows finds nothing
        // to release and he stays on (5, 4).
        _pad.ClearDirectionalEnforceVisual();
        _driver.Run(0.5f);
        _driver.Lift(InputEvent.Mouse, up);
        Assert.Equal((false, null, new Vector2Int(5, 4)), (_pad.upButton.IsActive, _pad.Held, Cell));
    }

    /// <summary>
    /// The least length doesn't grow evenly with the screen: 48 pixels are 8% of a shorter side of
    /// 600, 64.8 are 6% of 1080, and 120 are 4.8% of 2500.
    /// </summary>
    [Theory]
    [InlineData(600, 1067, 48)]
    [InlineData(2400, 1080, 64.8f)]
    [InlineData(3000, 2500, 120)]
    public void A_swipe_must_be_long_enough_for_the_screen(int width, int height, float pixels)
    {
        SwipeInputSettings.Enabled = true;
        var surface = (TestSurface)Game.Of<ISurface>();
        surface.Fit = new(width, height);
        // Drags are given in canvas units, so the pixels are converted by the scale of the surface
        // just set. In the first case 98% is 47.04 pixels and does nothing, while 101% is 48.48
        // and makes one step.
        Vector2 way = new(pixels / surface.Fit.PixelsPerUnit, 0);
        _driver.Drag(_world, _world + way * 0.98f, 0.05f);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
        _driver.Drag(_world, _world + way * 1.01f, 0.05f);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    [Fact]
    public void Swipes_wait_for_the_players_wish_then_step_and_charge()
    {
        _driver.Drag(_world, _world + new Vector2(0, 300), 0.1f);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
        SwipeInputSettings.Enabled = true;
        _driver.Touch(1, _world);
        _driver.MoveFinger(1, _world + new Vector2(0, 300));
        // After the swipe the finger rests, which holds the direction as a pressed button would,
        // long enough to start a charge.
        _driver.Run(1);
        Assert.Equal((Direction.Up, true), (_pad.Held, _hero.thisController.isCharging));
        _driver.Lift(1, _world);
        Assert.Null(_pad.Held);
    }

    /// <summary>A slow drag is one step too: a finger that still moves holds no direction.</summary>
    [Theory]
    [InlineData(0.08f, 0.1f)]
    [InlineData(0.15f, 0.1f)]
    [InlineData(0.35f, 0.05f)]
    public void Each_quick_drag_is_one_step(float seconds, float pause)
    {
        SwipeInputSettings.Enabled = true;
        // Five steps lead from column 4 to column 9, so the floor has to be wide enough for no
        // wall to stop him.
        _driver.LayFloor(12, 12);
        for (int drag = 0; drag < 5; drag++)
        {
            // One drag is worth one step whatever its length in time, and a pause as short as 0.05
            // seconds may neither swallow a step nor merge two.
            _driver.Drag(_world, _world + new Vector2(400, 0), seconds);
            _driver.Run(pause);
        }
        _driver.Run(1);
        Assert.Equal(new Vector2Int(9, 4), Cell);
    }

    [Theory]
    [InlineData("second finger")]
    [InlineData("room")]
    [InlineData("focus")]
    [InlineData("popup")]
    [InlineData("hero")]
    public void Whatever_gets_between_ends_a_swipe(string what)
    {
        SwipeInputSettings.Enabled = true;
        _driver.Touch(1, _world);
        _driver.MoveFinger(1, _world + new Vector2(300, 0));
        // Makes sure that a swipe is really under way before something interrupts it; otherwise
        // the checks below would pass for nothing.
        Assert.Equal(Direction.Right, _pad.Held);
        switch (what)
        {
            case "second finger":
                _driver.Touch(2, _world);
                break;
            case "room":
                _driver.Find<EventManager>().OnRoomStart?.Invoke(new(default, RoomType.Combat, 80, 0, 1));
                break;
            case "focus":
                _driver.LiftAll();
                break;
            case "popup":
                Popups.Open<SettingsPopupUI>();
                break;
            case "hero":
                // The new hero takes the old one's place among the players. Cell still reads the
                // old one, who must not have moved.
                GameManager.AllPlayers.Clear();
                _driver.Put<Player>("mage", 6, 6);
                break;
        }
        _driver.Run(0.1f);
        Assert.Null(_pad.Held);
        // The finger goes 600 units the other way, far enough for a new swipe. An interrupted one
        // must not start again from the same touch.
        _driver.MoveFinger(1, _world - new Vector2(300, 0));
        Assert.Null(_pad.Held);
        _driver.Lift(1, _world);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    [Fact]
    public void While_another_finger_lies_there_no_swipe_begins()
    {
        SwipeInputSettings.Enabled = true;
        _driver.Touch(1, _world);
        _driver.Touch(2, _world);
        // Finger 2 stays down when finger 1 is lifted and laid anew, so finger 1 is not alone and
        // its move may not count.
        _driver.Lift(1, _world);
        _driver.Run(0.5f);
        _driver.Touch(1, _world);
        _driver.MoveFinger(1, _world + new Vector2(300, 0));
        Assert.Null(_pad.Held);
    }

    [Fact]
    public void It_looks_as_the_player_wishes()
    {
        Vector2 before = _driver.PlaceOf(_pad.leftButton);
        ControllerAppearanceSettings.HorizontalOffset -= 2 * ControllerAppearanceSettings.PositionStep;
        // Above the allowed range on purpose: the group's alpha has to come out as 1. The two
        // position steps to the left make 20 canvas units, so one step is 10.
        ControllerAppearanceSettings.Opacity = 2;
        _driver.Step();
        Assert.Equal(before - new Vector2(20, 0), _driver.PlaceOf(_pad.leftButton));
        Assert.Equal(1, _driver.Find<ControllerAppearance>().opacityGroup.alpha);
        ControllerAppearanceSettings.Reset();
        // Settings reach the pad's layout with the next step, not at the moment they are changed.
        _driver.Step();
        Assert.Equal(before, _driver.PlaceOf(_pad.leftButton));
    }

    [Fact]
    public void Kept_wishes_that_no_slider_allows_are_put_right()
    {
        // Written straight into the store, past the settings' own setters, so the limits have to
        // be applied on reading: 2 becomes 1.5 and -1 becomes 0.
        Game.Of<KeyValueStore>().SetFloat("control_width_scale", 2);
        Game.Of<KeyValueStore>().SetFloat("control_opacity", -1);
        Assert.Equal((1.5f, 0f), (ControllerAppearanceSettings.Width, ControllerAppearanceSettings.Opacity));
    }
}
