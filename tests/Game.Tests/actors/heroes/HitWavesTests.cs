using Xunit;

public sealed class HitWavesTests
{
    [Fact]
    public void A_blow_counts_once_however_many_it_hits()
    {
        var waves = new HitWaves();
        AttackData slash = new() { damageRate = 1 },
            shot = new() { damageRate = 1 };
        Assert.Equal(
            [true, false, true, true, true],
            new[]
            {
                waves.TryCount(slash, 1),
                waves.TryCount(slash, 1),
                waves.TryCount(shot, 1),
                waves.TryCount(slash, 0),
                waves.TryCount(slash, 0),
            }
        );
        // Old uses are forgotten once there are too many, or the list would grow through a long run.
        for (int serial = 2; serial <= 65; serial++)
            Assert.True(waves.TryCount(slash, serial));
        Assert.Equal((false, true), (waves.TryCount(slash, 33), waves.TryCount(slash, 32)));
    }
}
