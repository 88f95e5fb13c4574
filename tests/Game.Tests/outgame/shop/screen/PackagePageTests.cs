/*
 * Checks how many seconds the package page counts down to the next daily, weekly or monthly round
 * from a given moment.
 */
using Xunit;

public sealed class PackagePageTests
{
    /// <summary>At five in Korea, which is 20:00 in the universal time of these rows.</summary>
    [Theory]
    [InlineData(StorePackage.Weekly, "2026-07-19T19:59", 60)]
    [InlineData(StorePackage.Weekly, "2026-07-19T20:00", 7 * 86_400)]
    [InlineData(StorePackage.Monthly, "2026-07-31T20:00", 31 * 86_400)]
    [InlineData(StorePackage.Monthly, "2026-07-31T19:00", 3600)]
    [InlineData(StorePackage.Daily, "2026-07-19T19:00", 3600)]
    public void Packages_come_back_at_five(string category, string now, long seconds)
    {
        using var driver = GameDriver.Start("dim");
        // At the boundary itself a full new round counts: Sunday 20:00 is Monday 05:00 in Korea,
        // so seven days are left.
        Assert.Equal(seconds, PackagePage.Rounds.Single(round => round.Category == category).SecondsLeft(Ms(now)));
    }

    static long Ms(string time) =>
        DateTimeOffset.Parse(time + "Z", System.Globalization.CultureInfo.InvariantCulture).ToUnixTimeMilliseconds();
}
