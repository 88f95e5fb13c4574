using System.Collections;
using Engine;
using OutGame.Analytics;

/// <summary>What the player reads when the server doesn't answer, or the connection is gone.</summary>
public sealed class ConnectionNotices : Component
{
    const string BootScene = OutGame.Boot.StartScene.Boot;

    // What stands in for a reason that nobody has given: in reports, and for the two notices.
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

    /// <summary>The player decides when the server is asked again. If he never does, the game begins anew.</summary>
    /// <param name="reason">Why it would begin anew, for those who read reports.</param>
    /// <param name="goOn">Called only if the player has decided to.</param>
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

    /// <summary>A fresh game. The player stays signed in.</summary>
    internal static void RestartToTitle(string reason)
    {
        Log.Warning($"[connection] back to the title: {reason}");
        Scenes scenes = Game.Current.Scenes;
        // A scene that was started alone begins anew by itself.
        if ((scenes.Has(BootScene) ? BootScene : scenes.ActiveName) is { } scene)
            Game.Current.Application.Restart(scene);
    }
}
