/// <summary>Who sells on the way.</summary>
public sealed partial class PopupCanvasManager
{
    public required ShopPopupController shopPopupController;
}
