/*
 * Tests the saw that rolls along a track of plates. PutBetweenPlates lays a straight track in row
 * 4 from column 1 to 7 with the saw on its left end, and the hero starts at (4, 6), out of its
 * way. The tests follow the saw's position through rolling and resting, through a pause in the
 * fight, and through switching its object off and on, as happens when a room is left and entered
 * again.
 */
using Engine;
using Xunit;

public sealed class TrapSawTests : IDisposable
{
    /// <summary>The columns of the two plates.</summary>
    const int Left = 1,
        Right = 7;

    readonly TrapRoom _room = new(x: 4, y: 6);

    public void Dispose() => _room.Dispose();

    [Fact]
    public void A_saw_rolls_between_its_plates_rests_there_and_hurts_whoever_stands_between()
    {
        TrapSaw saw = PutBetweenPlates();
        _room.Driver.StepUntil(() => saw.Object.Position.X == Right, maxSeconds: 1.3f);
        Assert.Equal(0, _room.Hits);
        _room.WalkTo(4, 5);
        _room.WalkTo(4, 4);
        _room.Driver.Run(4);
        Assert.Equal((Right, 0), (saw.Object.Position.X, _room.Hits));
        // After more than four seconds of rest it rolls back through column 4, where the hero now
        // stands, and hits him once on the way.
        _room.Driver.StepUntil(() => saw.Object.Position.X == Left, maxSeconds: 2.4f);
        Assert.Equal(1, _room.Hits);
    }

    [Fact]
    public void A_saw_rests_while_nobody_fights()
    {
        TrapSaw saw = PutBetweenPlates();
        _room.Driver.StepUntil(() => saw.Object.Position.X == Right, maxSeconds: 1.3f);
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Entry);
        _room.Driver.Run(7);
        Assert.Equal(Right, saw.Object.Position.X);
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Active);
        _room.Driver.Run(5.6f);
        // Seven seconds outside the fight would have outlasted the rest. It still has to be sat
        // out afterwards, so after 5.6 seconds the saw is between columns 3 and 6 and not yet back
        // at 1.
        Assert.InRange(saw.Object.Position.X, Left + 2, Right - 1);
    }

    [Fact]
    public void A_saw_begins_anew_when_the_hero_comes_back_into_its_room()
    {
        TrapSaw saw = PutBetweenPlates();
        // It must have left its plate first, or being found there later would show no restart.
        _room.Driver.StepUntil(() => saw.Object.Position.X > Left + 2, maxSeconds: 1.3f);
        saw.Object.IsOn = false;
        saw.Object.IsOn = true;
        Assert.Equal((Left, SawDirection.Right), (saw.Object.Position.X, saw.InitialDirection));
    }

    [Fact]
    public void Four_plates_make_a_round()
    {
        Put("saw-plate", 1, 3);
        Put("saw-plate-down", 3, 3);
        SawTrack lower = Put("saw-plate-left", 3, 1).Get<SawTrack>();
        Put("saw-plate-up", 1, 1);
        TrapSaw saw = Put("saw", 1, 3).Get<TrapSaw>();
        // Clockwise from (1, 3), with the first corner repeated to show that the round closes. Six
        // seconds cover a rest and the roll to the next plate.
        foreach ((int x, int y) in new[] { (3, 3), (3, 1), (1, 1), (1, 3), (3, 3) })
            _room.Driver.StepUntil(() => saw.Object.Position == new System.Numerics.Vector2(x, y), maxSeconds: 6);

        // Its room is left while it rolls down: nobody is on the way to the lower plate any more.
        _room.Driver.Run(5.2f);
        Assert.Equal(lower.plateReady, lower.plate.picture);
        saw.Object.IsOn = false;
        saw.Object.IsOn = true;
        _room.Driver.Step();
        // Switching back on has put the saw at its start, so the lower plate must have given up
        // the picture with which it awaited the saw.
        Assert.NotEqual(lower.plateReady, lower.plate.picture);
    }

    TrapSaw PutBetweenPlates()
    {
        Put("saw-plate", Left, 4);
        Put("saw-plate-left", Right, 4);
        return Put("saw", Left, 4).Get<TrapSaw>();
    }

    SceneObject Put(string thing, int x, int y) =>
        _room.Driver.Content.Get<Template>(thing).Copy(_room.Room.Object, new(x, y));
}
