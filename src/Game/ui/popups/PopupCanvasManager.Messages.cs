using Engine;

/// <summary>Short messages in front of everything. Without their widget, whoever waits for the end of one is told at once.</summary>
public partial class PopupCanvasManager
{
    const float ErrorSeconds = 2.5f;

    public SystemMessageUI? systemMessageUI, systemMessageUIType2;

    public SystemMessageUI? GetSystemMessageUI() => systemMessageUI;
    public SystemMessageUI? GetSystemMessageUIType2() => systemMessageUIType2;

    /// <param name="message">What is read, or the key of a text.</param>
    public void ShowSystemMessage(string message, float? displaySeconds = null, bool waitForClick = false, Action? onComplete = null) =>
        Show(systemMessageUI, message, displaySeconds, waitForClick, onComplete);

    public void ShowSystemMessageType2(string message, float? displaySeconds = null, bool waitForClick = false, Action? onComplete = null) =>
        Show(systemMessageUIType2, message, displaySeconds, waitForClick, onComplete);

    public void HideSystemMessageImmediate() => systemMessageUI?.HideImmediate();

    /// <summary>After the message was shown: taps before that moment of real time are none.</summary>
    public void SetSystemMessagePointerClickableAfter(double unscaledTime) => systemMessageUI?.SetPointerClickableAfter(unscaledTime);

    public void ShowLocalizedInfoBanner(string key, float displaySeconds, Action? onComplete = null) => ShowSystemMessage(key, displaySeconds, false, onComplete);

    public void ShowErrorMessage(string? message, Action? onComplete = null)
    {
        if (string.IsNullOrEmpty(message) || systemMessageUI is null)
        {
            onComplete?.Invoke();
            return;
        }
        Log.Error($"[PopupCanvasManager] {message}");
        ShowSystemMessage(message, ErrorSeconds, false, onComplete);
    }

    static void Show(SystemMessageUI? toast, string message, float? displaySeconds, bool waitForClick, Action? onComplete)
    {
        if (toast is null)
        {
            onComplete?.Invoke();
            return;
        }
        toast.Object.IsOn = true;
        if (toast.Object.Parent is { Parent: not null } parent) parent.Place = int.MaxValue;
        toast.Object.Place = int.MaxValue;
        if (toast.Object.Get<Canvas>() is null) toast.Object.Add(new Canvas { order = short.MaxValue });
        toast.ShowMessage(message, displaySeconds, waitForClick, onComplete);
    }
}
