/*
 * Shows the two messages about the connection, the disconnect overlay and the reconnect button,
 * and returns false when the parts for one are not assigned, so that ConnectionNotices can take
 * another way. It adds itself to the game as INetworkPrompts when created and removes itself when
 * destroyed, which is how callers find it. The reconnect button starts nothing by itself: a press
 * only sets a flag, which Co_AskAgain polls and then clears through HideLoadingReconnect.
 */
using Engine;
using OutGame.Analytics;

/// <summary>The messages about the connection on the canvas that lies in front of everything.</summary>
public sealed class NetworkPrompts : Component, INetworkPrompts
{
    public NetworkDisconnectOverlayUI? networkDisconnectOverlay;
    public Box? networkReconnectRetryRoot;
    public Button? networkReconnectRetryButton;

    string _retryCaller = "unknown";

    public bool IsNetworkDisconnectOpen => networkDisconnectOverlay is { IsOpen: true };
    public bool IsLoadingReconnectClicked { get; private set; }

    /// <summary>
    /// Without a root of its own, the button's object is what gets shown and hidden.
    /// </summary>
    SceneObject? RetryRoot => networkReconnectRetryRoot?.Object ?? networkReconnectRetryButton?.Object;

    public bool TryShowNetworkDisconnect(string reason, Action? onConfirm) =>
        TryShowNetworkDisconnect(reason, null, null, onConfirm);

    public bool TryShowNetworkDisconnect(string reason, string? message, string? buttonText, Action? onConfirm)
    {
        if (networkDisconnectOverlay is not { } overlay)
            return false;
        Object.IsOn = true;
        overlay.Show(reason, message, buttonText, onConfirm);
        return true;
    }

    /// <summary>
    /// Differs from the interface's version in that the overlay awaits the task: its button stays
    /// unpressable until the task ends, unless the overlay is shown again meanwhile.
    /// </summary>
    public bool TryShowNetworkDisconnect(string reason, string? message, string? buttonText, Func<Task> onConfirmAsync)
    {
        if (networkDisconnectOverlay is not { } overlay)
            return false;
        Object.IsOn = true;
        overlay.Show(reason, message, buttonText, onConfirmAsync);
        return true;
    }

    /// <summary>Only shows the button. The caller asks for <see cref="IsLoadingReconnectClicked"/> and acts.</summary>
    public bool TryShowLoadingReconnect(string caller)
    {
        if (RetryRoot is not { } root || networkReconnectRetryButton is not { } button)
            return false;
        Object.IsOn = true;
        // A press left over from an earlier showing would end the caller's wait at once.
        IsLoadingReconnectClicked = false;
        _retryCaller = string.IsNullOrEmpty(caller) ? "unknown" : caller;
        button.isPressable = true;
        (root.Place, root.IsOn) = (int.MaxValue, true);
        StartupRetryTelemetry.RetryUiShown(
            StartupRetryTelemetry.SurfaceNetworkReconnect,
            StartupRetryTelemetry.ModeReconnect,
            _retryCaller,
            buttonBound: true,
            groupBound: true,
            buttonVisible: true,
            buttonInteractable: true,
            reason: null,
            messageKey: null
        );
        return true;
    }

    public void HideLoadingReconnect()
    {
        IsLoadingReconnectClicked = false;
        // Only the button goes. This object stays on, so a disconnect overlay that is open is not
        // touched.
        RetryRoot?.IsOn = false;
    }

    protected override void Created()
    {
        Game.Add<INetworkPrompts>(this);
        networkReconnectRetryButton?.Clicked += Retry;
        HideLoadingReconnect();
    }

    protected override void Destroyed() => Game.Remove<INetworkPrompts>(this);

    void Retry()
    {
        IsLoadingReconnectClicked = true;
        StartupRetryTelemetry.RetryClicked(
            StartupRetryTelemetry.SurfaceNetworkReconnect,
            StartupRetryTelemetry.ModeReconnect,
            _retryCaller,
            willExecute: true,
            isNoop: false,
            StartupRetryTelemetry.ModeNone,
            attemptIndex: 0
        );
    }
}
