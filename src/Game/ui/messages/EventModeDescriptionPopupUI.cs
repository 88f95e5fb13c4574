using Engine;

/// <summary>What an event mode is about; seen while there is something to say, and never in the way of a tap.</summary>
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
