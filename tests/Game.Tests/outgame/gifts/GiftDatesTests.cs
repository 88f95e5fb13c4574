using Xunit;

public sealed class GiftDatesTests
{
    [Theory]
    [InlineData("2026-03-31", 3, 31)]
    [InlineData("2026-3-31", 3, 31)]
    [InlineData("2026-03-31T23:59:59Z", 3, 31)]
    // In seconds since 1970.
    [InlineData("1774915199", 3, 30)]
    [InlineData("2026년 3월 31일", 3, 31)]
    [InlineData("soon", 0, 0)]
    public void The_last_day_is_read_however_it_is_written(string written, int month, int day)
    {
        // A text that names a moment is read in the time zone of the game.
        using GameDriver driver = GameDriver.Start("dim");
        DateTime? read = GiftDates.Read(written);
        Assert.Equal((month, day), (read?.Month ?? 0, read?.Day ?? 0));
    }
}
