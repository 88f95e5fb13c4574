using Engine;

namespace OutGame.Ads;

/// <summary>A strip at the edge of the window. Each tap counts as opening and closing the advertisement.</summary>
public sealed class AdBanner : Component
{
    public required Box strip;
    public required Button button;

    public void Lay(BannerPlace place, IAdViewer viewer)
    {
        button.Authored += () =>
        {
            viewer.Opened();
            viewer.Closed();
        };
        strip.at = new(new(0.5f, place.IsAtTop ? 1 : 0), default);
        strip.size = new(place.Width ?? CanvasFit.Width, place.Height);
    }
}
