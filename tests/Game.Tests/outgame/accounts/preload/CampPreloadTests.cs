/*
 * Guards the list of things loaded for the camp. One test compares it by reflection with the
 * classes that exist; the other signs in, lets the preload fill the session cache and checks that
 * clearing the account's caches empties it again.
 */
using OutGame.Auth;
using OutGame.Boot;
using Xunit;

public sealed class CampPreloadTests
{
    /// <summary>
    /// A new subclass that isn't in CampPreload.Items fails here, and so does one listed twice.
    /// Both sides are sorted, so the order of the list is free.
    /// </summary>
    [Fact]
    public void No_item_is_forgotten() =>
        Assert.Equal(
            typeof(CampPreloadItem)
                .Assembly.GetTypes()
                .Where(static type => type.IsSubclassOf(typeof(CampPreloadItem)))
                .Select(static type => type.Name)
                .Order(),
            CampPreload.Items.Select(static item => item.GetType().Name).Order()
        );

    [Fact]
    public void What_the_camp_needs_is_asked_for_and_cleared_with_the_account()
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.SignIn();
        // Calls made by the sign-in are skipped below, so only those of the preload are judged.
        int before = driver.Server.Calls.Count;
        CampPreload.Begin();
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        driver.StepUntil(
            () =>
                loaded is { DailyGiftShouldAutoOpen: true, DailyGiftStatus: not null, GachaDimensionConfig: not null },
            5
        );
        // Gives requests that fill none of the three values time to end, so their status is
        // checked too.
        driver.Run(1);
        Assert.All(driver.Server.Calls.Skip(before), static call => Assert.Equal(200, call.Status));
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Null(loaded.DailyGiftShouldAutoOpen);
        Assert.Null(loaded.DailyGiftStatus);
        Assert.Null(loaded.GachaDimensionConfig);
    }
}
