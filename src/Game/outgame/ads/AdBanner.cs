using Engine;

namespace OutGame.Ads;

/// <summary>A strip at the edge of the window. Each tap counts as opening and closing the advertisement.</summary>
public sealed class AdBanner : Component
{
    public required Box strip;
    public required Button button;

    IAdViewer? _viewer;

    public void Lay(BannerPlace place, IAdViewer viewer)
    {
        _viewer = viewer;
        strip.at = new(new(0.5f, place.IsAtTop ? 1 : 0), default);
        strip.size = new(place.Width ?? CanvasFit.Width, place.Height);
        Object.IsOn = false;
    }

    protected override void Created() =>
        button.Authored += () =>
        {
            _viewer?.Opened();
            _viewer?.Closed();
        };
}
