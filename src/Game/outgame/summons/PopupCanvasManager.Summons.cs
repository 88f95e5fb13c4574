public sealed partial class PopupCanvasManager
{
    // There is nothing to show yet.
    public void OpenDimensionSummonPopup(DimensionBannerData banner) { }

    /// <summary>Somebody lacks so many. There is no shop yet that could sell them.</summary>
    public void BuyCrystalStones(int missing) => ShowSystemMessageType2("summon.too_few", 2.5f);
}
