using Engine;
using OutGame.Ads;

/// <summary>Advertisements in all their moods, and those that the game itself never shows.</summary>
public sealed class AdsTryout : Component
{
    public required Button watch,
        trouble,
        interstitial,
        banner;
    public required Text troubleText,
        told;

    /// <summary>Each has its controllers.</summary>
    public required AdsChecker interstitialChecker,
        bannerChecker;

    static PictureAds Own => Game.Own<PictureAds>();

    protected override void Created()
    {
        watch.Clicked += () =>
        {
            told.Show("ads-tryout.asked");
            AdsManager.Instance.ShowRewardedAd(
                AdPlacement.Revive,
                () => told.Show("ads-tryout.rewarded"),
                () => told.Show("ads-tryout.failed"),
                null
            );
        };
        trouble.Clicked += () =>
        {
            Own.Trouble = (AdTrouble)(((int)Own.Trouble + 1) % Enum.GetValues<AdTrouble>().Length);
            Tell();
        };
        interstitial.Clicked += () => interstitialChecker.Object.IsOn = true;
        banner.Clicked += () => bannerChecker.Object.IsOn = !bannerChecker.Object.IsOn;
        Tell();
    }

    void Tell() => troubleText.Value = $"{Own.Trouble}";
}
