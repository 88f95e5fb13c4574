using Engine;
using OutGame.Analytics;

namespace OutGame.Ads;

/// <summary>Lets one of the controllers beside it load an advertisement, and shows the first one if asked to.</summary>
public sealed class AdsChecker : Component
{
    public AdFormat format = AdFormat.Rewarded;
    public AdPlacement placement;
    public bool loadOnStart = true,
        showOnStart;

    Action? _showFirst;

    protected override void Started() => AdsManager.Instance.InitializeSdk(Begin);

    /// <summary>Only the chosen one works, and none where there is no such advertisement.</summary>
    void Begin()
    {
        if (!IsAlive)
            return;
        RewardedAdController? rewarded = Object.Get<RewardedAdController>();
        InterstitialAdController? interstitial = Object.Get<InterstitialAdController>();
        BannerAdController? banner = Object.Get<BannerAdController>();
        foreach (Component? one in (ReadOnlySpan<Component?>)[rewarded, interstitial, banner])
            one?.IsOn = false;
        if (AdsManager.Instance.GetAdUnitId(placement, format) is not { Length: > 0 })
            return;
        if (format == AdFormat.Banner)
            Begin(banner);
        else
            Begin(format == AdFormat.Rewarded ? rewarded : interstitial);
    }

    void Begin(FullScreenAdController? chosen)
    {
        if (chosen is null)
            return;
        chosen.EnableExternalControl(true);
        chosen.SetPlacement(placement);
        chosen.IsOn = true;
        chosen.OnAdDisplayed += () =>
            AnalyticsEventManager.Instance.LogEvent(
                format == AdFormat.Rewarded ? AnalyticsEvent.AdRewardedShown : AnalyticsEvent.AdInterstitialShown,
                []
            );
        _showFirst = () =>
        {
            chosen.OnAdLoaded -= _showFirst;
            if (showOnStart)
                chosen.Show();
        };
        chosen.OnAdLoaded += _showFirst;
        if (loadOnStart)
            chosen.Load();
    }

    void Begin(BannerAdController? chosen)
    {
        if (chosen is null)
            return;
        chosen.EnableExternalControl(true);
        chosen.SetPlacement(placement);
        chosen.IsOn = true;
        chosen.showOnLoad = showOnStart;
        if (loadOnStart)
            chosen.Load();
    }
}
