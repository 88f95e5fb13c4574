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

    /// <summary>It goes, and doesn't say so.</summary>
    Vanishes,
}

/// <param name="vanishes">It doesn't say that it has closed.</param>
sealed class PictureAd(AdRequest request, bool vanishes) : IFullScreenAd
{
    AdCardPopup? _card;

    public bool CanShow => _card is null;
    public bool IsShowing => _card is { IsAlive: true, IsShown: true };

    public void Show(IAdViewer viewer)
    {
        _card = Popups.Get<AdCardPopup>();
        _card.Show(viewer, request.Format == AdFormat.Rewarded, vanishes);
    }

    public void Destroy() { }
}

sealed class PictureBanner(BannerPlace place) : IBannerAd
{
    AdBanner? _strip;

    public void Load(IAdViewer viewer)
    {
        _strip = Game.Of<Content>().Get<Template>("ad-banner").Copy().Need<AdBanner>();
        _strip.Lay(place, viewer);
        viewer.Loaded();
    }

    public void Show() => _strip?.Object.IsOn = true;

    public void Hide() => _strip?.Object.IsOn = false;

    public void Destroy()
    {
        if (_strip is { IsAlive: true } strip)
            strip.Object.Destroy();
        _strip = null;
    }
}
