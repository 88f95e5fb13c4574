/*
 * Runs one boot routine at a time: it asks the startup gate and loads the title on hold, side by
 * side, and then either blocks or leaves for the title. A missing answer lets the player pass,
 * while a title that fails to load becomes a failed result with a retry. Each retry runs the whole
 * routine again, but takes over a title load that hasn't ended. The splash has its own clock, so
 * waiting for the gate or the load counts towards its time.
 */
using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// The first scene for a player who must answer something before he plays. While it asks whether the game may start,
/// the title gets ready. Only maintenance and a forced update stop the player here.
/// </summary>
public sealed class BootSceneController : Component
{
    /// <summary>
    /// Used twice in Co_Leave: for the title to become ready, and again for the change of scene
    /// once the hold is released.
    /// </summary>
    const float LongestLoadSeconds = 15;

    public string titleSceneName = StartScene.Title;

    /// <summary>How long the splash is seen, from its first moment to the last.</summary>
    public float minimumSplashSeconds = 1.5f;

    /// <summary>
    /// Values below 0.1 count as 0.1, so zero doesn't switch the limit off.
    /// </summary>
    public float startupGateTimeoutSeconds = 8;

    /// <summary>Empty for the server that the game plays on.</summary>
    public string publicStartupGateUrl = "";

    public required BootSceneView view;

    /// <summary>
    /// Outlives a blocked try, so that the next one can go on with the same load.
    /// </summary>
    SceneLoad? _titlePreloadOperation;
    bool _isRunning;

    public static void OverridePublicStartupGateUrl(string? url) => PublicStartupGateUrlResolver.Override(url);

    /// <summary>Does nothing while the gate is still being asked.</summary>
    public void RetryBootFlow()
    {
        // Reported before Begin, while _isRunning still tells whether this click does anything;
        // ignored clicks are counted too.
        StartupRetryTelemetry.RetryClicked(
            StartupRetryTelemetry.SurfaceBoot,
            StartupRetryTelemetry.ModeBootRefetch,
            "BootSceneController.RetryBootFlow",
            willExecute: !_isRunning,
            isNoop: _isRunning,
            blockedReason: _isRunning ? AnalyticsErrorReason.AlreadyRunning : StartupRetryTelemetry.ModeNone,
            attemptIndex: 0
        );
        Begin();
    }

    protected override void Started() => Begin();

    void Begin()
    {
        // Guards the first start and the retries alike. Two routines at once would share the view
        // and the title load.
        if (!_isRunning)
            Run(Co_Boot());
    }

    IEnumerator Co_Boot()
    {
        _isRunning = true;
        // The flag must fall on the early exits as well, such as a block, or the retry button
        // would stay dead.
        try
        {
            yield return Co_BootOnce();
        }
        finally
        {
            _isRunning = false;
        }
    }

    IEnumerator Co_BootOnce()
    {
        // A retry comes through here too, so the result of the last try is wiped before a new one
        // is awaited.
        BootstrapStartupGateContext.Reset();
        BootstrapStartupGateContext.MarkRunning();
        string url = PublicStartupGateUrlResolver.ResolveWithEnvSuffix(
            string.IsNullOrWhiteSpace(publicStartupGateUrl) ? BackendEndpoints.FunctionsBaseUrl : publicStartupGateUrl,
            out _
        );
        view.ShowChecking(Game.Of<Texts>().Get("UI_Loading_AppInit_Info"));
        // The fade follows the wait, so it is taken off: from 10.0 with 1.5 seconds and a fade of
        // 0.5, the wait ends at 11.0 and the splash at 11.5.
        double splashEnds = Clock.RealTime + minimumSplashSeconds - view.GetSplashFadeOutDuration();
        // What follows would delay the splash, so that is shown first.
        yield return Wait.Shown;
        Task<StartupGateResult> asked = FetchStartupGateWithTimeoutAsync(url);
        // Started before the answer is awaited, so the two waits overlap instead of adding up.
        SceneLoad load = BeginTitlePreload();
        yield return asked;
        StartupGateResult result = asked.Result;
        Note(result, url);
        if (!result.CanProceedToAuth)
        {
            // The title load stays on hold in its field, ready for a retry.
            Block(result);
            yield break;
        }
        if (RecommendedUpdate.IsDue(result))
        {
            // Noted before the player answers, so the offer counts as shown even if he leaves the
            // game in front of it.
            RecommendedUpdate.NoteShown();
            Task<bool> updates = view.ShowRecommendedUpdateAsync(
                result.RecommendedUpdateTitle,
                result.RecommendedUpdateMessage,
                StartupGateTexts.UpdateButton,
                ""
            );
            yield return updates;
            // Only a yes whose store page opens ends the boot here. After a no, or when no page
            // opens, the game goes on to the title.
            if (updates.Result && StartupGateStore.Open(result))
                yield break;
        }
        yield return Co_Leave(load, splashEnds);
    }

    static void Note(StartupGateResult result, string url)
    {
        // Runs before the result is judged, so passes and blocks are both recorded.
        BootstrapStartupGateContext.SetResult(result);
        StartupGateRuntimeMonitor.RecordBootResult(result, url);
        StartupRetryTelemetry.BootGateOutcome(
            $"{result.Decision}",
            $"{result.FailureReason}",
            StartupRetryTelemetry.Reachability,
            softPass: result.IsSoftPassTransient,
            blocked: !result.CanProceedToAuth,
            messageKey: null
        );
    }

    /// <summary>
    /// Changes to the title. That ends this routine, so what comes after the change is only reached when it has failed.
    /// </summary>
    IEnumerator Co_Leave(SceneLoad load, double splashEnds)
    {
        double waitsSince = Clock.RealTime;
        // Ends when the load is ready, when it has ended, or after the limit, so the next check
        // must tell these apart.
        yield return Wait.While(() => load is { IsReady: false, HasEnded: false }, LongestLoadSeconds);
        // Covers a load that is too slow and one that ended without getting ready; the second
        // pattern catches a cancelled one even if it was ready.
        if (load is { IsReady: false } or { IsCancelled: true })
        {
            Log.Error(
                $"[BootSceneController] title preload ready timeout ({LongestLoadSeconds}s) — "
                    + $"progress={load.Progress:F2}"
            );
            Fail("preload_ready_timeout", "title_preload_stall", (long)((Clock.RealTime - waitsSince) * 1000));
            yield break;
        }
        // A fixed moment, not a further delay: if the gate and the load took longer than the
        // splash, this doesn't wait.
        yield return Wait.Until(() => Clock.IsRealOver(splashEnds));
        yield return view.CompleteSplashIntroAsync();
        // The title was loaded on hold, and letting go any earlier could cut off the fade.
        load.IsHeld = false;
        yield return Wait.RealSeconds(LongestLoadSeconds);
        // Forgotten so that a retry loads the title afresh instead of waiting for this one again.
        _titlePreloadOperation = null;
        Fail("title_activation_failed", "title_load_exception", elapsedMs: -1);
    }

    /// <summary>Asks whether the game may start. When there is no answer, it may.</summary>
    async Task<StartupGateResult> FetchStartupGateWithTimeoutAsync(string url)
    {
        if (NetConnectivity.IsDefinitelyOffline)
            return StartupGateResult.SoftPassedTransient(StartupGateFailureReason.NetworkFailed);
        Task<StartupGateResult> fetch = new PublicStartupGateClient(url).FetchAsync();
        Task limit = Task.Delay(TimeSpan.FromSeconds(Math.Max(0.1f, startupGateTimeoutSeconds)), Clock);
        // An answer that comes after the limit is no longer read.
        if (await Task.WhenAny(fetch, limit) == limit)
            return StartupGateResult.SoftPassedTransient(StartupGateFailureReason.Unknown);
        StartupGateResult result = await fetch;
        // Turned into a pass here, so a server that can't be reached doesn't block; maintenance
        // and forced updates go through unchanged.
        return result.Decision == StartupGateDecision.FailedTransient
            ? StartupGateResult.SoftPassedTransient(result.FailureReason)
            : result;
    }

    /// <summary>Loads the title, unless it is there already from the last try.</summary>
    SceneLoad BeginTitlePreload()
    {
        if (_titlePreloadOperation is { HasEnded: false } waiting)
            return waiting;
        // Asked for before the load begins, and withdrawn by Block when the player has to stay.
        TitleSceneTransitionHandoff.RequestStartCovered();
        _titlePreloadOperation = Game.Scenes.Load(titleSceneName, hold: true);
        return _titlePreloadOperation;
    }

    void Fail(string decision, string reason, long elapsedMs)
    {
        StartupRetryTelemetry.StartupGateResult(
            decision,
            reason,
            timedOut: true,
            elapsedMs,
            !NetConnectivity.IsInternetLikelyReachable
        );
        StartupGateResult failure = StartupGateResult.FailedTransient(
            AuthUiMessages.ServerCheckFailed,
            StartupGateFailureReason.Unknown
        );
        // Replaces the pass that Note stored, since the gate had let the player through before the
        // title failed.
        BootstrapStartupGateContext.SetResult(failure);
        Block(failure);
    }

    void ShowOffline(StartupGateFailureReason reason)
    {
        const string Key = "UI_InternetConnectionRequired";
        StartupRetryTelemetry.InternetRequiredShown(
            "BootSceneController.ResolveBootRetryCopy",
            $"{reason}",
            StartupRetryTelemetry.Reachability,
            Key
        );
        view.ShowRetry("", AuthUiMessages.InternetConnectionRequired, RetryBootFlow, Key);
    }

    void Block(StartupGateResult result)
    {
        TitleSceneTransitionHandoff.Clear();
        Log.Warning(
            $"[BootScene] blocked at startup gate | decision={result.Decision}, reason={result.FailureReason}, "
                + $"title={result.Title}, message={result.Message}"
        );
        // Maintenance and a forced update are told first, even when the device is offline by now.
        // A failure from Fail matches neither, so the connection decides between the offline text
        // and the general retry.
        switch (result.Decision)
        {
            case StartupGateDecision.BlockedByMaintenance:
                view.ShowMaintenance(
                    StartupGateTexts.Maintenance.Title,
                    result.Message,
                    canRetry: true,
                    RetryBootFlow,
                    string.IsNullOrWhiteSpace(result.Message) ? "UI_Boot_Maintenance_Description" : null
                );
                break;
            case StartupGateDecision.BlockedByForceUpdate:
                // When no page opens, the gate is asked again, since it may have another answer by now.
                view.ShowForceUpdate(
                    StartupGateTexts.ForceUpdate.Title,
                    result.Message,
                    () =>
                    {
                        if (!StartupGateStore.Open(result))
                            RetryBootFlow();
                    },
                    StartupGateStore.IsThere(result)
                );
                break;
            case var _ when NetConnectivity.IsDefinitelyOffline:
                ShowOffline(result.FailureReason);
                break;
            default:
                view.ShowRetry(StartupGateTexts.RetryTitle, AuthUiMessages.ServerCheckFailed, RetryBootFlow);
                break;
        }
    }
}
