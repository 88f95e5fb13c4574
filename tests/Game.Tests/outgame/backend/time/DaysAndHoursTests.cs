/*
 * Checks that the time left is rounded up to whole hours, 23:30 becoming one day, and that
 * negative time gives zero.
 */
using System.Globalization;
using OutGame.Backend;
using Xunit;

public sealed class DaysAndHoursTests
{
    [Theory]
    [InlineData("01:00:00", 0, 1)]
    [InlineData("23:30:00", 1, 0)]
    [InlineData("1.00:00:00.001", 1, 1)]
    [InlineData("-00:00:00.005", 0, 0)]
    public void Hours_are_rounded_up(string left, int days, int hours) =>
        Assert.Equal((days, hours), DailyResetPolicy.DaysAndHours(TimeSpan.Parse(left, CultureInfo.InvariantCulture)));
}
