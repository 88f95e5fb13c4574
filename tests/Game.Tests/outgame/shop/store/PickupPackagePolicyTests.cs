/*
 * Checks the rules for packages that are sold only in set periods: whether one can be bought now,
 * how many are left, and when the answer may change next. Packages, periods and counts are built
 * by hand and the time is passed in, so no game has to run.
 */
using OutGame.Backend;
using OutGame.IAP;
using Xunit;

public sealed class PickupPackagePolicyTests
{
    /// <summary>
    /// Spaces and capitals in the category don't matter, but the limit must be 2: a limit of 3 is
    /// refused even with nothing bought. What is left is 2 less the number bought.
    /// </summary>
    [Theory]
    [InlineData("pickup", 2, 1, true, 1)]
    [InlineData(" PickUp ", 2, 0, true, 2)]
    [InlineData("pickup", 3, 0, false, 0)]
    [InlineData("pickup", 2, 2, false, 0)]
    [InlineData("daily", 2, 0, false, 0)]
    public void Supplies_are_sold_twice_in_their_weeks(string category, int limit, int bought, bool isSold, int left)
    {
        var package = new PackageEntry
        {
            Id = "p",
            Category = category,
            Pickups =
            [
                new()
                {
                    // The beginning belongs to the period and the end doesn't: 10 is sold, 20 is
                    // not.
                    periodId = "w",
                    startUtc = 10,
                    endUtc = 20,
                },
                new() { periodId = "never", endUtc = 20 },
            ],
            Rewards = [new() { Type = "k", Amount = 1 }],
        };
        PickupPackageAvailabilityFb[] known =
        [
            new()
            {
                PeriodId = "w",
                LimitCount = limit,
                PurchasedCount = bought,
                CanPurchase = true,
            },
        ];
        Assert.Equal(
            (isSold, left),
            (PickupPackagePolicy.TryResolve(package, "w", 10, known, out _, out int remaining), remaining)
        );
        // The weeks have ended.
        Assert.False(PickupPackagePolicy.TryResolve(package, null, 20, known, out _, out _));
        // Two entries for the same weeks contradict each other.
        package.Pickups = [.. package.Pickups, package.Pickups[0]];
        Assert.False(PickupPackagePolicy.TryResolve(package, null, 15, known, out _, out _));
    }

    /// <summary>
    /// The answer is the nearest boundary later than now, or 0 if none is left. At 10 it's 20 and
    /// not 15, since the entry without a beginning is passed over.
    /// </summary>
    [Theory]
    [InlineData(5, 10)]
    [InlineData(10, 20)]
    [InlineData(20, 30)]
    [InlineData(40, 0)]
    public void Supplies_know_when_to_look_again(long now, long next) =>
        Assert.Equal(
            next,
            PickupPackagePolicy.GetNextBoundaryUtc(
                [new() { startUtc = 30, endUtc = 40 }, new() { startUtc = 10, endUtc = 20 }, new() { endUtc = 15 }],
                now
            )
        );
}
