using System.Collections;
using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Reads the gate again while the player plays, so that maintenance, a forced update and new content reach him, too.
/// Only a clear answer stops him; a check that fails says nothing.
/// </summary>
public static class StartupGateRuntimeMonitor
{
    const float MinCheckIntervalSeconds = 60,
        FetchWaitTimeoutSeconds = 8;

    /// <summary>
    /// The revision of the content that this device has. It is stored, since a start without an answer from the gate
    /// doesn't know it, and would begin anew for nothing, again and again.
    /// </summary>
    public const string RevisionKey = "ops.restartedForRevision";

    static int OwnRevision => Game.Of<KeyValueStore>().GetInt(RevisionKey);

    /// <summary>The game has to begin anew, and tells the player so at the next safe point.</summary>
    public static bool IsBlockingRestartPending => Game.Own<State>().IsPending;

    public static void ResetOnRuntimeStart() => Game.Current.Add(new State());

    /// <summary>
    /// Remembers the revision of this start, with which later checks compare. From now on no earlier check holds
    /// them back.
    /// </summary>
    public static void RecordBootResult(StartupGateResult? result, string resolvedStartupGateUrl)
    {
        PublicStartupGateUrlResolver.RememberResolvedUrl(resolvedStartupGateUrl);
        Game.Current.Add(new State());
        if (result is { FailureReason: StartupGateFailureReason.None })
            RememberRevision(Math.Max(result.RuntimeRevision, result.ForceRestartRevision));
    }

    /// <summary>Asks for a player who is in his camp already, without having passed the boot scene.</summary>
    public static async Task AskBesideGame()
    {
        string url = PublicStartupGateUrlResolver.ResolveWithEnvSuffix(BackendEndpoints.FunctionsBaseUrl, out _);
        // Holds back the camp's own check a moment later. If that one were answered first, the game would take its own
        // content for newer and begin anew.
        Game.Own<State>().IsInFlight = true;
        StartupGateResult result = await new PublicStartupGateClient(url).FetchAsync();
        RecordBootResult(result, url);
        Decide(result, "start");
    }

    /// <param name="source">
    /// Names the place where the game may stop. At the end of a run, whose name begins with "gateway_", the gate is
    /// always asked; elsewhere once a minute.
    /// </param>
    public static IEnumerator Co_CheckAtSafePoint(string source)
    {
        State state = Game.Own<State>();
        if (state.IsPending || state.IsInFlight || NetConnectivity.IsDefinitelyOffline)
            yield break;
        double now = Game.Current.Clock.RealTime;
        bool isEndOfRun = source.StartsWith("gateway_", StringComparison.Ordinal);
        if (!isEndOfRun && now - state.LastCheck < MinCheckIntervalSeconds)
            yield break;
        string url = PublicStartupGateUrlResolver.ResolveLastKnownOrConfigured(
            out PublicStartupGateUrlResolver.ResolvedSource urlSource
        );
        if (url.Length == 0)
            yield break;
        state.IsInFlight = true;
        state.LastCheck = now;
        Task<StartupGateResult> fetch = new PublicStartupGateClient(url).FetchAsync();
        try
        {
            yield return Wait.Ended(fetch, FetchWaitTimeoutSeconds);
        }
        finally
        {
            state.IsInFlight = false;
        }
        if (fetch.IsCompletedSuccessfully)
            Decide(fetch.Result, source);
        else
            Log.Warning($"[StartupGateRuntime] fetch timeout. source={source}, urlSource={urlSource}");
    }

    static void Decide(StartupGateResult result, string source)
    {
        string? reason = result.Decision switch
        {
            StartupGateDecision.BlockedByMaintenance => "maintenance",
            StartupGateDecision.BlockedByForceUpdate => "force_update",
            StartupGateDecision.Passed when !result.IsSoftPassTransient && ShouldForceRuntimeRestart(result) =>
                "runtime_revision",
            _ => null,
        };
        if (reason is not null)
            ShowBlockingRestart(result, source, reason);
    }

    static bool ShouldForceRuntimeRestart(StartupGateResult result) => result.ForceRestartRevision > OwnRevision;

    /// <param name="reason">For the log and the telemetry. What is shown follows from the result.</param>
    static void ShowBlockingRestart(StartupGateResult result, string source, string reason)
    {
        Game.Own<State>().IsPending = true;
        string notice = $"startup_gate_{reason}:{source}";
        Log.Warning(
            $"[StartupGateRuntime] blocking restart. reason={reason}, source={source}, "
                + $"sessionRevision={OwnRevision}, runtimeRevision={result.RuntimeRevision}, "
                + $"forceRestartRevision={result.ForceRestartRevision}"
        );
        ServerNotices.Instance.TellAtSafePoint(Tell);

        void Tell()
        {
            if (result.Decision == StartupGateDecision.Passed)
                RememberRevision(result.ForceRestartRevision);
            ServerNotices.Show(notice, ResolveBlockingMessage(result), ResolveButtonText(result), () =>
                ExecuteBlockingAction(result, notice)
            );
        }
    }

    static void RememberRevision(int revision)
    {
        KeyValueStore settings = Game.Of<KeyValueStore>();
        settings.SetInt(RevisionKey, revision);
        settings.Flush();
    }

    /// <summary>The game's own words stand in for texts that the server leaves blank.</summary>
    static string ResolveBlockingMessage(StartupGateResult result)
    {
        (string title, string message) =
            result.Decision == StartupGateDecision.Passed
                ? (result.RuntimeRestartTitle, result.RuntimeRestartMessage)
                : (result.Title, result.Message);
        (string usualTitle, string usualMessage) = result.Decision switch
        {
            StartupGateDecision.BlockedByMaintenance => StartupGateTexts.Maintenance,
            StartupGateDecision.BlockedByForceUpdate => StartupGateTexts.ForceUpdate,
            _ => StartupGateTexts.Restart,
        };
        return (string.IsNullOrWhiteSpace(title) ? usualTitle : title)
            + NetworkDisconnectOverlayUI.Break
            + (string.IsNullOrWhiteSpace(message) ? usualMessage : message);
    }

    /// <summary>Without a page for the new version, the button can only begin the game anew.</summary>
    static string ResolveButtonText(StartupGateResult result) =>
        LeadsToStore(result) && StartupGateStore.IsThere(result)
            ? StartupGateTexts.UpdateButton
            : StartupGateTexts.RestartButton;

    static void ExecuteBlockingAction(StartupGateResult result, string notice)
    {
        bool isInStore = LeadsToStore(result) && StartupGateStore.Open(result);
        if (!isInStore)
            ConnectionNotices.RestartToTitle(notice);
    }

    static bool LeadsToStore(StartupGateResult result) =>
        result.Decision == StartupGateDecision.BlockedByForceUpdate || result.RestartsInStore;

    sealed class State
    {
        /// <summary>Null before the first check.</summary>
        public double? LastCheck { get; set; }
        public bool IsInFlight { get; set; }
        public bool IsPending { get; set; }
    }
}
