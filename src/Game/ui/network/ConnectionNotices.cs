using System.Collections;
using Engine;
using OutGame.Analytics;

/// <summary>What the player reads when the server doesn't answer, or the connection is gone.</summary>
public sealed class ConnectionNotices : Component
{
    const string BootScene = OutGame.Boot.StartScene.Boot;

    // Used when the caller gives no reason: in reports, and for each of the two notices.
    const string Unknown = "unknown",
        Disconnect = "internet_disconnect",
        StartupGate = "startup_gate_runtime";

    const float LongestReconnectSeconds = 60,
        RestSeconds = 0.5f;

    public required LoadingWheel loading;

    // Each notice ends this game, so it comes once.
    bool _internetDisconnectHandled,
        _startupGateRestartHandled;

    public bool IsReconnectClicked =>
        Prompts is { IsLoadingReconnectClicked: true } || loading.networkReconnectPopup.WasReconnectClicked;

    static INetworkPrompts? Prompts => Game.Find<INetworkPrompts>();

    public void ShowReconnect(string caller)
    {
        if (Prompts?.TryShowLoadingReconnect(caller) != true)
            loading.networkReconnectPopup.ShowReconnect(caller);
    }

    public void ResetReconnect()
    {
        loading.networkReconnectPopup.ResetToLoading();
        Prompts?.HideLoadingReconnect();
    }

    /// <summary>
    /// Lets the player decide when to ask the server again. If he doesn't within a minute, the game starts anew.
    /// </summary>
    /// <param name="reason">For reports: why the game has started anew.</param>
    /// <param name="goOn">Called only when the player has decided.</param>
    public IEnumerator Co_AskAgain(string caller, string reason, Action goOn)
    {
        ShowReconnect(caller);
        yield return Wait.While(() => !IsReconnectClicked, LongestReconnectSeconds);
        if (!IsReconnectClicked)
        {
            StartupRetryTelemetry.RetryActionResult(
                StartupRetryTelemetry.SurfaceNetworkReconnect,
                StartupRetryTelemetry.ModeReconnect,
                caller,
                success: false,
                resultReason: "watchdog_timeout",
                durationMs: -1,
                nextSurface: null
            );
            ShowDisconnectAndRestart(reason);
            yield break;
        }
        ResetReconnect();
        yield return Wait.RealSeconds(RestSeconds);
        goOn();
    }

    public void ShowDisconnectAndRestart(string reason)
    {
        if (_internetDisconnectHandled)
            return;
        _internetDisconnectHandled = true;
        string told = reason.Length > 0 ? reason : Unknown,
            named = reason.Length > 0 ? reason : Disconnect;
        StartupRetryTelemetry.InternetDisconnectRestart(
            caller: told,
            reason: told,
            StartupRetryTelemetry.Reachability,
            retryElapsedMs: -1
        );
        Log.Warning($"[connection] the connection is lost; the game begins anew at the title. reason={reason}");
        loading.HideForAll();
        ResetReconnect();
        if (Prompts?.TryShowNetworkDisconnect(named, () => RestartToTitle(named)) != true)
            Popups.Get<InternetDisconnectPopupUI>().ShowDisconnect(named);
    }

    public void ShowStartupGateRestart(string reason, string message, string buttonText, Action onConfirm)
    {
        if (_startupGateRestartHandled)
            return;
        _startupGateRestartHandled = true;
        Log.Warning($"[connection] Startup gate restart required. reason={reason}");
        loading.HideForAll();
        ResetReconnect();
        string named = reason.Length > 0 ? reason : StartupGate;
        if (Prompts?.TryShowNetworkDisconnect(named, message, buttonText, onConfirm) == true)
            return;
        Log.Warning("[connection] Startup gate restart overlay missing. Executing restart action immediately.");
        onConfirm();
    }

    /// <summary>Starts the game anew. The player stays signed in.</summary>
    internal static void RestartToTitle(string reason)
    {
        Log.Warning($"[connection] back to the title: {reason}");
        Scenes scenes = Game.Current.Scenes;
        // A scene that was started alone, for testing, is restarted alone.
        if ((scenes.Has(BootScene) ? BootScene : scenes.ActiveName) is { } scene)
            Game.Current.Application.Restart(scene);
    }
}
