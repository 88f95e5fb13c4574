using Engine;

/// <summary>Short messages in front of everything.</summary>
public sealed class SystemMessages : Component
{
    public required SystemMessageUI systemMessageUI;

    /// <summary>Tells why something can't be done. Both can be read at once.</summary>
    public required SystemMessageUI systemMessageUIType2;

    /// <param name="message">What is read, or the key of a text.</param>
    public void Show(string message, float? displaySeconds = null, bool waitForClick = false, Action? onComplete = null) =>
        Show(systemMessageUI, message, displaySeconds, waitForClick, onComplete);

    public void ShowType2(string message, float? displaySeconds = null, bool waitForClick = false, Action? onComplete = null) =>
        Show(systemMessageUIType2, message, displaySeconds, waitForClick, onComplete);

    void Show(SystemMessageUI toast, string message, float? displaySeconds, bool waitForClick, Action? onComplete)
    {
        Object.Place = int.MaxValue;
        toast.Object.Place = int.MaxValue;
        toast.ShowMessage(message, displaySeconds, waitForClick, onComplete);
    }
}
