using Engine;
using Xunit;

public sealed class TrapWarningTests : IDisposable
{
    /// <summary>A player needs 0.51 s to see red and let go of a key, and may even be a little slower.</summary>
    const float HandSeconds = 0.56f;

    readonly TrapRoom _room = new(x: 4, y: 6);

    public void Dispose() => _room.Dispose();

    [Theory]
    [InlineData("spikes", 4)]
    [InlineData("stone-mark", 4)]
    [InlineData("arrow-trap-left", 5)]
    [InlineData("fire-trap", 5)]
    [InlineData("saw", 1)]
    public void Whoever_leaves_the_red_is_spared_and_whoever_stays_is_hit(string trap, int x)
    {
        Lay(trap, x);
        Lay("saw-plate", 1);
        Lay("saw-plate-left", 7);
        _room.Driver.Run(2);
        _room.WalkTo(4, 5);
        foreach (int hits in new[] { 0, 1 })
        {
            _room.Driver.FindAll<Trap>().ForEach(static one => one.ResetTrap(rearm: true));
            Assert.True(_room.Hero.PerformMoveAction(_room.Driver[4, 4]));
            _room.Driver.StepUntil(() => Red.LiesOn(_room.Driver[4, 4]), 8);
            _room.Driver.Run(HandSeconds);
            Assert.Equal(0, _room.Hits);
            if (hits == 0)
                _room.WalkTo(4, 5);
            _room.Driver.Run(0.7f);
            Assert.Equal(hits, _room.Hits);
        }
    }

    /// <summary>
    /// The key is still down when the stone lands, the bomb beside him explodes, or the lava burns him again.
    /// </summary>
    [Theory]
    [InlineData("stone-mark", 4)]
    [InlineData("jerry", 3)]
    [InlineData("lava", 4)]
    public void Whoever_has_pressed_in_time_is_spared(string trap, int x)
    {
        _room.Put<Trap>(trap, x, 4);
        _room.WalkTo(5, 4);
        Assert.True(_room.Hero.PerformMoveAction(_room.Driver[4, 4]));
        _room.Driver.StepUntil(() => Red.LiesOn(_room.Driver[4, 4]), 1);
        int hits = _room.Hits;
        _room.Driver.Run(0.95f);
        _room.Driver.Press(Key.D, 0.09f);
        _room.Driver.Run(0.3f);
        Assert.Equal((hits, _room.Driver[5, 4]), (_room.Hits, _room.Hero.ThisGrid));
    }

    void Lay(string thing, int x) =>
        TileResolver.InitializeGridComponents(
            _room.Driver.Content.Get<Template>(thing).Copy(_room.Room.Object, new(x, 4)),
            _room.Driver[x, 4],
            _room.Room
        );
}
