using Xunit;

public sealed class SongDrummerTests
{
    [Fact]
    public void No_stick_is_lifted_for_a_beat_before_the_song()
    {
        using var visit = new SongVisit();
        visit.Session.StartPlay();
        List<SongDrummer> drummers = visit.Driver.FindAll<SongDrummer>();
        Assert.Equal(2, drummers.Count);
        // From then on the first beat of the song may be near.
        while (visit.Session.PlayTime < -0.25)
        {
            visit.Step();
            Assert.All(drummers, static drummer =>
                Assert.True(drummer.hare.HeldPose is { Clip: { } blow, Time: var at } && at == blow.Length)
            );
        }
    }
}
