using Engine;

/// <summary>
/// Says what an event mode is about. It lets taps through, and gives way to the words about a blessing.
/// </summary>
public sealed class EventModeDescriptionPopupUI : Component
{
    public required Text messageText;
    public required Group panelCanvasGroup;

    public void SetMessage(string message) => WriteBy(() => message);

    /// <summary>The words follow the player's language.</summary>
    internal void WriteBy(Func<string> write)
    {
        messageText.WriteBy(write);
        panelCanvasGroup.letsThrough = true;
        Object.IsOn = messageText.Value.Length > 0;
    }

    protected override void LateUpdate() =>
        panelCanvasGroup.alpha = PopupCanvasManager.InstanceOrNone is { blessingInfoVisController.IsVisible: true }
            ? 0
            : 1;
}
