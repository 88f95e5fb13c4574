/// <summary>Ten faster minutes.</summary>
public sealed partial class PopupCanvasManager
{
    public void OpenBoostPopup() => GetPopup<BoostPopup>().Open();
}
