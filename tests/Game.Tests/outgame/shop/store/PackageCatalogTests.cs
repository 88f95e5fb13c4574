/*
 * Feeds the store manager package lists as JSON and checks which packages it keeps, how it sorts
 * and names them, and when it counts the list as loaded. The constructor puts one instant server
 * behind both the general client and the purchase client before it signs in. Read then queues an
 * answer and forces a reload, after which the tests ask the manager.
 */
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Xunit;

public sealed class PackageCatalogTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();

    public PackageCatalogTests()
    {
        FirebaseHttpClient.SetInstanceForTests(_server);
        BackendClients.SetIap(new FirebaseIapBackendClient(_server));
        _driver.SignIn("a");
    }

    static IAPManager Store => IAPManager.Instance;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Some names begin with a small letter, and of two rewards of one type the last amount counts. What has no name or
    /// no amount, or isn't to be seen, is left out.
    /// </summary>
    [Fact]
    public void What_the_server_offers_is_read_with_its_oddities()
    {
        Assert.True(
            Read(
                """
                {"Id":"a","InternalProductId":"one","StoreProductId":"s1","Category":"Dai_ly deal","DisplayOrder":2,
                 "EfficiencyMultiplier":0,"efficiencyMultiplier":3,
                 "Rewards":[{"Type":"StarGem","Amount":1},{"Type":"Key","Amount":2},{"Type":"StarGem","Amount":5},
                            {"Type":"","Amount":1},{"Type":"x","Amount":0}]},
                {"Id":"two","Category":"one day a week","DisplayOrder":1,
                 "EfficiencyMultiplier":-2,"efficiencyMultiplier":-5},
                {"Id":""}, {"Id":"gone","archived":true}, {"Id":"hidden","visible":false},
                {"Id":"three","Category":"pickup"}
                """
            )
        );
        // Both spellings count as daily, and DisplayOrder puts "two" (1) before "one" (2). The
        // first package is known by its InternalProductId, not by its Id "a".
        Assert.Equal(["two", "one"], Store.GetPackagesByCategory("DAILY").Select(static package => package.Id));
        Assert.Equal(["three"], Store.GetPackagesByRawCategory("Pickup").Select(static package => package.Id));
        Assert.True(
            Store.TryGetPackage("one", out PackageEntry? one)
                && Store.TryGetPackage("two", out _)
                && !Store.TryGetPackage("gone", out _)
                && !Store.TryGetPackage("hidden", out _)
        );
        // The multiplier of 0 gives way to the 3 under the small letter. StarGem keeps its first
        // place but takes the last amount, 5 instead of 1.
        Assert.Equal(
            ("s1", 3, "StarGem 5 Key 2"),
            (
                one.StoreProductId,
                one.EfficiencyMultiplier,
                string.Join(' ', one.Rewards.Select(static reward => $"{reward.Type} {reward.Amount}"))
            )
        );
    }

    [Fact]
    public void It_goes_with_its_account()
    {
        Assert.True(Read("""{"Id":"one","Category":"daily"}"""));
        // A new release channel must not make the loaded list count as one of another context.
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "qa" });
        _driver.Run(0.1f);
        Assert.True(Store.HasLoadedPackageCatalogForCurrentContext);

        AccountScopedCacheCoordinator.ClearAll();
        Assert.Equal(
            (false, 0),
            (Store.HasLoadedPackageCatalogForCurrentContext, Store.GetPackagesByCategory("daily").Count)
        );
        // Nothing on sale is an answer too.
        Assert.True(Read(""));
        Assert.True(Store.HasLoadedPackageCatalogForCurrentContext);
        Assert.DoesNotContain(_driver.Log.Warnings, static warning => warning.Contains("[store]"));
    }

    /// <summary>
    /// A beginning is needed in each valid row. An end of 0 passes only with 0 hours, and an end
    /// before the beginning (900 after 1000) fails.
    /// </summary>
    [Theory]
    [InlineData(1000, 0, 0, true)]
    [InlineData(1000, 0, 24, false)]
    [InlineData(1000, 900, 0, false)]
    [InlineData(1000, 2000, 24, true)]
    [InlineData(0, 2000, 24, false)]
    public void An_offer_needs_a_beginning_and_an_end_or_neither(long first, long end, int hours, bool isValid) =>
        Assert.Equal(isValid, IAPManager.IsValidLimitedPackageActivationAck(first, end, hours));

    /// <summary>
    /// Returns what the reload reports. It's forced, so that a list read earlier can't stand in for
    /// the new answer.
    /// </summary>
    bool Read(string packages)
    {
        _server.Answer($$"""{"Packages":[{{packages}}]}""");
        return _driver.Ask(_ => Store.ReloadPackageCatalogAsync(forceRefresh: true));
    }
}
