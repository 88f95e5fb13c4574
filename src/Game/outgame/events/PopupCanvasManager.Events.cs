public sealed partial class PopupCanvasManager
{
    /// <summary>
    /// Returns nothing, so callers don't get the popup that Popups.Open hands back.
    /// </summary>
    public void OpenShellCollectEventPopup() => Popups.Open<ShellCollectEventPopupUI>();
}
