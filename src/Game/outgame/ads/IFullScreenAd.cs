namespace OutGame.Ads;

/// <summary>An advertisement that fills the screen. It is shown once.</summary>
public interface IFullScreenAd
{
    bool CanShow { get; }

    /// <summary>The advertisement can be seen just now.</summary>
    bool IsShowing { get; }

    /// <param name="viewer">Told in play, and never inside this call.</param>
    void Show(IAdViewer viewer);
    void Destroy();
}
