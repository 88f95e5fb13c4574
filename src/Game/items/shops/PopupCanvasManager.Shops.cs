/// <summary>The shop that heroes meet in a run.</summary>
public sealed partial class PopupCanvasManager
{
    public required ShopPopupController shopPopupController;
}
