using Engine;

/// <summary>Says what an event mode is about. It lets taps through.</summary>
public sealed class EventModeDescriptionPopupUI : Component
{
    public required Text messageText;
    public Group? panelCanvasGroup;

    public void SetMessage(string message)
    {
        if (messageText.Value != message)
            messageText.Value = message;
        if (panelCanvasGroup is { } group)
        {
            group.alpha = 1;
            group.isLocked = true;
            group.letsThrough = true;
        }
        Object.IsOn = !string.IsNullOrEmpty(message);
    }
}
