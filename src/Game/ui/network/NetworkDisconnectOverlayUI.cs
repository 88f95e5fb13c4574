using Engine;

/// <summary>
/// Says why the game can't go on, mostly because of the connection, and offers one button. The caller decides what that
/// does, and whether it hides this.
/// </summary>
public sealed class NetworkDisconnectOverlayUI : Component
{
    /// <summary>Between a heading and what it is about.</summary>
    public const string Break = "\n\n";

    public required Box root;
    public required Group canvasGroup;
    public required Text titleText;
    public required Text messageText;
    public required Button confirmButton;
    public Text? confirmButtonText;

    bool _initialized;
    Func<Task>? _onConfirmAsync;
    string _defaultConfirmButtonText = "";

    public bool IsOpen { get; private set; }
    Text Label => confirmButtonText ??= confirmButton.Object.NeedInChildren<Text>();

    public void InitializeIfNeeded()
    {
        if (_initialized)
            return;
        _initialized = true;
        confirmButton.Clicked += () => Confirm().Watch("the way on without a connection");
        _defaultConfirmButtonText = Label.text?.Name ?? "";
        SetVisible(false);
    }

    public void Show(string reason, Func<Task>? onConfirmAsync) => Show(reason, null, null, onConfirmAsync);

    public void Show(string reason, Action onConfirm) => Show(reason, null, null, onConfirm);

    public void Show(string reason, string? message, string? buttonText, Action? onConfirm) =>
        Show(
            reason,
            message,
            buttonText,
            onConfirm is null
                ? null
                : () =>
                {
                    onConfirm();
                    return Task.CompletedTask;
                }
        );

    /// <param name="message">
    /// The part before the first empty line is the heading. If there is no message, the usual one is shown.
    /// </param>
    /// <param name="buttonText">If there is none, the button says what it usually does.</param>
    public void Show(string reason, string? message, string? buttonText, Func<Task>? onConfirmAsync)
    {
        InitializeIfNeeded();
        _onConfirmAsync = onConfirmAsync;
        string[] parts = message?.Split(Break, 2) ?? [];
        bool hasTitle = parts.Length == 2;
        Write(titleText, hasTitle ? parts[0] : null, "popup.offline");
        // If the server runs on this device, a file that it couldn't open may be the reason.
        Write(
            messageText,
            hasTitle ? parts[1]
                : string.IsNullOrWhiteSpace(message) ? AuthUiMessages.UnopenedFile
                : message,
            "UI_InternetConnectionRequired"
        );
        Write(Label, buttonText, _defaultConfirmButtonText);
        Object.Place = int.MaxValue;
        SetVisible(true);
        confirmButton.isPressable = true;
        Log.Info($"[NetworkDisconnectOverlay] Show reason={reason}");
    }

    public void Hide()
    {
        InitializeIfNeeded();
        SetVisible(false);
        Write(Label, null, _defaultConfirmButtonText);
    }

    protected override void Created() => InitializeIfNeeded();

    async Task Confirm()
    {
        confirmButton.isPressable = false;
        // The overlay may be shown again meanwhile. The button then belongs to the newer action.
        Func<Task>? action = _onConfirmAsync;
        try
        {
            if (action is not null)
                await action();
        }
        catch (Exception problem)
        {
            Log.Warning(
                $"[NetworkDisconnectOverlay] confirm callback exception: {problem.GetType().Name}: {problem.Message}"
            );
        }
        if (action == _onConfirmAsync)
            confirmButton.isPressable = true;
    }

    static void Write(Text text, string? written, string usual)
    {
        // A text from the server is shown as it is, even if something in it looks like markup.
        text.isPlain = !string.IsNullOrWhiteSpace(written);
        if (string.IsNullOrWhiteSpace(written))
            text.Show(usual);
        else
            text.Value = written;
    }

    void SetVisible(bool visible)
    {
        IsOpen = visible;
        canvasGroup.alpha = visible ? 1 : 0;
        canvasGroup.isLocked = !visible;
        canvasGroup.letsThrough = !visible;
        root.Object.IsOn = visible;
    }
}
