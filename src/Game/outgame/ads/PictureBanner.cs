/*
 * Copies the ad-banner template as soon as it is constructed; Load then lays the copy out and
 * reports Loaded before returning.
 */
using Engine;

namespace OutGame.Ads;

sealed class PictureBanner(BannerPlace place) : IBannerAd
{
    readonly AdBanner _strip = Game.Of<Content>().Get<Template>("ad-banner").Copy().Need<AdBanner>();

    public void Load(IAdViewer viewer)
    {
        _strip.Lay(place, viewer);
        viewer.Loaded();
    }

    public void Show() => _strip.Object.IsOn = true;

    public void Hide() => _strip.Object.IsOn = false;

    public void Destroy() => _strip.Object.Destroy();
}
