/// <summary>The question that a fallen hero is asked.</summary>
public partial class PopupCanvasManager
{
    public bool CanOfferRevival => GameManager.Instance?.ActivePlayer is not null;
    public bool IsRevivalOffered => FindPopup<ResurrectPopupUI>() is { Object.IsActive: true };

    public void OpenResurrectPopup()
    {
        if (GameManager.Instance?.ActivePlayer is { } hero) GetPopup<ResurrectPopupUI>().Offer(hero);
    }
}
