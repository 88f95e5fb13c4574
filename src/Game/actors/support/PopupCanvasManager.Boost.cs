/// <summary>Opens the popup that makes the hero faster for some minutes.</summary>
public sealed partial class PopupCanvasManager
{
    public void OpenBoostPopup() => GetPopup<BoostPopup>().Open();
}
