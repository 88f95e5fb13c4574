/*
 * Owns one banner at a time and acts as its viewer: Load makes it and hands itself over, and the
 * network's calls to Loaded, Failed and the others update the flags and raise the events. Drop
 * destroys the banner and clears both flags, before a new load and when the component is
 * destroyed. Unlike the full-screen controllers, it doesn't try again after a failure.
 */
using Engine;

namespace OutGame.Ads;

/// <summary>Keeps a strip at the edge of the window.</summary>
public sealed class BannerAdController : Component, IAdViewer
{
    const int AdaptiveHeight = 150;

    public AdPlacement placement = AdPlacement.OptionBanner;
    public bool isAtTop,
        useAdaptiveBanner = true,
        autoLoadOnStart = true,
        showOnLoad = true;
    public int customWidth = 320,
        customHeight = 50;

    IBannerAd? _banner;
    bool _isExternal;

    public event Action? OnAdLoaded,
        OnAdOpened,
        OnAdClosed;
    public event Action<string>? OnAdFailedToLoad;
    public event Action<AdValue>? OnPaidEvent;

    public bool IsLoaded { get; private set; }
    public bool IsLoading { get; private set; }

    public void SetPlacement(AdPlacement placement) => this.placement = placement;

    public void EnableExternalControl(bool enable) => _isExternal = enable;

    /// <summary>Loads a banner in place of the one that is there.</summary>
    public void Load()
    {
        AdsManager ads = AdsManager.Instance;
        // A call during a load is ignored, and so is one for a placement without a unit id;
        // neither raises an event.
        if (IsLoading || ads.GetAdUnitId(placement, AdFormat.Banner) is not { Length: > 0 } unit)
            return;
        // Must come before IsLoading is set, because Drop clears it.
        Drop();
        IsLoading = true;
        // Custom sizes below 1 are raised to 1. They are ignored while the adaptive banner is in
        // use.
        _banner = ads.Network.MakeBanner(
            AdsManager.BuildAdRequest(AdFormat.Banner, unit),
            useAdaptiveBanner
                ? new(isAtTop, Width: null, AdaptiveHeight)
                : new(isAtTop, Math.Max(1, customWidth), Math.Max(1, customHeight))
        );
        // Called only after _banner and IsLoading are set, so that an answer during the call finds
        // both.
        _banner.Load(this);
    }

    public void Show()
    {
        // A call before the banner has loaded is not remembered; showOnLoad decides what happens
        // then.
        if (IsLoaded)
            _banner?.Show();
    }

    public void Hide() => _banner?.Hide();

    void IAdViewer.Loaded()
    {
        IsLoading = false;
        // Set before the event and before Show, which does nothing while this is false.
        IsLoaded = true;
        OnAdLoaded?.Invoke();
        if (showOnLoad)
            Show();
    }

    void IAdViewer.Opened() => OnAdOpened?.Invoke();

    void IAdViewer.Closed() => OnAdClosed?.Invoke();

    void IAdViewer.Failed(string problem)
    {
        // The failed banner stays in _banner until the next Load or the end of the component drops
        // it.
        IsLoading = false;
        IsLoaded = false;
        Log.Warning($"[ads] no banner for {placement}: {problem}");
        OnAdFailedToLoad?.Invoke(problem);
    }

    void IAdViewer.Paid(AdValue value)
    {
        OnPaidEvent?.Invoke(value);
        AdsRevenueRouter.TrackPaid(AdsManager.Instance.Network.Name, placement, AdFormat.Banner, value);
    }

    protected override void Started()
    {
        // External control has to be enabled before this runs to prevent the load.
        if (autoLoadOnStart && !_isExternal)
            Load();
    }

    protected override void Destroyed() => Drop();

    void Drop()
    {
        _banner?.Destroy();
        _banner = null;
        IsLoading = false;
        IsLoaded = false;
    }
}
