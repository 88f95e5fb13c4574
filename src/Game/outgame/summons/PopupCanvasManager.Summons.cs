public sealed partial class PopupCanvasManager
{
    /// <summary>Nobody can draw from one yet, and the ways there are off.</summary>
    public static bool HasPrizeBoards => false;

    // There is nothing to show yet.
    public void OpenDimensionSummonPopup(DimensionBannerData banner) { }
}
