/*
 * Lets time pass in a fresh game and compares the hero's attack with its usual value at chosen
 * moments. The waits in each list add up, since the game runs on between the checks.
 */
using Xunit;
using static BlessTag;

/// <summary>Blessings that come and go with time.</summary>
public sealed class TimeBlessingTests : IDisposable
{
    readonly BoardGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void An_hourglass_runs_out_and_is_turned_in_each_room()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give(new BrokenHourglassBuff(), (Power, 0.5f), (Time, 10));
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        _game.EnterRoom();
        // The bonus shrinks evenly over Time: at 0, 5 and 10.1 s it is 0.5, half of that, and
        // nothing, not less than nothing.
        foreach ((float wait, float bonus) in (ReadOnlySpan<(float, float)>)[(0, 0.5f), (5, 0.25f), (5.1f, 0)])
        {
            _game.Driver.Run(wait);
            Assert.Equal(usual * (1 + bonus), _game.Stat(StatType.Attack), 0.51f);
        }
        _game.EnterRoom();
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack), 0.51f);
    }

    [Fact]
    public void Charging_comes_back_in_the_blessings_own_time()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give("continuous-charging", (Time, 8));
        // He is stronger for 5 of every 8 seconds. The clock shortens that to 4.2 of every 6.7, so he is stronger until
        // 4.2 and from 6.7 to 10.9.
        BlessInstance clock = _game.Give("cosmic-clock");
        // The sums are 4, 5.2, 6.6, 6.9, 10.6 and 11 s, on both sides of each change.
        foreach (
            (float wait, bool isStronger) in (ReadOnlySpan<(float, bool)>)
                [(4, true), (1.2f, false), (1.4f, false), (0.3f, true), (3.7f, true), (0.4f, false)]
        )
        {
            _game.Driver.Run(wait);
            Assert.Equal(isStronger ? usual * 1.3f : usual, _game.Stat(StatType.Attack), 0.51f);
        }
        BlessingTimeHelper.SetTimeScale(this, 2);
        // Removing the clock must take away only its own scale and leave the 2 that this test
        // holds.
        _game.Owned.RemoveBlessing(clock.InstanceID);
        Assert.Equal(2, BlessingTimeHelper.GlobalTimeScale);
    }
}
