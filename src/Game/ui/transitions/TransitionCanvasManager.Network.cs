/*
 * Shows two prompts about the connection: an overlay with a confirm action, and a button for
 * trying again. Both are optional, and the methods that show them return false and change nothing
 * when the needed objects aren't set. A click on the retry button starts nothing by itself; it
 * sets IsLoadingReconnectClicked and is reported, and whoever asked for the button has to watch
 * that flag.
 */
using Engine;
using OutGame.Analytics;

/// <summary>Prompts about the connection, which must be seen in front of covers too.</summary>
public partial class TransitionCanvasManager
{
    public NetworkDisconnectOverlayUI? networkDisconnectOverlay;
    public Box? networkReconnectRetryRoot;
    public Button? networkReconnectRetryButton;

    /// <summary>
    /// Kept from showing the button until the click, so that both reports name the same caller.
    /// </summary>
    string _networkReconnectRetryCaller = "unknown";

    public bool IsNetworkDisconnectOpen => networkDisconnectOverlay is { IsOpen: true };
    /// <summary>
    /// Cleared both by showing and by hiding the button, so it must be read before
    /// HideLoadingReconnect.
    /// </summary>
    public bool IsLoadingReconnectClicked { get; private set; }

    /// <summary>
    /// Without a separate root, the button's own object is switched on and off.
    /// </summary>
    SceneObject? RetryRoot => networkReconnectRetryRoot?.Object ?? networkReconnectRetryButton?.Object;

    public bool TryShowNetworkDisconnect(string reason, Func<Task> onConfirmAsync) =>
        TryShowNetworkDisconnect(reason, null, null, onConfirmAsync);

    public bool TryShowNetworkDisconnect(string reason, Action? onConfirm) =>
        TryShowNetworkDisconnect(reason, null, null, onConfirm);

    public bool TryShowNetworkDisconnect(string reason, string? message, string? buttonText, Func<Task> onConfirmAsync)
    {
        // On false, onConfirmAsync is dropped without being called, so the caller has to go on by
        // itself.
        if (PrepareOverlay() is not { } overlay)
            return false;
        overlay.Show(reason, message, buttonText, onConfirmAsync);
        return true;
    }

    public bool TryShowNetworkDisconnect(string reason, string? message, string? buttonText, Action? onConfirm)
    {
        if (PrepareOverlay() is not { } overlay)
            return false;
        overlay.Show(reason, message, buttonText, onConfirm);
        return true;
    }

    public void HideNetworkDisconnect() => networkDisconnectOverlay?.Hide();

    /// <summary>What a retry does, whoever asked for the button decides.</summary>
    public bool TryShowLoadingReconnect(string caller)
    {
        if (RetryRoot is not { } root || networkReconnectRetryButton is not { } button)
            return false;
        Activate();
        RefreshCanvasBinding();
        // Removed before it is added, so that showing the button three times still gives one
        // report per click. Removing a handler that isn't there does nothing.
        button.Clicked -= OnNetworkReconnectRetryClicked;
        button.Clicked += OnNetworkReconnectRetryClicked;
        IsLoadingReconnectClicked = false;
        _networkReconnectRetryCaller = string.IsNullOrEmpty(caller) ? "unknown" : caller;
        button.isPressable = true;
        (root.Place, root.IsOn) = (int.MaxValue, true);
        StartupRetryTelemetry.RetryUiShown(
            StartupRetryTelemetry.SurfaceNetworkReconnect,
            StartupRetryTelemetry.ModeReconnect,
            _networkReconnectRetryCaller,
            true,
            true,
            true,
            true,
            null,
            null
        );
        return true;
    }

    /// <summary>
    /// The click handler stays attached; the next TryShowLoadingReconnect replaces it.
    /// </summary>
    public void HideLoadingReconnect()
    {
        IsLoadingReconnectClicked = false;
        if (RetryRoot is { } root)
            root.IsOn = false;
    }

    /// <summary>
    /// Wakes the canvas and initializes the overlay before it is handed out, so callers can show it
    /// directly. Without an overlay the canvas isn't touched.
    /// </summary>
    NetworkDisconnectOverlayUI? PrepareOverlay()
    {
        if (networkDisconnectOverlay is not { } overlay)
            return null;
        Activate();
        overlay.InitializeIfNeeded();
        return overlay;
    }

    /// <summary>
    /// The button stays on screen after the click until HideLoadingReconnect is called.
    /// </summary>
    void OnNetworkReconnectRetryClicked()
    {
        IsLoadingReconnectClicked = true;
        StartupRetryTelemetry.RetryClicked(
            StartupRetryTelemetry.SurfaceNetworkReconnect,
            StartupRetryTelemetry.ModeReconnect,
            _networkReconnectRetryCaller,
            willExecute: true,
            isNoop: false,
            StartupRetryTelemetry.ModeNone,
            0
        );
    }
}
