public sealed partial class PopupCanvasManager
{
    /// <summary>
    /// The window is looked up by its type at each call.
    /// </summary>
    public void OpenStoneUI() => Popups.Get<StoneUI>().Show();
}
