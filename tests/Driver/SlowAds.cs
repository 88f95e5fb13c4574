using OutGame.Ads;

/// <summary>Advertisements that go on until the test says how they end.</summary>
public sealed class SlowAds : IAdNetwork
{
    /// <summary>What the newest advertisement waits for. What it has earned is paid when it has closed.</summary>
    public Action? Reward,
        Failed,
        Closed;

    /// <summary>Gives the game such advertisements, for a player who has to watch them.</summary>
    public static SlowAds For(GameDriver driver)
    {
        var ads = new SlowAds();
        driver.Game.Add<IAdNetwork>(ads);
        driver.Manager<AdsManager>();
        driver.Manager<ShopManager>().ApplyMembershipCache(0, null, null, null);
        return ads;
    }

    public void Initialize(Action ready) => ready();

    public void Load(AdRequest request, Action<IFullScreenAd?, string?> loaded) => loaded(new Ad(this), null);

    public IBannerAd MakeBanner(AdRequest request, BannerPlace place) => throw new NotSupportedException();

    sealed class Ad(SlowAds all) : IFullScreenAd
    {
        public bool CanShow => true;
        public bool IsShowing => true;

        public void Show(IAdViewer viewer)
        {
            all.Reward = viewer.Rewarded;
            all.Failed = () => viewer.Failed("there was none");
            all.Closed = viewer.Closed;
            viewer.Opened();
        }

        public void Destroy() { }
    }
}
