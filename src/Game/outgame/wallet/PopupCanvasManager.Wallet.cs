/// <summary>What fills the purse.</summary>
public sealed partial class PopupCanvasManager
{
    // There is nothing to show yet.
    public void OpenSatietyChargePopup() { }
}
