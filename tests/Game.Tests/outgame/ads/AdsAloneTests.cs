/*
 * Runs the controllers that load and show advertisements by themselves against a network that
 * answers at once, and checks what is reported about consent and earnings. The constructor adds
 * the network before the manager is made, and the tests then move the game's clock and count loads
 * and shows. Closing is left to the test, which calls the viewer that the network kept from the
 * last show.
 */
using OutGame.Ads;
using OutGame.Analytics;
using Xunit;

/// <summary>Advertisements that load and show themselves, and what is reported of them.</summary>
public sealed class AdsAloneTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly SlowNetwork _network = new();

    public AdsAloneTests()
    {
        _driver.Game.Add<IAdNetwork>(_network);
        _driver.Manager<AdsManager>();
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_advertisement_that_shows_itself_comes_once_and_not_again_too_soon()
    {
        // The controller doesn't load on its own here, so it is the checker that gets the
        // advertisement loaded and shown.
        InterstitialAdController controller = new() { autoLoadOnStart = false, cooldownSeconds = 9 };
        int shown = 0;
        controller.OnAdDisplayed += () => shown++;
        _driver.Make(
            new AdsChecker
            {
                format = AdFormat.Interstitial,
                placement = AdPlacement.GameoverInterstitial,
                showOnStart = true,
            },
            controller
        );
        _driver.Run(0.1f);
        Assert.Equal(1, shown);
        // The next one is loaded, and waits.
        _network.Viewer.Closed();
        _driver.Run(0.1f);
        Assert.True(controller.IsLoaded);
        // It is loaded but refused, because only 0.1 of the 9 seconds have passed since the last
        // one was closed.
        Assert.False(controller.Show());
        Assert.Equal(1, shown);
        _driver.Run(9);
        // The tuple is worked out from left to right, so shown is read after Show has raised it to
        // 2.
        Assert.Equal((true, 2), (controller.Show(), shown));
    }

    [Fact]
    public void After_each_failure_the_pause_before_the_next_try_doubles_and_stands_still_with_the_game()
    {
        _network.IsEmpty = true;
        _driver.Make(new RewardedAdController());
        // The pauses are 1, 2, 4 and 8 s, so loads come at about 0, 1, 3, 7 and 15 s. The checks
        // fall at 0.5, 1.5, 3.5 and 7.5 s, each half a second after a load is due.
        foreach ((float seconds, int loads) in (ReadOnlySpan<(float, int)>)[(0.5f, 1), (1, 2), (2, 3), (4, 4)])
        {
            _driver.Run(seconds);
            Assert.Equal(loads, _network.Loads);
        }
        // 20 seconds would be more than enough for the pause of 8, so a load in this time would
        // mean that the wait ignores the game's clock.
        _driver.Game.Clock.Pause(this);
        _driver.Run(20);
        Assert.Equal(4, _network.Loads);
        _driver.Game.Clock.Release(this);
        _driver.Run(8);
        Assert.Equal(5, _network.Loads);
    }

    /// <summary>
    /// A player who hasn't been asked yet is treated like one who refused.
    /// </summary>
    [Theory]
    [InlineData(IosAttAuthorization.Status.NotDetermined, true)]
    [InlineData(IosAttAuthorization.Status.Denied, true)]
    [InlineData(IosAttAuthorization.Status.Authorized, false)]
    public void Only_players_who_agree_get_personal_advertisements(IosAttAuthorization.Status status, bool isForAnybody)
    {
        AdsConsentState.SetFromAttStatus(status);
        Assert.Equal(isForAnybody, AdsManager.BuildAdRequest(AdFormat.Rewarded, "any").IsNonPersonalized);
    }

    [Fact]
    public void What_an_advertisement_has_earned_is_reported()
    {
        var told = new ToldAttribution();
        _driver.Game.Add<IAttributionService>(told);
        // Earnings of 0 are not reported, so only the second call leaves an event. Its amount is
        // in millionths: 2,500,000 becomes 2.5.
        AdsRevenueRouter.TrackPaid("own", AdPlacement.Revive, AdFormat.Rewarded, new(0, "EUR", "exact"));
        AdsRevenueRouter.TrackPaid("own", AdPlacement.Revive, AdFormat.Rewarded, new(2_500_000, "", "exact"));
        IReadOnlyDictionary<string, object> paid = Assert.Single(told.Events).Told;
        Assert.Equal(2.5, paid["value"]);
        Assert.Equal("USD", paid["currency"]);
        Assert.Equal("Revive", paid["ad_placement"]);
        Assert.Equal("rewarded", paid["ad_format"]);
    }

    /// <summary>
    /// Network and advertisement in one, so each load gives the same object. It calls back within
    /// Load and tells of opening within Show, but never of closing.
    /// </summary>
    sealed class SlowNetwork : IAdNetwork, IFullScreenAd
    {
        public bool IsEmpty { get; set; }
        public int Loads { get; private set; }
        public IAdViewer? Viewer { get; private set; }
        public bool CanShow => true;
        public bool IsShowing => true;

        public void Initialize(Action ready) => ready();

        public void Load(AdRequest request, Action<IFullScreenAd?, string?> loaded)
        {
            Loads++;
            loaded(IsEmpty ? null : this, null);
        }

        public void Show(IAdViewer viewer)
        {
            Viewer = viewer;
            viewer.Opened();
        }

        public IBannerAd MakeBanner(AdRequest request, BannerPlace place) => throw new NotSupportedException();

        public void Destroy() { }
    }
}
