public sealed partial class PopupCanvasManager
{
    // There is nothing to show yet.
    public void OpenPassEnterPopups() { }
}
