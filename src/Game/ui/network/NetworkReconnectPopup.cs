/*
 * Holds the reconnect button that ConnectionNotices uses when no INetworkPrompts could show one. A
 * press only sets WasReconnectClicked and reports it; the waiting code polls that flag and then
 * calls ResetToLoading.
 */
using Engine;
using OutGame.Analytics;

/// <summary>
/// A button beside the loading wheel: the server has not answered, and the player decides when to ask again.
/// </summary>
public sealed class NetworkReconnectPopup : Component
{
    public required Box reconnectGroup;
    public required Button reconnectButton;

    /// <summary>
    /// Kept from the showing until the press, whose handler gets no caller but must report one.
    /// </summary>
    string _lastShownCaller = "unknown";

    public bool WasReconnectClicked { get; private set; }

    public void ShowReconnect(string caller)
    {
        // Cleared before the group appears, so that an old press doesn't count as the answer to
        // this question.
        WasReconnectClicked = false;
        _lastShownCaller = string.IsNullOrEmpty(caller) ? "unknown" : caller;
        reconnectGroup.Object.IsOn = true;
        StartupRetryTelemetry.RetryUiShown(
            StartupRetryTelemetry.SurfaceNetworkReconnect,
            StartupRetryTelemetry.ModeReconnect,
            _lastShownCaller,
            buttonBound: true,
            groupBound: true,
            buttonVisible: true,
            buttonInteractable: reconnectButton.isPressable,
            reason: null,
            messageKey: null
        );
    }

    /// <summary>Hides the button, and leaves only the wheel.</summary>
    public void ResetToLoading()
    {
        // The answer is lost here, so a caller must read it before the reset.
        WasReconnectClicked = false;
        reconnectGroup.Object.IsOn = false;
    }

    protected override void Created() => reconnectButton.Clicked += OnReconnectClicked;

    void OnReconnectClicked()
    {
        WasReconnectClicked = true;
        StartupRetryTelemetry.RetryClicked(
            StartupRetryTelemetry.SurfaceNetworkReconnect,
            StartupRetryTelemetry.ModeReconnect,
            _lastShownCaller,
            willExecute: true,
            isNoop: false,
            StartupRetryTelemetry.ModeNone,
            attemptIndex: 0
        );
    }
}
