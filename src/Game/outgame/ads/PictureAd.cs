/*
 * Shows its card through AdCardPopup and keeps hold of it, so that CanShow stays false once Show
 * has been called.
 */
namespace OutGame.Ads;

/// <inheritdoc cref="AdCardPopup.Show"/>
sealed class PictureAd(AdRequest request, bool vanishes) : IFullScreenAd
{
    AdCardPopup? _card;

    public bool CanShow => _card is null;
    public bool IsShowing => _card is { IsShown: true };

    public void Show(IAdViewer viewer)
    {
        _card = Popups.Get<AdCardPopup>();
        _card.Show(viewer, request.Format == AdFormat.Rewarded, vanishes);
    }

    public void Destroy() { }
}
