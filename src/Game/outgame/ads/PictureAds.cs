using Engine;

namespace OutGame.Ads;

/// <summary>
/// The game's own advertisements: a card with a picture, and something worth knowing. For developers it can also behave
/// as badly as any other.
/// </summary>
public sealed class PictureAds : IAdNetwork
{
    const float LateSeconds = 14;

    public AdTrouble Trouble { get; set; }

    public void Initialize(Action ready)
    {
        if (Trouble != AdTrouble.Silent)
            ready();
    }

    public void Load(AdRequest request, Action<IFullScreenAd?, string?> loaded)
    {
        switch (Trouble)
        {
            case AdTrouble.Fails:
                loaded(null, "there is none today");
                break;
            case AdTrouble.Late:
                LoadLate(request, loaded).Watch("loading an advertisement late");
                break;
            case AdTrouble.Silent:
                break;
            default:
                loaded(new PictureAd(request, vanishes: Trouble == AdTrouble.Vanishes), null);
                break;
        }
    }

    public IBannerAd MakeBanner(AdRequest request, BannerPlace place) => new PictureBanner(place);

    static async Task LoadLate(AdRequest request, Action<IFullScreenAd?, string?> loaded)
    {
        await Task.Delay(TimeSpan.FromSeconds(LateSeconds), Game.Current.Clock);
        loaded(new PictureAd(request, vanishes: false), null);
    }
}

/// <summary>What can go wrong with advertisements.</summary>
public enum AdTrouble
{
    None,
    Fails,
    Silent,
    Late,

    /// <summary>The advertisement goes, and doesn't say so.</summary>
    Vanishes,
}
