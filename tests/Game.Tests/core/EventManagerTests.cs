/*
 * Pins how events reach their listeners: what happens when the listeners change during a
 * broadcast, when one of them throws, and when there is nothing worth telling. The handlers write
 * into one shared list, so its content shows who was called and in what order.
 */
using Engine;
using Xunit;

public sealed class EventManagerTests : IDisposable
{
    readonly Game _game = new(log: new TestLog());
    readonly EventManager _events = new SceneObject("Events").Add<EventManager>();
    readonly List<string> _heard = [];

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Who_begins_or_stops_to_listen_meanwhile_counts_from_the_next_time_on()
    {
        _events.OnWallBroken += First;
        _events.OnWallBroken += Second;
        _events.BroadcastWallBroken();
        Assert.Equal(["first", "second"], _heard);
        _events.BroadcastWallBroken();
        Assert.Equal(["first", "second", "late"], _heard);

        void First()
        {
            // Second is taken off here and yet still hears this broadcast, while the new listener
            // has to wait for the next.
            _heard.Add("first");
            _events.OnWallBroken -= First;
            _events.OnWallBroken -= Second;
            _events.OnWallBroken += () => _heard.Add("late");
        }

        void Second() => _heard.Add("second");
    }

    [Fact]
    public void A_failing_handler_stops_those_after_it_and_reaches_the_one_who_told()
    {
        _events.OnEnemyCountChanged += count => _heard.Add($"{count} left");
        _events.OnEnemyCountChanged += _ => throw new InvalidOperationException("broken effect");
        _events.OnEnemyCountChanged += _ => _heard.Add("never");
        // Calls the event itself, without a Broadcast method. The first handler has run, the
        // second throws to the caller, and the third is not reached.
        Assert.Throws<InvalidOperationException>(() => _events.OnEnemyCountChanged(3));
        Assert.Equal(["3 left"], _heard);
    }

    /// <summary>
    /// Two broken pickaxes make one call that carries the amount, not two calls. Zero and less make
    /// none.
    /// </summary>
    [Theory, InlineData(-1, 0), InlineData(0, 0), InlineData(2, 1)]
    public void Only_pickaxes_that_broke_are_told(int consumed, int times)
    {
        _events.OnWallPickaxeConsumed += amount => _heard.Add($"{amount}");
        _events.BroadcastWallPickaxeConsumed(consumed);
        Assert.Equal(times, _heard.Count);
    }
}
