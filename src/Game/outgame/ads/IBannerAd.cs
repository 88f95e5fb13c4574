namespace OutGame.Ads;

/// <summary>A strip at the edge of the window.</summary>
public interface IBannerAd
{
    void Load(IAdViewer viewer);
    void Show();
    void Hide();
    void Destroy();
}

/// <param name="Width">Null for the whole width, and a height that fits it.</param>
public readonly record struct BannerPlace(bool IsAtTop, int? Width, int Height);
