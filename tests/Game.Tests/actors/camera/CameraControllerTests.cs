/*
 * Checks where the camera controller puts the camera and how many cells it shows, as the hero,
 * foes, bosses and things lying over the canvas change. The layout tests open a window, describe
 * the room and what covers it through properties of the controller, move the target and let Settle
 * play until the view is steady. They then map points of the room to the canvas, whose Y grows
 * upwards to 1920, and compare them with the covered edges. The other tests run the clock for a
 * set time and read the place or the zoom directly.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class CameraControllerTests : IDisposable
{
    /// <summary>How far the wall behind the last row rises above it, in cells.</summary>
    const float WallHeight = 2.2f;

    /// <summary>What a bar along the upper edge covers on the canvas, with the air above it.</summary>
    const float BarHeight = 258;

    /// <summary>Where a thumb lies on the pad.</summary>
    static readonly Area _thumb = new(new(448, 62), new(608, 252));

    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);
    readonly Camera _camera;
    readonly CameraController _controller;
    readonly SceneObject _target = new("Target");

    public CameraControllerTests()
    {
        (_controller, _camera) = (_ground.Find<CameraController>(), _ground.Find<Camera>());
        // The zoom tests count from these 12 cells: a zoom of 2 shows 6 of them, and restoring
        // must lead back to 12.
        _camera.heightInCells = 12;
        _controller.PrepareFollowTargetImmediate(_target);
    }

    Vector2 Place => _controller.Object.Position;

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void It_follows_softly_and_arrives()
    {
        _target.Position = new(1, 0);
        _ground.Run(0.1f);
        // The pull is soft: after a tenth of a second between half and four fifths of the one cell
        // are covered, and the rest takes up to a second more.
        Assert.InRange(Place.X, 0.5f, 0.8f);
        _ground.Run(1);
        Assert.InRange(Place.X, 0.999f, 1);
    }

    [Fact]
    public void In_a_pause_it_stands_still_but_shakes()
    {
        _ground.Game.Clock.Pause(this);
        _target.Position = new(1, 0);
        _controller.ShakeCamera(0.4f, 0.1f);
        _ground.Run(0.1f);
        // The shake goes into the camera's Shift and not into the place of the controller, so a
        // paused follow still reads exactly 0 here.
        Assert.Equal(0, Place.X);
        Assert.InRange(_camera.Shift.Length(), 0.001f, 0.15f);
        _ground.Run(0.4f);
        // By now 0.5 seconds have been played, more than either number given to the shake, and no
        // remainder of the shift may stay behind.
        Assert.Equal(Vector2.Zero, _camera.Shift);
    }

    [Fact]
    public void A_fixed_place_holds_it_until_that_is_cleared()
    {
        _controller.SetFixedWorldPosition(new(3, 3));
        _ground.Run(0.2f);
        Assert.Equal(new(3, 3), Place);
        _controller.ClearFixedWorldPosition();
        _ground.Run(2);
        // The target has stood at the origin all the while, so letting go of the fixed place
        // brings the camera back there.
        Assert.InRange(Place.X, 0, 0.01f);
    }

    [Fact]
    public void Sent_to_a_place_it_stays_there_until_it_is_called_back()
    {
        _controller.MoveToWorldPosition(new(4, 0), 0.5f);
        _ground.Run(1);
        Assert.Equal(new(4, 0), Place);
        // No step is played after this call, so the return has to happen within it.
        _controller.SnapToTargetImmediate();
        Assert.Equal(Vector2.Zero, Place);
    }

    /// <summary>The floors are as large as those of ordinary rooms.</summary>
    [Theory]
    [InlineData(9, 12)]
    [InlineData(9, 14)]
    [InlineData(11, 13)]
    [InlineData(14, 12)]
    public void A_thumb_hides_nobody_wherever_the_hero_stands(int columns, int rows)
    {
        const float NumbersAbove = 120;
        CanvasFit fit = Open(1080, 1920);
        // The thumb counts only while a foe is left, so without this call the lower check would
        // test nothing.
        MeetFoe();
        // Cells are centred on whole coordinates, so the floor begins at -0.5. With 12 rows it
        // ends at 11.5 and the wall above it at 13.7.
        _controller.Stage = new(new(-0.5f), new(columns, rows + WallHeight));
        _controller.Thumb = _thumb;
        foreach (int row in new[] { 0, rows - 1 })
        {
            _target.Position = new(columns / 2, row);
            Settle(fit);
            // The lower edge of the first row has to lie above the thumb, give or take one canvas
            // unit.
            Assert.InRange(_camera.ToCanvas(new(0, -0.5f)).Y, _controller.Thumb.Value.Most.Y - 1, 1920);
            // The last row is centred on rows - 1, so this point lies half a cell above its far
            // edge. It must stay below 1800.
            Assert.InRange(_camera.ToCanvas(new(0, rows)).Y, 0, 1920 - NumbersAbove);
        }
    }

    /// <summary>No foe is left whom the thumb could hide, so only the upper edge counts.</summary>
    [Theory]
    [InlineData(140, false)]
    [InlineData(266, true)]
    public void At_the_way_out_neither_numbers_nor_a_goal_lie_over_it(int covered, bool isGoal)
    {
        CanvasFit fit = Open(1080, 1920);
        _controller.Stage = new(new(-0.5f), new(9, 14 + WallHeight));
        _controller.Thumb = _thumb;
        if (isGoal)
            _controller.Goal = new(new(180, 1920 - covered), new(720, 116));
        _target.Position = new(4, 13);
        Settle(fit);
        // The 14 rows end at 13.5, so this is the top of the wall at 15.7. With a goal it may
        // reach 1655 at most, without one 1781.
        Assert.InRange(_camera.ToCanvas(new(4, 13.5f + WallHeight)).Y, 0, 1920 - covered + 1);
    }

    /// <summary>The last foe has just fallen, and an ordinary hand is on its way to the altar.</summary>
    [Fact]
    public void A_new_goal_moves_nothing_away_under_the_mouse()
    {
        CanvasFit fit = Open(1080, 1920);
        _controller.Stage = new(new(-0.5f), new(9, 14 + WallHeight));
        _target.Position = new(4, 13);
        Settle(fit);
        // A point two cells beside the hero, measured on the canvas, stands for what the mouse is
        // about to click.
        float before = _camera.ToCanvas(new(6, 13)).Y;
        _controller.Goal = new(new(180, 1920 - 266), new(720, 116));
        _ground.Run(0.42f);
        _camera.View(fit);
        // Up to 20 units of drift are allowed shortly after the goal appears. Once settled, the
        // same point must have moved by more than 40, which proves that the goal does count in the
        // end.
        Assert.Equal(before, _camera.ToCanvas(new(6, 13)).Y, 20f);
        Settle(fit);
        Assert.NotEqual(before, _camera.ToCanvas(new(6, 13)).Y, 40f);
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(800, 960)]
    [InlineData(960, 960)]
    [InlineData(1280, 720)]
    public void Near_a_corner_of_the_room_nothing_lies_over_it(int width, int height)
    {
        CanvasFit fit = Open(width, height, cellsHigh: 11.5f, leastShape: 0.87f);
        _controller.Stage = new(new(-0.5f), new(9, 13 + WallHeight));
        _controller.Corner = new(fit.Window.Least, new(360, 300));
        _target.Position = new(2, 1);
        Settle(fit);
        // Just inside the lower left corner of the floor, which lies at (-0.5, -0.5).
        Assert.False(_controller.Corner.Value.Contains(_camera.ToCanvas(new(-0.4f, -0.4f))));
    }

    [Theory]
    [InlineData(1080, 1920, 258)]
    [InlineData(3413, 1920, 187)]
    public void From_one_end_of_a_long_room_a_boss_at_the_other_one_is_seen_below_his_bar(
        int width,
        int height,
        int bar
    )
    {
        CanvasFit fit = Open(width, height);
        _controller.HasBoss = true;
        _controller.Stage = new(new(-0.5f), new(9, 14 + WallHeight));
        _target.Position = new(4, 0);
        Settle(fit);
        // Half a cell beyond the edge of the last row. It must stay below 1662 in the tall window
        // and below 1733 in the wide one.
        Assert.InRange(_camera.ToCanvas(new(0, 14)).Y, 0, 1920 - bar);
    }

    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(3413, 1920)]
    public void A_hero_at_the_far_wall_is_seen_below_the_bar_also_with_a_thumb_on_the_pad(int width, int height)
    {
        CanvasFit fit = OpenWithBar(width, height);
        StandAt(17, fit);
        // Row 17 is the last of 18, so the wall behind it ends at 19.7, and that has to stay below
        // the bar, which begins at 1662.
        Assert.InRange(_camera.ToCanvas(new(4, 17.5f + WallHeight)).Y, 0, 1920 - BarHeight + 1);
    }

    [Fact]
    public void Amid_a_room_the_hero_stands_amid_what_is_left_of_a_tall_window()
    {
        CanvasFit fit = OpenWithBar(1080, 1920);
        StandAt(9, fit);
        // Half way between the upper edge of the thumb and the lower edge of the bar, which is the
        // part of the canvas left free.
        float middle = (_thumb.Most.Y + 1920 - BarHeight) / 2;
        Assert.InRange(_camera.ToCanvas(_target.Position).Y, middle - 60, middle + 60);
    }

    [Theory]
    [InlineData(1080, 1920, 7)]
    [InlineData(3413, 1920, 8)]
    public void A_boss_some_rows_away_and_the_hero_are_seen_together(int width, int height, int rowsAway)
    {
        const float WholeBoss = 3.4f;
        CanvasFit fit = OpenWithBar(width, height);
        _controller.Boss = new SceneObject("Boss") { Position = new(4, 8 + rowsAway) };
        StandAt(8, fit);
        // A boss 7 rows away stands on row 15, so his top is at 18.4 and must stay below the bar
        // while the hero is still in view.
        Assert.InRange(_camera.ToCanvas(new(4, 8 + rowsAway + WholeBoss)).Y, 0, 1920 - BarHeight + 1);
        // Beside a wide room the thumb hides nobody.
        Assert.InRange(_camera.ToCanvas(_target.Position).Y, width > height ? 0 : _thumb.Most.Y, 1920);
    }

    [Fact]
    public void A_wide_window_shows_the_way_out_first_and_comes_nearer_once_the_hero_sets_out()
    {
        CanvasFit fit = Open(1280, 720, cellsHigh: 11.5f, leastShape: 0.87f);
        _controller.Stage = new(new(-0.5f), new(11, 13 + WallHeight));
        Stand(0);
        Assert.InRange(_camera.ToCanvas(new(5, -0.4f)).Y, 0, 1920);
        // The 13 rows end at 12.5, so this point lies within the wall behind them. Together with
        // the one before, it shows that the whole length of the room is in view.
        Assert.InRange(_camera.ToCanvas(new(5, 13.9f)).Y, 0, 1920);
        Stand(3);
        // Three rows further on the camera shows just the height that Open gave it.
        Assert.Equal(11.5f, _camera.Seen.Y, 0.01f);

        void Stand(int row)
        {
            _target.Position = new(5, row);
            Settle(fit);
        }
    }

    /// <summary>The pad lies beside the room, but not yet while the camera comes from the last one.</summary>
    [Fact]
    public void A_wide_window_shows_the_next_room_from_its_way_out_though_there_is_a_pad()
    {
        CanvasFit fit = Open(1280, 720, cellsHigh: 11.5f, leastShape: 0.87f);
        MeetFoe();
        _controller.Thumb = new(new(1900, 62), new(2060, 252));
        // This room begins at x = 79.5 while the camera still rests near the origin, so the pad
        // covers part of the room until the camera has come over.
        _controller.Stage = new(new(79.5f, -0.5f), new(9, 13 + WallHeight));
        _target.Position = new(84, 0);
        Settle(fit);
        Assert.InRange(_camera.ToCanvas(new(84, 13.9f)).Y, 0, 1920);
    }

    /// <summary>
    /// Neither a hero who sets out nor a pad that goes with the first key brings the camera nearer. A wide window stays
    /// as it is even then, since the player clicks on what is left.
    /// </summary>
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(540, 960)]
    public void It_comes_no_nearer_before_the_last_foe_has_fallen(int width, int height)
    {
        CanvasFit fit = Open(width, height, cellsHigh: 11.5f, leastShape: 0.87f);
        Enemy foe = MeetFoe();
        _controller.Stage = new(new(-0.5f), new(9, 13 + WallHeight));
        // Only the tall window gets a thumb, which is then taken away below, as when a key is
        // pressed.
        if (height > width)
            _controller.Thumb = _thumb;
        _target.Position = new(4, 0);
        Settle(fit);
        float seen = _camera.Seen.Y;
        _controller.Thumb = null;
        _target.Position = new(4, 6);
        Settle(fit);
        // Neither the missing thumb nor the six rows walked may change the number of cells seen
        // while the foe lives.
        Assert.Equal(seen, _camera.Seen.Y, 0.01f);
        foe.HealthSystem.ForceKill();
        Settle(fit);
        _target.Position = new(4, 9);
        Settle(fit);
        // Compares two truths: the wide window must still show more than 95 percent of the former
        // height, while the tall one must have come nearer than that.
        Assert.Equal(width > height, _camera.Seen.Y > seen * 0.95f);
    }

    [Fact]
    public void It_comes_closer_and_goes_back()
    {
        _controller.ZoomTo(2, 0.5f);
        _ground.Run(0.25f);
        // Half of the time has passed on the way from 12 cells to 6, so about 9 are seen.
        Assert.InRange(_camera.heightInCells, 8, 10);
        // The answer is for the zoom asked about and not for the current one: 12 / 3 leaves 4
        // cells on the height of the canvas.
        Assert.Equal(CanvasFit.Height / 4, _controller.UnitsPerCellAt(3), 0.01f);
        _ground.Run(0.3f);
        Assert.Equal(6, _camera.heightInCells);
        // Zooms don't multiply: this one starts from 12 cells again, and restoring leads back to
        // the same 12.
        _controller.SetZoom(3);
        _controller.RestoreZoom(0.1f);
        _ground.Run(0.2f);
        Assert.Equal(12, _camera.heightInCells);
    }

    [Fact]
    public void It_goes_back_at_once_when_its_scene_goes()
    {
        _controller.SetZoom(2);
        _controller.Object.IsOn = false;
        // With its object off the controller can't spread this over half a second, so the height
        // has to be back when the call returns, and without a warning.
        _controller.RestoreZoom(0.5f);
        Assert.Equal(12, _camera.heightInCells);
        Assert.Empty(_ground.Log.Warnings);
    }

    /// <summary>A window of that size, and how the camera of a room begins; left out, as in a run.</summary>
    CanvasFit Open(int width, int height, float cellsHigh = 13.5f, float leastShape = 0.74f)
    {
        // The same fit has to reach both the game's screens and each later call of View, so it is
        // returned to the test.
        var fit = new CanvasFit(width, height);
        _camera.heightInCells = cellsHigh;
        _camera.leastShape = leastShape;
        _ground.Game.Screens.Window = fit.Window;
        return fit;
    }

    /// <summary>A long room, with a thumb on the pad and a bar along the upper edge.</summary>
    CanvasFit OpenWithBar(int width, int height)
    {
        CanvasFit fit = Open(width, height);
        _controller.Stage = new(new(-0.5f), new(9, 18 + WallHeight));
        _controller.Thumb = _thumb;
        _controller.Bar = new(new(24, 1920 - BarHeight), new(1056, 1900));
        return fit;
    }

    void StandAt(int row, CanvasFit fit)
    {
        _target.Position = new(4, row);
        Settle(fit);
    }

    Enemy MeetFoe()
    {
        RoomController room = _ground.EnterRoom();
        Enemy foe = _ground.Put<Enemy>("patient-foe", 4, 4);
        // Has to count towards clearing the room, since the tests rely on its death to change what
        // the camera shows.
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        return foe;
    }

    /// <summary>Plays until the camera rests.</summary>
    void Settle(in CanvasFit fit)
    {
        // Plays a fixed number of steps and doesn't look whether anything still moves. The view is
        // worked out after each step, so that what builds up from one view to the next can come to
        // rest too.
        for (int step = 0; step < 360; step++)
        {
            _ground.Step();
            _camera.View(fit);
        }
    }
}
