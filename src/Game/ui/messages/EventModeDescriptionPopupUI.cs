using Engine;

/// <summary>Says what an event mode is about. It lets taps through.</summary>
public sealed class EventModeDescriptionPopupUI : Component
{
    public required Text messageText;
    public required Group panelCanvasGroup;

    public void SetMessage(string message)
    {
        if (messageText.Value != message)
            messageText.Value = message;
        panelCanvasGroup.letsThrough = true;
        Object.IsOn = message.Length > 0;
    }
}
