/*
 * Builds the events about starts that stall: gates, sign-ins, retries, lost connections and
 * covers. A reporting method lists its values, where Text always adds a field and Given leaves it
 * out if the text is empty or the time negative, and hands them to Emit, which adds scene, network
 * and time and sends the event. The only state is the stage of an open sign-in, one entry in the
 * KeyValueStore: MarkAuthStagePending sets it, ClearAuthStagePending removes it, and
 * ReportPreviousAuthAbandonedIfAny tells of one that was left over.
 */
using Engine;
using OutGame.Backend;
using static OutGame.Analytics.StartupEvent;

namespace OutGame.Analytics;

/// <summary>Tells where the way from the start to the camp stalls, and what players did about it.</summary>
public static class StartupRetryTelemetry
{
    /// <summary>
    /// Heads the log line of MarkAuthStagePending. The lines that Emit logs begin with the name of
    /// the event instead.
    /// </summary>
    public const string LogPrefix = "[startup-retry]";

    // Where the player sees the failure.
    public const string SurfaceBoot = "boot";
    /// <summary>
    /// Filled in by the sign-in events themselves, so their callers name no surface. Only the three
    /// retry events take one as an argument.
    /// </summary>
    public const string SurfaceTitle = "title";
    /// <summary>
    /// No method here fills this in; it is there for callers to pass to the retry events.
    /// </summary>
    public const string SurfaceNetworkReconnect = "network_reconnect";
    public const string SurfaceInternetDisconnect = "internet_disconnect";
    /// <summary>
    /// Filled in by DeferredCampSessionGateResult, the one sign-in event that doesn't happen at the
    /// title.
    /// </summary>
    public const string SurfaceTutorialGateway = "tutorial_gateway";

    // What his press on "try again" does.
    public const string ModeBootRefetch = "boot_refetch";
    public const string ModeAuthRetry = "auth_retry";
    public const string ModePreloadRetry = "preload_retry";
    /// <summary>
    /// Also the text for a missing value: Safe returns it for null and for empty text. In a field
    /// that was added with Text, "none" can therefore mean that the caller gave nothing.
    /// </summary>
    public const string ModeNone = "none";
    public const string ModeReconnect = "reconnect";

    // Never used in this game, but programs that read the events know them.
    public const string SurfaceGameBootstrap = "game_bootstrap";
    public const string ModeCancelDeletion = "cancel_deletion";
    public const string ModeSameIdRestart = "same_id_restart";

    /// <summary>
    /// The key under which the open sign-in is kept between two starts. If it is renamed, an entry
    /// under the old key is no longer found, and that sign-in is never reported.
    /// </summary>
    public const string AuthPendingStageKey = "auth_pending_stage";

    /// <summary>How this device is connected, in one word.</summary>
    public static string Reachability =>
        NetConnectivity.Reach switch
        {
            NetworkReach.None => "none",
            NetworkReach.CarrierNetwork => "carrier",
            _ => "local",
        };

    // Trying again.

    public static void RetryUiShown(
        string surface,
        string mode,
        string caller,
        bool buttonBound,
        bool groupBound,
        bool buttonVisible,
        bool buttonInteractable,
        string? reason,
        string? messageKey
    ) =>
        Emit(
            AnalyticsEvent.RetryUiShown,
            [
                Text("surface", surface),
                Text("mode", mode),
                Text("caller", caller),
                AnalyticsParam.Of("button_visible", buttonVisible),
                AnalyticsParam.Of("button_interactable", buttonInteractable),
                AnalyticsParam.Of("button_bound", buttonBound),
                AnalyticsParam.Of("group_bound", groupBound),
                .. Given("reason", reason),
                .. Given("message_key", messageKey),
            ]
        );

    /// <summary>
    /// Every field is sent with every click, so events can be compared one to one: an empty
    /// blockedReason arrives as "none" and isn't left out. Counting the attempts is the caller's
    /// work; attemptIndex goes through as it is.
    /// </summary>
    public static void RetryClicked(
        string surface,
        string mode,
        string caller,
        bool willExecute,
        bool isNoop,
        string blockedReason,
        int attemptIndex
    ) =>
        Emit(
            AnalyticsEvent.RetryClicked,
            [
                Text("surface", surface),
                Text("mode", mode),
                Text("caller", caller),
                AnalyticsParam.Of("will_execute", willExecute),
                AnalyticsParam.Of("is_noop", isNoop),
                Text("blocked_reason", blockedReason),
                AnalyticsParam.Of("attempt_index", attemptIndex),
            ]
        );

    /// <param name="durationMs">-1 if the time wasn't measured.</param>
    public static void RetryActionResult(
        string surface,
        string mode,
        string caller,
        bool success,
        string? resultReason,
        long durationMs,
        string? nextSurface
    ) =>
        Emit(
            AnalyticsEvent.RetryActionResult,
            [
                Text("surface", surface),
                Text("mode", mode),
                Text("caller", caller),
                AnalyticsParam.Of("success", success),
                .. Given("result_reason", resultReason),
                .. Given("duration_ms", durationMs),
                .. Given("next_surface", nextSurface),
            ]
        );

    // The gate before the title.

    /// <summary>The scene behind the gate didn't come.</summary>
    /// <param name="elapsedMs">-1 if the time wasn't measured.</param>
    public static void StartupGateResult(
        string decision,
        string failureReason,
        bool timedOut,
        long elapsedMs,
        bool offline
    ) =>
        Emit(
            AnalyticsEvent.StartupGateResult,
            [
                Text("decision", decision),
                Text("failure_reason", failureReason),
                AnalyticsParam.Of("timed_out", timedOut),
                AnalyticsParam.Of("elapsed_ms", elapsedMs),
                AnalyticsParam.Of("offline", offline),
            ]
        );

    /// <summary>What the gate has said to a start.</summary>
    public static void BootGateOutcome(
        string decision,
        string failureReason,
        string reachability,
        bool softPass,
        bool blocked,
        string? messageKey
    ) =>
        Emit(
            AnalyticsEvent.StartupGateResult,
            [
                Text("surface", SurfaceBoot),
                Text("caller", "BootSceneController"),
                Text("decision", decision),
                Text("failure_reason", failureReason),
                Text("reachability", reachability),
                AnalyticsParam.Of("soft_pass", softPass),
                AnalyticsParam.Of("blocked", blocked),
                .. Given("message_key", messageKey),
            ]
        );

    /// <summary>
    /// The reachability is the one the caller hands over, while Emit adds net_reach as it is at the
    /// moment of sending. The two can differ if the connection changed in between.
    /// </summary>
    public static void InternetRequiredShown(
        string caller,
        string failureReason,
        string reachability,
        string messageKey
    ) =>
        Emit(
            AnalyticsEvent.InternetRequiredShown,
            [
                Text("surface", SurfaceBoot),
                Text("caller", caller),
                Text("failure_reason", failureReason),
                Text("reachability", reachability),
                .. Given("message_key", messageKey),
            ]
        );

    // Signing in.

    public static void ManualSignInReady(
        string? caller,
        bool loginGroupShown,
        string? reason,
        bool buttonsWired,
        bool fallbackUsed
    ) =>
        Emit(
            AnalyticsEvent.ManualSignInReady,
            [
                Text("surface", SurfaceTitle),
                Text("caller", caller),
                AnalyticsParam.Of("login_group_shown", loginGroupShown),
                AnalyticsParam.Of("buttons_wired", buttonsWired),
                AnalyticsParam.Of("fallback_used", fallbackUsed),
                Text("reason", reason),
            ]
        );

    /// <summary>
    /// The elapsed time is sent whatever its value, unlike duration_ms in RetryActionResult, which
    /// a negative number leaves out. It is the caller's own measure of the sign-in; the time since
    /// launch comes from Emit as a separate field. An empty reason drops its field.
    /// </summary>
    public static void AuthTimeout(string stage, string method, long elapsedMs, string? reason) =>
        Emit(
            AnalyticsEvent.AuthTimeout,
            [
                Text("surface", SurfaceTitle),
                Text("stage", stage),
                Text("method", method),
                AnalyticsParam.Of("elapsed_ms", elapsedMs),
                .. Given("reason", reason),
            ]
        );

    /// <summary>Tells that a player comes in before he has an account.</summary>
    public static void DeferredGuestEntry(
        string termsDecision,
        bool backgroundAuthStarted,
        bool willEnterGame,
        string reason
    ) =>
        Emit(
            AnalyticsEvent.DeferredGuestEntry,
            [
                Text("surface", SurfaceTitle),
                Text("terms_decision", termsDecision),
                AnalyticsParam.Of("background_auth_started", backgroundAuthStarted),
                AnalyticsParam.Of("will_enter_game", willEnterGame),
                .. Given("reason", reason),
            ]
        );

    /// <summary>How the account of somebody who plays already was made.</summary>
    public static void GuestAuthBackgroundResult(bool success, int attempts, long elapsedMs, string reason) =>
        Emit(
            AnalyticsEvent.GuestAuthBackgroundResult,
            [
                Text("surface", SurfaceTitle),
                AnalyticsParam.Of("success", success),
                AnalyticsParam.Of("attempts", attempts),
                AnalyticsParam.Of("elapsed_ms", elapsedMs),
                .. Given("reason", reason),
            ]
        );

    /// <summary>Tells whether the account was there before the player's first camp, as it must be.</summary>
    public static void DeferredCampSessionGateResult(
        bool sessionReadyAtEntry,
        bool success,
        int attempts,
        string? reason
    ) =>
        Emit(
            AnalyticsEvent.DeferredCampSessionGateResult,
            [
                Text("surface", SurfaceTutorialGateway),
                AnalyticsParam.Of("session_ready_at_entry", sessionReadyAtEntry),
                AnalyticsParam.Of("success", success),
                AnalyticsParam.Of("attempts", attempts),
                .. Given("reason", reason),
            ]
        );

    /// <summary>
    /// Nothing here is optional: these seven fields and the three from Emit make ten each time, and
    /// the log line ends in "(10 params)". The five flags stand side by side with the same type, so
    /// the compiler won't notice two that are swapped; name them at the call. None is checked
    /// against another.
    /// </summary>
    public static void AuthBootstrapResult(
        bool bootstrapOk,
        bool accountStatusOk,
        bool isNewUser,
        bool backgroundMode,
        bool isAuto,
        string mode
    ) =>
        Emit(
            AnalyticsEvent.AuthBootstrapResult,
            [
                Text("surface", SurfaceTitle),
                AnalyticsParam.Of("bootstrap_ok", bootstrapOk),
                AnalyticsParam.Of("account_status_ok", accountStatusOk),
                AnalyticsParam.Of("is_new_user", isNewUser),
                AnalyticsParam.Of("background_mode", backgroundMode),
                AnalyticsParam.Of("is_auto", isAuto),
                Text("mode", mode),
            ]
        );

    /// <summary>A sign-in has begun. If the game ends before the sign-in does, the next start tells of it.</summary>
    public static void MarkAuthStagePending(string? stage)
    {
        // No event is sent here. This log line and the kept entry are the only traces of the stage
        // until it is cleared or reported.
        Log.Info($"{LogPrefix} auth_last_stage={Safe(stage)}");
        // Safe matters for null: it becomes "none" and is kept, whereas a bare null would tell
        // Keep to delete the entry. It also cuts long text to 64 characters.
        Keep(Safe(stage));
    }

    /// <summary>
    /// To be called when a sign-in has ended, however it ended, because an entry left behind is
    /// reported as an abandoned sign-in. Calling it with nothing kept does no harm: Keep returns
    /// before it touches the disk.
    /// </summary>
    public static void ClearAuthStagePending() => Keep(null);

    /// <summary>
    /// Must run before the first MarkAuthStagePending of this start. There is only one entry, so a
    /// new mark would overwrite the old stage, and the sign-in that has just begun would be
    /// reported as abandoned.
    /// </summary>
    public static void ReportPreviousAuthAbandonedIfAny()
    {
        // The pattern turns away null and empty text alike, so a start after a finished sign-in
        // sends nothing.
        if (Game.Of<KeyValueStore>().GetText(AuthPendingStageKey) is not { Length: > 0 } stage)
            return;
        // Removed before the event is sent; the stage is already in the local variable. If sending
        // fails, this one report is lost, but later starts don't repeat it.
        ClearAuthStagePending();
        Emit(AnalyticsEvent.PreviousAuthAbandoned, [Text("surface", SurfaceTitle), Text("stage", stage)]);
    }

    // Later.

    /// <summary>The connection is gone for good, and the game begins again at its title.</summary>
    /// <param name="retryElapsedMs">-1 where nobody tried again.</param>
    public static void InternetDisconnectRestart(
        string caller,
        string reason,
        string reachability,
        long retryElapsedMs
    ) =>
        Emit(
            AnalyticsEvent.InternetDisconnectRestart,
            [
                Text("surface", SurfaceInternetDisconnect),
                Text("caller", caller),
                Text("reason", reason),
                Text("reachability", reachability),
                .. Given("retry_elapsed_ms", retryElapsedMs),
            ]
        );

    /// <summary>
    /// The three flags go out together, so that a wait that ran out shows what it was waiting for:
    /// timed_out with only pool_ready false points to the pool. No surface is given, so these
    /// events are told apart by their name and the scene from Emit.
    /// </summary>
    public static void GameBootstrapWait(
        bool stageManagerReady,
        bool poolReady,
        bool playerReady,
        long waitMs,
        bool timedOut
    ) =>
        Emit(
            AnalyticsEvent.GameBootstrapWait,
            [
                AnalyticsParam.Of("stage_manager_ready", stageManagerReady),
                AnalyticsParam.Of("pool_ready", poolReady),
                AnalyticsParam.Of("player_ready", playerReady),
                AnalyticsParam.Of("wait_ms", waitMs),
                AnalyticsParam.Of("timed_out", timedOut),
            ]
        );

    /// <summary>A cover stayed up too long.</summary>
    public static void CoverStaleRecover(float coveredSeconds, string blockedBy, bool recovered, string coverType) =>
        Emit(
            AnalyticsEvent.CoverStaleRecover,
            [
                AnalyticsParam.Of("covered_seconds", coveredSeconds),
                Text("blocked_by", blockedBy),
                AnalyticsParam.Of("recovered", recovered),
                Text("cover_type", coverType),
            ]
        );

    /// <summary>A disk that refuses costs only what the next start could tell.</summary>
    static void Keep(string? stage)
    {
        // Null stands for "no sign-in is open" and removes the entry, any other text replaces it.
        // Only if there is nothing to remove does the method leave early, which spares a needless
        // flush.
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (stage is not null)
            store.SetText(AuthPendingStageKey, stage);
        else if (store.Has(AuthPendingStageKey))
            store.Delete(AuthPendingStageKey);
        else
            return;
        // Flushed at once, since the entry is meant for the case that the game ends without
        // warning; a change still waiting to be written could be lost just then.
        store.Flush();
    }
}
