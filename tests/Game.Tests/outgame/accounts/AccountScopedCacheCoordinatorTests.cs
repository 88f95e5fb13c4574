/*
 * Checks that changing the account leaves nothing behind of the one before. ClearAll raises the
 * generation, runs the registered actions in their order and then empties the game's own caches.
 * The first test watches that order from inside the actions, while the second fills the caches by
 * opening the popups and then searches for remains.
 */
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using Xunit;

public sealed class AccountScopedCacheCoordinatorTests
{
    /// <summary>Those that others register come first, while the game's own caches are still full.</summary>
    [Fact]
    public void Caches_are_cleared_in_order_and_one_that_fails_stops_no_other()
    {
        using GameDriver driver = GameDriver.Start("dim");
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        // Even an empty list counts as a loaded inbox, which is what HasMailInbox reports until
        // the game's own caches are cleared.
        loaded.MailInbox = [];
        int before = AccountScopedCacheCoordinator.CurrentGeneration;
        List<string> cleared = [];
        AccountScopedCacheCoordinator.Register("first", () => Clear("first"));
        // The action without a name throws, which is logged under a substitute name, and the
        // missing action after it is passed over. "last" still has to run.
        AccountScopedCacheCoordinator.Register(null, () => throw new InvalidOperationException("It fails."));
        AccountScopedCacheCoordinator.Register("nothing", null);
        AccountScopedCacheCoordinator.Register("last", () => Clear("last"));
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal(["first", "last"], cleared);
        Assert.Equal(before + 1, AccountScopedCacheCoordinator.CurrentGeneration);
        Assert.False(loaded.HasMailInbox);
        Assert.Contains(driver.Log.Warnings, static line => line.Contains("<unnamed>", StringComparison.Ordinal));

        void Clear(string cache)
        {
            Assert.Equal(before + 1, AccountScopedCacheCoordinator.CurrentGeneration);
            Assert.True(loaded.HasMailInbox);
            cleared.Add(cache);
        }
    }

    /// <summary>
    /// Whatever remembers something of an account must implement <see cref="IForgetsAccount"/>, or the next player
    /// would see it.
    /// </summary>
    [Fact]
    public void Nothing_that_the_server_has_said_of_one_account_is_left_for_another()
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.SignIn();
        CampPreload.Begin();
        // The popups open twelve at a time, and a second passes after each group so that they can
        // load.
        foreach (PopupUI[] some in EveryPopup.Get().Chunk(12))
        {
            foreach (PopupUI popup in some)
                popup.Open();
            driver.Run(1);
        }
        TimedChocolateService.ApplyInventoryResponse(
            new() { serverNowMs = long.MaxValue, timedChocolateBatches = [new() { count = 1 }] }
        );
        // Without this, the last check would also pass if nothing had been remembered in the first
        // place.
        Assert.NotEmpty(Remembered.Find());
        AccountScopedCacheCoordinator.ClearAll();
        Assert.Empty(Remembered.Find());
    }
}
