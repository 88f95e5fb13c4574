/*
 * Holds at most one full-screen ad and takes it through loading, showing and closing, while
 * subclasses supply the format and the reward. Load starts LoadNow, which stores the ad or leaves
 * another try to the backoff; Show passes the ad to the network with this object as its viewer.
 * Closed and Failed both drop the ad, then load again at once or after a delay. The sound manager
 * is told when an ad opens and again when it is dropped.
 */
using Engine;

namespace OutGame.Ads;

/// <summary>
/// Loads and shows advertisements of one place by itself, to try them out. The game asks <see cref="AdsManager"/>.
/// </summary>
public abstract class FullScreenAdController : Component, IAdViewer
{
    public AdPlacement placement;
    public bool autoLoadOnStart = true,
        autoReloadAfterClosed = true;
    public float initialRetryDelay = 1,
        maxRetryDelay = 30;

    IFullScreenAd? _ad;
    /// <summary>
    /// _isQuiet is true from Opened until Drop, so each start told to the sound manager gets one
    /// end.
    /// </summary>
    bool _isExternal,
        _isQuiet;

    public event Action? OnAdLoaded,
        OnAdDisplayed,
        OnAdClosed;
    public event Action<string>? OnAdFailedToLoad,
        OnAdFailedToPresent;
    public event Action<AdValue>? OnPaidEvent;

    public bool IsLoaded => _ad is not null;
    public bool IsLoading { get; private set; }

    protected abstract AdFormat Format { get; }

    /// <summary>
    /// Made on first use with the delays of that moment; changing the two fields later has no
    /// effect.
    /// </summary>
    BackoffHelper Backoff => field ??= new(this, initialRetryDelay, maxRetryDelay);

    public void SetPlacement(AdPlacement placement) => this.placement = placement;

    /// <summary>When enabled, only the caller says when an advertisement is loaded.</summary>
    public void EnableExternalControl(bool enable)
    {
        _isExternal = enable;
        if (enable)
            Backoff.Reset();
    }

    public void Load()
    {
        if (IsLoading)
            return;
        // Replaces a waiting retry but keeps the lengthened delay, which only Reset shortens.
        Backoff.Cancel();
        AdsManager ads = AdsManager.Instance;
        if (ads.GetAdUnitId(placement, Format) is { Length: > 0 } unit)
            LoadNow(unit).Watch("loading an advertisement");
    }

    /// <summary>False when no advertisement is loaded, or the last one was shown too recently.</summary>
    public virtual bool Show()
    {
        if (_ad is not { } ad)
            return false;
        // The ad stays in _ad while it is on screen, so IsLoaded remains true until Closed or
        // Failed.
        ad.Show(this);
        return true;
    }

    void IAdViewer.Opened()
    {
        if (!_isQuiet)
            SoundManager.Instance.NotifyFullscreenAdPresented();
        _isQuiet = true;
        OnAdDisplayed?.Invoke();
    }

    void IAdViewer.Rewarded() => Earned();

    void IAdViewer.Closed()
    {
        // Dropped before the event, so handlers find IsLoaded false and the sound already given
        // back.
        Drop();
        OnAdClosed?.Invoke();
        if (!autoReloadAfterClosed)
            return;
        Backoff.Reset();
        Load();
    }

    void IAdViewer.Failed(string problem)
    {
        Drop();
        Log.Warning($"[ads] the advertisement for {placement} could not be shown: {problem}");
        OnAdFailedToPresent?.Invoke(problem);
        // An ad that failed to show is gone, so a new one is loaded after the current delay.
        Backoff.Retry(Load);
    }

    void IAdViewer.Paid(AdValue value)
    {
        OnPaidEvent?.Invoke(value);
        AdsRevenueRouter.TrackPaid(AdsManager.Instance.Network.Name, placement, Format, value);
    }

    protected virtual void Earned() { }

    protected override void Started()
    {
        if (autoLoadOnStart && !_isExternal)
            Load();
    }

    protected override void Destroyed() => Drop();

    async Task LoadNow(string unit)
    {
        // Set before the await, so that a second Load is turned away while this one is under way.
        IsLoading = true;
        Drop();
        (IFullScreenAd? ad, string problem) = await AdLoads.Load(
            AdsManager.Instance.Network,
            AdsManager.BuildAdRequest(Format, unit)
        );
        IsLoading = false;
        // The component may have been destroyed during the await. Its Destroyed has then already
        // run and can't drop this ad, so it is destroyed here.
        if (!IsAlive)
            AdLoads.Destroy(ad);
        else if (ad is null)
        {
            Log.Warning($"[ads] none for {placement}: {problem}");
            OnAdFailedToLoad?.Invoke(problem);
            Backoff.Retry(Load);
        }
        else
        {
            Backoff.Reset();
            // Stored before the event, since a handler may call Show at once, as AdsChecker does.
            _ad = ad;
            OnAdLoaded?.Invoke();
        }
    }

    /// <summary>Throws the advertisement away and lets the game sound again.</summary>
    void Drop()
    {
        AdLoads.Destroy(_ad);
        _ad = null;
        // Also reached when the component is destroyed with an ad open, so the game isn't left
        // silent.
        if (_isQuiet)
            SoundManager.Instance.NotifyFullscreenAdEnded();
        _isQuiet = false;
    }
}
