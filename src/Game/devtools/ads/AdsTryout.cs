using Engine;
using OutGame.Ads;

/// <summary>Shows advertisements with any kind of trouble, and the kinds that the game itself never shows.</summary>
public sealed class AdsTryout : Component
{
    public required Button watch,
        trouble,
        interstitial,
        banner;
    public required Text troubleText,
        told;

    /// <summary>Their copies show an advertisement as soon as they are made.</summary>
    public required Template interstitials,
        banners;

    SceneObject? _interstitial,
        _banner;

    static PictureAds Own => Game.Own<PictureAds>();

    protected override void Created()
    {
        watch.Clicked += Watch;
        trouble.Clicked += () =>
        {
            Own.Trouble = (AdTrouble)(((int)Own.Trouble + 1) % Enum.GetValues<AdTrouble>().Length);
            Tell();
        };
        interstitial.Clicked += ShowInterstitial;
        banner.Clicked += ShowOrHideBanner;
        Tell();
    }

    void Watch()
    {
        bool isRewarded = false;
        told.Show("ads-tryout.asked");
        AdsManager.Instance.ShowRewardedAd(
            AdPlacement.Revive,
            () => isRewarded = true,
            () => told.Show("ads-tryout.failed"),
            () => told.Show(isRewarded ? "ads-tryout.rewarded" : "")
        );
    }

    /// <summary>Makes a new controller each time, since one alone waits between two advertisements.</summary>
    void ShowInterstitial()
    {
        _interstitial?.Destroy();
        _interstitial = interstitials.Copy(Object);
    }

    void ShowOrHideBanner()
    {
        if (_banner is { } shown)
        {
            shown.Destroy();
            _banner = null;
        }
        else
            _banner = banners.Copy(Object);
    }

    void Tell() => troubleText.Value = $"{Own.Trouble}";
}
