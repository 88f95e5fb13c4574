/*
 * Checks how the time left on a limited offer is split into days and hours, and how the steps of a
 * bundle are picked out of a list of packages.
 */
using OutGame.IAP;
using Xunit;

public sealed class OfferRulesTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    public void Dispose() => _driver.Dispose();

    /// <param name="seenSecondsAgo">Null for an offer that the player has never seen.</param>
    [Theory]
    [InlineData(null, 2, 0)]
    [InlineData(1800, 1, 24)]
    [InlineData(24 * 3600 + 1, 0, 24)]
    [InlineData(48 * 3600, 0, 0)]
    public void An_hour_that_has_begun_counts(int? seenSecondsAgo, int days, int hours)
    {
        // Whole days are split off first and the rest is rounded up to hours, so 47.5 hours left
        // read as 1 day and 24 hours. An offer never seen has its full 48 hours, shown as 2 days.
        long now = LimitedPackageCampService.GetServerNowEpochMs();
        var package = new PackageEntry
        {
            Limited = new()
            {
                purchaseWindowHoursAfterFirstSeen = 48,
                firstSeenAt = seenSecondsAgo is { } seconds ? now - seconds * 1000L : 0,
            },
        };
        Assert.True(
            LimitedPackageRemainTimeUtil.TryGetPopupRemainDaysHours(package, out int shownDays, out int shownHours)
        );
        Assert.Equal((days, hours), (shownDays, shownHours));
        package.Limited.unlimitedTime = true;
        Assert.False(LimitedPackageRemainTimeUtil.TryGetRemaining(package, out _));
    }

    [Fact]
    public void Steps_are_known_by_their_name()
    {
        PackageEntry one = new() { Id = "a", Name = "Step Up 1" },
            two = new() { Id = "step-up_2" },
            bonus = new() { Id = "bonus" };
        Assert.Equal([one, two], LimitedPackageCampService.FilterStepUpBundleEntries([one, bonus, two]));
        // A list without steps comes back whole, and repeating the call adds no second warning.
        Assert.Equal([bonus], LimitedPackageCampService.FilterStepUpBundleEntries([bonus]));
        Assert.Equal([bonus], LimitedPackageCampService.FilterStepUpBundleEntries([bonus]));
        Assert.Single(_driver.Log.Warnings, static warning =>
            warning.Contains("is called a step", StringComparison.Ordinal)
        );
    }
}
