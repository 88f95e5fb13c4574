using Engine;

namespace OutGame.Ads;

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
