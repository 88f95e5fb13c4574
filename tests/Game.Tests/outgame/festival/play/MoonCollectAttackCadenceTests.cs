/*
 * Checks the waiting time between blows on its own: a request is granted or refused at once, and a
 * refused one stays pending until TryConsume finds the time has come.
 */
using Xunit;
using static MoonCollectDirection;

public sealed class MoonCollectAttackCadenceTests
{
    [Fact]
    public void Of_the_presses_that_come_too_soon_the_last_one_is_remembered()
    {
        var cadence = new MoonCollectAttackCadence(0.4);
        Assert.True(cadence.Request(Up, 1));
        Assert.False(cadence.Request(Left, 1.1));
        // Down replaces Left as the pending press. The blow at 1 blocks until 1.4, and consuming
        // Down there blocks until 1.8.
        Assert.False(cadence.Request(Down, 1.2));
        Assert.False(cadence.TryConsume(1.3, out _));
        Assert.True(cadence.TryConsume(1.4, out MoonCollectDirection remembered));
        Assert.Equal(Down, remembered);
        Assert.False(cadence.HasPending);
        Assert.Equal(1.8, cadence.NextAttackTime, 1e-9);
    }

    [Fact]
    public void Between_two_blows_there_must_be_some_time()
    {
        Assert.Throws<ArgumentOutOfRangeException>("seconds", () => new MoonCollectAttackCadence(double.NaN));
        Assert.Throws<ArgumentException>(() => new MoonCollectAttackTimeline(Songs.Chart("8 Up").Run(), 0));
    }
}
