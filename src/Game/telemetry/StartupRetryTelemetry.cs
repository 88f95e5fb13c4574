using System.Globalization;
using Engine;

namespace OutGame.Analytics;

/// <summary>Tells how often players must wait for the game, and what they did about it. Nobody collects it yet, so it is only logged.</summary>
public static class StartupRetryTelemetry
{
    const string PendingStage = "auth_pending_stage";

    /// <summary>A cover stayed up too long.</summary>
    public static void CoverStaleRecover(float coveredSeconds, string blockedBy, bool recovered, string coverType) =>
        Send("cover_stale_recover", $"covered_seconds={coveredSeconds.ToString("F1", CultureInfo.InvariantCulture)} blocked_by={blockedBy} recovered={recovered} cover_type={coverType}");

    public static void RetryUiShown(string surface, string mode, string caller, bool buttonBound, bool groupBound, bool buttonVisible, bool buttonInteractable, string? reason, string? messageKey) =>
        Send("retry_ui_shown", $"surface={surface} mode={mode} caller={caller} button_bound={buttonBound} group_bound={groupBound} button_visible={buttonVisible} "
            + $"button_interactable={buttonInteractable} reason={reason} message_key={messageKey}");

    public static void RetryClicked(string surface, string mode, string caller, bool willExecute, bool isNoop, string blockedReason, int attemptIndex) =>
        Send("retry_clicked", $"surface={surface} mode={mode} caller={caller} will_execute={willExecute} is_noop={isNoop} blocked_reason={blockedReason} attempt_index={attemptIndex}");

    /// <summary>The connection is gone for good, and the game begins again at its title.</summary>
    /// <param name="retryElapsedMs">-1 where nobody tried again.</param>
    public static void InternetDisconnectRestart(string caller, string reason, string reachability, long retryElapsedMs) =>
        Send("internet_disconnect_restart", $"caller={caller} reason={reason} reachability={reachability} retry_elapsed_ms={retryElapsedMs}");

    /// <summary>A sign-in has begun. If the game ends before it does, the next start tells of it.</summary>
    public static void MarkAuthStagePending(string stage) => Game.Of<KeyValueStore>().SetText(PendingStage, stage);

    public static void ClearAuthStagePending()
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.Delete(PendingStage);
        store.Flush();
    }

    public static void ReportPreviousAuthAbandonedIfAny()
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (store.GetText(PendingStage) is not { Length: > 0 } stage) return;
        store.Delete(PendingStage);
        Send("previous_auth_abandoned", $"stage={stage}");
    }

    public static void AuthBootstrapResult(bool bootstrapOk, bool accountStatusOk, bool isNewUser, bool backgroundMode, bool isAuto, string mode) =>
        Send("auth_bootstrap_result", $"bootstrap_ok={bootstrapOk} account_status_ok={accountStatusOk} is_new_user={isNewUser} background_mode={backgroundMode} is_auto={isAuto} mode={mode}");

    public static void AuthTimeout(string stage, string method, long elapsedMs, string? reason) => Send("auth_timeout", $"stage={stage} method={method} elapsed_ms={elapsedMs} reason={reason}");

    /// <summary>How the account of somebody who plays already was made.</summary>
    public static void GuestAuthBackgroundResult(bool success, int attempts, long elapsedMs, string reason) =>
        Send("guest_auth_background_result", $"success={success} attempts={attempts} elapsed_ms={elapsedMs} reason={reason}");

    /// <summary>Somebody new comes in before he has an account.</summary>
    public static void DeferredGuestEntry(string termsDecision, bool backgroundAuthStarted, bool willEnterGame, string reason) =>
        Send("deferred_guest_entry", $"terms_decision={termsDecision} background_auth_started={backgroundAuthStarted} will_enter_game={willEnterGame} reason={reason}");

    /// <summary>What the gate has said to a start.</summary>
    public static void BootGateOutcome(string decision, string failureReason, string reachability, bool softPass, bool blocked, string? messageKey) =>
        Send("startup_gate_result", $"surface=boot caller=BootSceneController decision={decision} failure_reason={failureReason} reachability={reachability} soft_pass={softPass} blocked={blocked} message_key={messageKey}");

    /// <summary>The scene behind the gate didn't come.</summary>
    /// <param name="elapsedMs">-1 where nobody has counted.</param>
    public static void StartupGateResult(string decision, string failureReason, bool timedOut, long elapsedMs, bool offline) =>
        Send("startup_gate_result", $"decision={decision} failure_reason={failureReason} timed_out={timedOut} elapsed_ms={elapsedMs} offline={offline}");

    public static void InternetRequiredShown(string caller, string failureReason, string reachability, string messageKey) =>
        Send("internet_required_shown", $"surface=boot caller={caller} failure_reason={failureReason} reachability={reachability} message_key={messageKey}");

    static void Send(string name, string values) => Log.Info($"[analytics] {name} {values}");
}
