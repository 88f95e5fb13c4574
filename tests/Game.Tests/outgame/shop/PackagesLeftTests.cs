/*
 * Checks how the shop learns from the server how many of a package may still be bought. Both tests
 * sign in to a trial store and ask through RefreshPackagePurchaseAvailabilityAsync, whose answer
 * the shop's getters read afterwards. One follows a daily package until it is used up, the other
 * lets several questions overlap.
 */
using OutGame.Backend;
using Server;
using Xunit;

public sealed class PackagesLeftTests
{
    [Fact]
    public void What_is_left_of_each_package_is_the_servers_word()
    {
        using var driver = GameDriver.Start("dim", server: new OwnServer(store: StoreMode.Trial));
        driver.SignIn();
        ShopManager shop = driver.Find<ShopManager>();
        // Before an answer has come, the package counts as purchasable, and there is no server
        // time to read.
        Assert.Equal(
            (true, false),
            (shop.IsPackagePurchasable("package_daily_gems"), shop.TryGetPackageServerNowUtc(out _))
        );
        Assert.True(driver.Ask(_ => shop.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: false)));
        Assert.True(
            shop.TryGetPackagePurchaseAvailability("package_daily_gems", out PackagePurchaseAvailabilityState? state)
        );
        Assert.Equal((true, 0, 1), (state.CanPurchase, state.PurchasedCount, state.LimitCount));
        Assert.True(shop.TryGetPackageServerNowUtc(out long now));
        Assert.Equal(driver.Game.Clock.GetUtcNow().ToUnixTimeSeconds(), now);

        // This payment goes straight to the backend, past the shop, so the next refresh has to
        // bring the new count of 1, which uses up the limit of 1.
        driver.Ask(ct =>
            FirebaseHttpClient.Instance.PostAsync<object, StorePayResponse>(
                "storePay",
                new StorePayRequest { productId = "package_daily_gems" },
                ct
            )
        );
        driver.Ask(_ => shop.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: false));
        Assert.False(shop.IsPackagePurchasable("package_daily_gems"));
    }

    [Fact]
    public void Only_the_newest_question_counts_for_all_who_wait()
    {
        using var driver = GameDriver.Start("dim", server: new OwnServer(store: StoreMode.Trial));
        driver.SignIn();
        ShopManager shop = driver.Find<ShopManager>();
        int news = 0;
        shop.OnPackagePurchaseAvailabilityChanged += () => news++;
        List<Task<bool>> waiting =
        [
            shop.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: false),
            shop.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: false),
        ];
        // Two unforced questions share generation 1. The forced one starts generation 2, yet the
        // older tasks must end with true as well, and the change is told once.
        Assert.Equal(1, shop.PackagePurchaseAvailabilityRequestGeneration);
        waiting.Add(shop.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true));
        Assert.Equal([true, true, true], driver.Ask(_ => Task.WhenAll(waiting)));
        Assert.Equal((2, 1), (shop.PackagePurchaseAvailabilityRequestGeneration, news));
    }
}
