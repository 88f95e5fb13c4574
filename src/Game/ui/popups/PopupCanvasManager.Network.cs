/*
 * Tells the player about a lost connection and leads to a restart. Each notice first sets its own
 * flag, then clears the loading overlays, and then offers itself to INetworkPrompts. If that is
 * absent or declines, a disconnect falls back to a popup on this canvas, while the startup gate
 * runs its action at once.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>What the player reads when the server doesn't answer, or the connection is gone.</summary>
public partial class PopupCanvasManager
{
    const string BootScene = "0.Boot";

    public NetworkReconnectPopup? networkReconnectPopup;

    // Each notice ends this game, so it comes once.
    bool _internetDisconnectHandled, _startupGateRestartHandled;

    public bool IsReconnectClicked => Prompts is { IsLoadingReconnectClicked: true } || networkReconnectPopup is { WasReconnectClicked: true };

    static INetworkPrompts? Prompts => Game.Find<INetworkPrompts>();

    public void ShowLoadingReconnect(string caller)
    {
        // Both a missing prompt and a refusal differ from true, so either leads to the canvas's
        // own reconnect popup.
        if (Prompts?.TryShowLoadingReconnect(caller) != true) networkReconnectPopup?.ShowReconnect(caller);
    }

    public void ResetLoadingReconnect()
    {
        networkReconnectPopup?.ResetToLoading();
        Prompts?.HideLoadingReconnect();
    }

    public void ShowInternetDisconnectAndRestart(string? reason)
    {
        if (_internetDisconnectHandled) return;
        // Set before anything is shown, so a repeated call changes nothing; no code here clears
        // it.
        _internetDisconnectHandled = true;
        string told = string.IsNullOrEmpty(reason) ? "unknown" : reason;
        StartupRetryTelemetry.InternetDisconnectRestart(told, told, $"{NetConnectivity.Reach}", retryElapsedMs: -1);
        Log.Warning($"[PopupCanvasManager] 인터넷 끊김 감지 → 디스커넥션 노티스 + 타이틀 재시작. reason={reason}");
        // Drops all counts and handles of the loading wheel, so that no pending timer shows it
        // over the notice.
        ForceHideAllLoadingOverlays();
        ResetLoadingReconnect();
        // An empty reason is told as "unknown" to the telemetry, but as "internet_disconnect" to
        // the notice and the restart.
        string named = string.IsNullOrEmpty(reason) ? "internet_disconnect" : reason;
        if (Prompts?.TryShowNetworkDisconnect(named, () => RestartToTitle(named)) == true) return;
        // GetPopup puts popups into this group, so the group has to come last among its siblings
        // for the notice to lie in front.
        safeAreaGroup.Object.Place = int.MaxValue;
        GetPopup<InternetDisconnectPopupUI>().ShowDisconnect(named);
    }

    public void ShowStartupGateRestart(string? reason, string? message, string? buttonText, Action? onConfirm)
    {
        if (_startupGateRestartHandled) return;
        _startupGateRestartHandled = true;
        Log.Warning($"[PopupCanvasManager] Startup gate restart required. reason={reason}");
        ForceHideAllLoadingOverlays();
        ResetLoadingReconnect();
        if (Prompts?.TryShowNetworkDisconnect(string.IsNullOrEmpty(reason) ? "startup_gate_runtime" : reason, message, buttonText, onConfirm) == true) return;
        Log.Warning("[PopupCanvasManager] Startup gate restart overlay missing. Executing restart action immediately.");
        onConfirm?.Invoke();
    }

    /// <summary>The player stays signed in.</summary>
    internal static void RestartToTitle(string reason)
    {
        Log.Warning($"[PopupCanvasManager] back to the title: {reason}");
        Scenes scenes = Game.Current.Scenes;
        // Checked before loading: without the boot scene an error is logged and the current scene
        // goes on.
        if (scenes.Has(BootScene)) scenes.Load(BootScene);
        else Log.Error($"[PopupCanvasManager] there is no scene \"{BootScene}\" to begin again with");
    }
}
