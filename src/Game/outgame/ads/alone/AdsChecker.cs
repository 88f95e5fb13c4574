/*
 * Once the ad SDK reports back, this component picks one of three sibling controllers by format
 * and hands it the placement. Started passes Begin as the callback; Begin switches the siblings
 * off and then calls the overload for a full-screen ad or a banner. External control is set before
 * a controller is switched on, because its own Started would otherwise load when autoLoadOnStart
 * is set.
 */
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

    protected override void Started() => AdsManager.Instance.InitializeSdk(Begin);

    /// <summary>
    /// Switches on only the controller of the chosen format, and none if the placement has no such ad.
    /// </summary>
    void Begin()
    {
        // The callback can come later than Started, when this component may already be gone.
        if (!IsAlive)
            return;
        RewardedAdController? rewarded = Object.Get<RewardedAdController>();
        InterstitialAdController? interstitial = Object.Get<InterstitialAdController>();
        BannerAdController? banner = Object.Get<BannerAdController>();
        // They go off before the unit is looked up, so the early return below leaves none of them
        // running.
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
        // Handlers are attached before Load, so a load that finishes quickly still finds them.
        chosen.OnAdDisplayed += () =>
            AnalyticsEventManager.Instance.LogEvent(
                format == AdFormat.Rewarded ? AnalyticsEvent.AdRewardedShown : AnalyticsEvent.AdInterstitialShown,
                []
            );
        if (showOnStart)
            chosen.OnAdLoaded += ShowFirst;
        if (loadOnStart)
            chosen.Load();

        void ShowFirst()
        {
            // Detaches itself before showing, so the ad that is reloaded after closing isn't shown
            // as well.
            chosen.OnAdLoaded -= ShowFirst;
            chosen.Show();
        }
    }

    void Begin(BannerAdController? chosen)
    {
        if (chosen is null)
            return;
        chosen.EnableExternalControl(true);
        chosen.SetPlacement(placement);
        chosen.IsOn = true;
        // A banner shows itself when loaded, so it needs no handler like ShowFirst, only this flag
        // before Load.
        chosen.showOnLoad = showOnStart;
        if (loadOnStart)
            chosen.Load();
    }
}
