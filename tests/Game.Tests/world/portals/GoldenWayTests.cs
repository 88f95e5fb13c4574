/*
 * Checks that presses and clicks meant for a wall or a foe don't carry the hero on into an
 * elevator, while those meant for the elevator do. The constructor puts a cracked wall at (4, 4)
 * and an elevator right behind it at (4, 5), and gives the hero a single pickaxe. He comes up
 * column 4, and tests compare his cell after presses or clicks with a given time between them.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>A golden elevator behind a cracked wall.</summary>
public sealed class GoldenWayTests : IDisposable
{
    readonly RunRoom _room = new(type: RoomType.CombatWithSecret);
    readonly Wall _wall;
    readonly Portal _elevator;

    public GoldenWayTests()
    {
        _room.Driver.Open<FixedCanvasManager>();
        _room.Save.Runtime.inventory.pickaxes = 1;
        _wall = _room.Place<Wall>("breakable-wall", 4, 4);
        _elevator = _room.Place<Portal>("golden-elevator", 4, 5);
        _room.Enter();
        _room.Driver.Run(2);
    }

    Vector2Int Cell => _room.Hero.ThisGrid.pos;

    public void Dispose() => _room.Dispose();

    [Theory]
    [InlineData(0.4f)]
    [InlineData(0.9f)]
    [InlineData(1.2f)]
    public void Whoever_has_struck_the_wall_away_sees_the_elevator_before_he_rides(float pause)
    {
        // The wall counts as gone when it is dead or has left its cell, whichever comes first.
        while (_wall.IsAlive && _wall.ThisGrid is not null)
            Press();
        while (Cell.y < 4)
            Press();
        // This press keeps the beat of the blows and must not ride. The one after a further 1.5
        // seconds must.
        Press();
        Assert.Equal(4, Cell.y);
        _room.Driver.Run(1.5f);
        Press();
        Assert.Equal(_elevator.ThisGrid.pos, Cell);

        void Press()
        {
            _room.Driver.Press(Key.W);
            _room.Driver.Run(pause);
        }
    }

    /// <summary>After a pause the next press is meant for the elevator.</summary>
    [Fact]
    public void Whoever_has_missed_a_beat_since_the_wall_fell_rides_at_once()
    {
        // The same presses break the wall and walk on, since he can't reach row 4 while it stands.
        while (Cell.y < 4)
        {
            _room.Driver.Press(Key.W);
            _room.Driver.Run(0.3f);
        }
        // With the 0.3 seconds from the loop the pause is 0.7, more than twice his beat. The test
        // above holds him at 0.9 and 1.2, but there the beat was steady.
        _room.Driver.Run(0.4f);
        _room.Driver.Press(Key.W);
        _room.Driver.Run(0.3f);
        Assert.Equal(_elevator.ThisGrid.pos, Cell);
    }

    /// <summary>The view follows him there, so that the elevator comes to lie where the wall was.</summary>
    [Fact]
    public void Clicks_on_one_spot_of_the_window_mean_the_wall_that_was_there()
    {
        Vector2 place = _room.Driver.Game.Drawing.Camera.ToCanvas(new(4, 4));
        for (int click = 0; click < 2; click++)
        {
            _room.Driver.Tap(place, finger: InputEvent.Mouse);
            _room.Driver.Run(3);
        }
        // Ending at (4, 4) and not at (4, 5) shows that the second click didn't reach the
        // elevator.
        Assert.Equal((false, new Vector2Int(4, 4)), (_wall.IsAlive, Cell));
    }

    [Fact]
    public void The_click_that_breaks_the_wall_leads_no_further()
    {
        Vector2 place = _room.Driver.Game.Drawing.Camera.ToCanvas(new(4, 4));
        _room.Driver.Tap(place, finger: InputEvent.Mouse);
        _room.Driver.Run(4);
        // The wall has cost the one pickaxe, and the hero has stopped on the cell before it.
        Assert.Equal(
            (null, new Vector2Int(4, 3), 0),
            (_room.Driver[4, 4].GridEntity, Cell, ItemManager.Instance.Pickaxes)
        );
    }

    /// <summary>
    /// He has struck the last foe, and the mouse has gone on from there to the gate, or has been there.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_click_right_after_the_last_blow_leads_through_an_opening_gate_if_it_was_aimed_there(bool isAimed)
    {
        GameDriver driver = _room.Driver;
        Portal gate = _room.Place<Portal>("golden-elevator", 6, 2);
        gate.Lock();
        _room.Hero.TeleportToGrid(driver[6, 1]);
        driver.Run(1);
        Vector2 place = driver.Game.Drawing.Camera.ToCanvas(new(6, 2));
        // The click before the blow makes the difference. If it fell on the hero's own cell (6,
        // 1), the later one has been moved to the gate and counts. If it fell on the gate already,
        // the later one is on the same spot and counts as another blow.
        driver.Tap(isAimed ? driver.Game.Drawing.Camera.ToCanvas(new(6, 1)) : place, finger: InputEvent.Mouse);
        // Notes a blow at (7, 1) directly, so no foe has to stand there.
        Game.Own<HeroBlows>().Note(driver[7, 1], atFoe: true);
        gate.Unlock();
        driver.Run(0.3f);
        driver.Tap(place, finger: InputEvent.Mouse);
        driver.Run(2);
        Assert.Equal(isAimed, Cell == gate.ThisGrid.pos);
    }

    [Fact]
    public void Sent_to_a_gate_that_still_opens_he_waits_before_it_and_goes_through()
    {
        Portal gate = _room.Place<Portal>("golden-elevator", 6, 2);
        gate.Lock();
        _room.Driver.Run(1);
        gate.Unlock();
        // No time passes between Unlock and this order, so the gate is still opening when he is
        // sent.
        _room.Hero.thisController.Use(gate.ThisGrid);
        _room.Driver.StepUntil(() => Cell == gate.ThisGrid.pos, 2);
    }
}
