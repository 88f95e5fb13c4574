using System.Numerics;
using Engine;
using Xunit;

/// <summary>A golden elevator behind a cracked wall.</summary>
public sealed class GoldenWayTests : IDisposable
{
    readonly TreasureRoom _room = new(type: RoomType.CombatWithSecret);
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
        while (_wall.IsAlive && _wall.ThisGrid is not null)
            Press();
        while (Cell.y < 4)
            Press();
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

    [Fact]
    public void The_click_that_breaks_the_wall_leads_no_further()
    {
        // Each is one blow.
        for (int click = 0; click < 2; click++)
        {
            Vector2 place = _room.Driver.Game.Drawing.Camera.ToCanvas(new(4, 4));
            _room.Driver.Touch(InputEvent.Mouse, place);
            _room.Driver.Run(0.05f);
            _room.Driver.Lift(InputEvent.Mouse, place);
            _room.Driver.Run(4);
        }
        Assert.Equal(
            (null, new Vector2Int(4, 3), 0),
            (_room.Driver[4, 4].GridEntity, Cell, ItemManager.Instance.Pickaxes)
        );
    }

    [Fact]
    public void Sent_to_a_gate_that_still_opens_he_waits_before_it_and_goes_through()
    {
        Portal gate = _room.Place<Portal>("golden-elevator", 6, 2);
        gate.Lock();
        _room.Driver.Run(1);
        gate.Unlock();
        _room.Hero.thisController.Use(gate.ThisGrid);
        _room.Driver.StepUntil(() => Cell == gate.ThisGrid.pos, 2);
    }
}
