/*
 * Carries achievement progress from the server to the platform and the platform's answers back to
 * the tracker. ObserveServerState feeds the tracker and creates the component when it is first
 * needed; from then on Tick decides, twice a second, whether to sign in or to send an unlock. Each
 * request is kept in _pending with its own token and the tracker's generation. The platform's
 * answer is posted to the game's thread, where OnPlatformResult compares both before Apply changes
 * anything. Failures and timeouts end in Abandon, which frees _pending and tells the tracker.
 */
using System.Collections;
using System.Globalization;
using Engine;
using OutGame.Auth;

namespace OutGame.Platform;

/// <summary>
/// Reports the player's achievements to the platform, one at a time and only while he stands idle in the camp. Twice a
/// second it checks what to do next: sign the player in, or report the achievement that
/// <see cref="PlatformAchievementTracker"/> names. Only one request is under way at a time, and only its own answer
/// counts. After a failed sign-in the game doesn't try again by itself; the player can. No desktop has such a platform
/// yet: only the playground and the tests bring an <see cref="IPlayGames"/>, and without one this is never created.
/// </summary>
public sealed class PlatformEngagementBridge : Component
{
    /// <summary>
    /// Deadlines are looked at once per tick, so a request may live up to about half a second
    /// longer than its 20 seconds.
    /// </summary>
    const float TickSeconds = 0.5f;
    const double RequestSeconds = 20,
        AuthenticationPauseSeconds = 60,
        SecondsAfterReturn = 5;

    /// <summary>
    /// Goes into each log line and along with each request, so that entries of one run can be
    /// matched.
    /// </summary>
    readonly string _diagnosticRunId = Guid.NewGuid().ToString("N");

    // Set in Created.
    PlatformAchievementTracker _tracker = null!;
    IPlayGames _platform = null!;
    /// <summary>
    /// Null when nothing is under way. As long as it is set, neither Tick nor the player's own
    /// sign-in starts another request, so each way a request can end has to clear it.
    /// </summary>
    PlatformRequest? _pending;

    // The sign-in.
    double _nextAuthentication;
    /// <summary>
    /// Set by Block and cleared by a successful sign-in alone; coming back from a pause doesn't
    /// lift it.
    /// </summary>
    bool _isAutomaticAuthenticationBlocked;

    // The program's window.
    bool _isPaused,
        _isFocused;

    // Only for the log.
    int _diagnosticRequestSequence,
        _authenticationAttempts;
    /// <summary>
    /// The state that Tick logged last. Empty at first, which no real state equals, so the first
    /// tick logs one.
    /// </summary>
    string _diagnosticGameState = "";

    /// <summary>Called when the server has told how far the player's achievements are.</summary>
    /// <param name="requestUid">The account that played when the server was asked.</param>
    public static void ObserveServerState(string? requestUid, AchievementStateResponse response)
    {
        try
        {
            // The account is read now, not when the server was asked: the tracker compares the two
            // and drops a response that belongs to an earlier account.
            if (FindOrMake() is { } bridge)
                bridge._tracker.Observe(requestUid, AuthRuntimeContext.Instance.FirebaseUid, response);
        }
        catch (Exception problem)
        {
            Log.Warning("[PlatformEngagement] Report skipped: " + problem.GetType().Name);
        }
    }

    /// <summary>
    /// Called when the player wants to sign in. The platform may show its own screen for that. True when the sign-in
    /// has begun.
    /// </summary>
    public static bool TryConnectGooglePlayGamesFromUserAction()
    {
        try
        {
            // The pattern also fails on null, so a missing bridge, a paused game and a request
            // under way all give false.
            if (FindOrMake() is not { _isPaused: false, _pending: null } bridge || !bridge.IsCampIdle)
                return false;
            // Has to come before the check of the player: a change of account forgets the old
            // player, who would otherwise make this return false.
            bridge.EnsureOwner();
            if (bridge._tracker.PlayerId is not null)
                return false;
            // Neither the block nor the pause between automatic attempts is looked at here, so the
            // player can try again right after a failure.
            bridge.AuthenticatePlatform(allowGoogleUi: true);
            // If the platform's method threw, FailPending has already cleared the request and this
            // gives false.
            return bridge._pending is not null;
        }
        catch (Exception problem)
        {
            Log.Warning("[PlatformEngagement] Not connected: " + problem.GetType().Name);
            return false;
        }
    }

    protected override void Created()
    {
        // FindOrMake has made sure of the platform and loaded the settings before it adds this
        // component.
        _platform = Game.Of<IPlayGames>();
        _tracker = new(Game.Of<PlatformEngagementSettings>().achievements, useGameCenter: false);
        // The events tell only of changes, so the first value has to be asked for.
        _isFocused = Game.Application.HasFocus;
        // From here on FindOrMake finds this one instead of making a second.
        Game.Add(this);
        Game.Application.Paused += Pause;
        Game.Application.Resumed += Resume;
        Game.Application.FocusLost += LoseFocus;
        Game.Application.FocusGained += GainFocus;
    }

    protected override void Started()
    {
        // The owner must be known before the first request is made. Set afterwards, he would begin
        // a new generation, and the answer to that request would be ignored.
        EnsureOwner();
        Diagnose("bridge_start", 0, "version=" + Application.Version);
        AuthenticatePlatform(allowGoogleUi: false);
        Run(Co_Tick());
    }

    protected override void Destroyed()
    {
        Game.Application.Paused -= Pause;
        Game.Application.Resumed -= Resume;
        Game.Application.FocusLost -= LoseFocus;
        Game.Application.FocusGained -= GainFocus;
        Diagnose("bridge_destroy", 0, "");
        Game.Remove(this);
    }

    /// <summary>
    /// The one clock for deadlines, the pauses between sign-ins and the tracker's retries; times
    /// from another clock can't be compared with them.
    /// </summary>
    double Now => Clock.SinceStart.TotalSeconds;

    /// <summary>The platform's messages must not disturb a run, a popup or an arrival in the camp.</summary>
    bool IsCampIdle =>
        _isFocused
        && GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && GameManager.Instance.CurrentCampEntryPhase == GameManager.CampEntryPhase.None
        && !GameManager.Instance.InGamePlayPauseCheck()
        && SaveLoadDataManager.Instance.IsCampTutorialDone
        && SaveLoadDataManager.Instance.IsCampWakeUpTutorialDone;

    static string GameStateText =>
        $"game={GameManager.Instance.CurrentState} camp_phase={GameManager.Instance.CurrentCampEntryPhase}";

    /// <summary>Created when it is first needed. Null while it is switched off, or without a platform.</summary>
    static PlatformEngagementBridge? FindOrMake()
    {
        if (Game.Find<PlatformEngagementBridge>() is { } known)
            return known;
        if (Game.Find<IPlayGames>() is null)
            return null;
        try
        {
            PlatformEngagementSettings settings = Game.Own(PlatformEngagementSettings.Load);
            // The switch needs its own check, since GoogleConfigurationError also gives null when
            // the platform is switched off.
            if (!settings.enableGooglePlayGames || settings.GoogleConfigurationError() is not null)
                return null;
            return new SceneObject(PlatformEngagementSettings.ResourceName) { StaysOnLoad = true }.Add(
                new PlatformEngagementBridge()
            );
        }
        catch (Exception problem)
        {
            Log.Warning("[PlatformEngagement] Disabled: " + problem.GetType().Name);
            return null;
        }
    }

    IEnumerator Co_Tick()
    {
        while (true)
        {
            yield return Wait.RealSeconds(TickSeconds);
            if (!_isPaused)
                Tick(Now);
        }
    }

    /// <summary>
    /// The order matters: first the owner, then requests that he has made obsolete, then timeouts,
    /// and last a new request. The first three happen in any game state; a new request needs an
    /// idle camp.
    /// </summary>
    void Tick(double now)
    {
        EnsureOwner();
        string state = GameStateText;
        if (state != _diagnosticGameState)
        {
            _diagnosticGameState = state;
            Diagnose("game_state_changed", 0, "");
        }
        // The tracker needs no Complete here, because the new generation has already cleared what
        // was in flight. A late answer no longer finds its token and is ignored.
        if (_pending is { } old && old.Generation != _tracker.Generation)
        {
            Diagnose("pending_discarded", old.DiagnosticRequestId, "reason=generation_changed");
            _pending = null;
        }
        RefreshAuthenticationTimeout();
        if (_pending is { IsSuspended: false } late && now >= late.Deadline)
            ExpirePending(late, now);
        if (!IsCampIdle || _pending is not null)
            return;
        if (_tracker.PlayerId is { } player)
        {
            // BeginNext marks the achievement as in flight and counts an attempt, so a request
            // must follow, and Complete or a new generation must end it.
            if (_tracker.BeginNext(now) is { } achievement)
                Unlock(player, achievement);
        }
        else if (!_isAutomaticAuthenticationBlocked && now >= _nextAuthentication)
            AuthenticatePlatform(allowGoogleUi: false);
    }

    void EnsureOwner() => _tracker.SetOwner(AuthRuntimeContext.Instance.FirebaseUid);

    void Unlock(string player, string achievement)
    {
        // Made before the call, so that a platform that throws at once still leaves a request for
        // FailPending to report as failed.
        PlatformRequest request = BeginRequest(achievement);
        Diagnose("unlock_request", request.DiagnosticRequestId, "");
        try
        {
            _platform.Unlock(
                request.Token,
                player,
                achievement,
                _diagnosticRunId,
                request.DiagnosticRequestId,
                Answer()
            );
        }
        catch (Exception problem)
        {
            FailPending(problem);
        }
    }

    void AuthenticatePlatform(bool allowGoogleUi)
    {
        // The player may have asked for it before this has started.
        if (_pending is not null)
            return;
        _authenticationAttempts++;
        // Set before the outcome is known, so automatic attempts keep 60 seconds apart, unless a
        // return from a pause sets an earlier time.
        _nextAuthentication = Now + AuthenticationPauseSeconds;
        PlatformRequest request = BeginRequest(achievement: null);
        // The window may already be without focus, and no event would tell of it; the deadline
        // then stands still from the beginning.
        RefreshAuthenticationTimeout();
        Diagnose(
            "authentication_request",
            request.DiagnosticRequestId,
            $"method={(allowGoogleUi ? "signIn" : "isAuthenticated")} attempt={_authenticationAttempts}"
        );
        try
        {
            _platform.Authenticate(
                request.Token,
                allowGoogleUi,
                _diagnosticRunId,
                request.DiagnosticRequestId,
                Answer()
            );
        }
        catch (Exception problem)
        {
            FailPending(problem);
        }
    }

    /// <param name="achievement">Null for a sign-in.</param>
    PlatformRequest BeginRequest(string? achievement)
    {
        // Counts from 1, so a 0 in the log means that there is no request.
        _diagnosticRequestSequence++;
        _pending = new(achievement, _tracker.Generation, Now + RequestSeconds, _diagnosticRequestSequence);
        return _pending;
    }

    /// <summary>Passes the answer on to the game's own thread, since the platform may answer on any.</summary>
    Action<PlatformResult?> Answer()
    {
        // Read before the request is sent: inside the callback it would belong to whatever thread
        // the platform answers on.
        SynchronizationContext game = SynchronizationContext.Current!; // Each thread that plays a game has one.
        return result =>
            game.Post(
                _ =>
                {
                    // The component may have been destroyed between the answer and its turn on the
                    // game's thread.
                    if (IsAlive)
                        OnPlatformResult(result);
                },
                null
            );
    }

    void OnPlatformResult(PlatformResult? result)
    {
        int id = result?.diagnosticRequestId ?? 0;
        try
        {
            // The account may have changed since the last tick. The generation then differs below,
            // and the answer isn't credited to the new account.
            EnsureOwner();
            Diagnose(
                "result_received",
                id,
                $"ok={result?.ok ?? false} error={PlatformEngagementDiagnostics.SafeError(result?.error)}"
            );
            // Without a token it can't be matched to a request, so _pending stays and runs into
            // its timeout.
            if (result is null)
                Diagnose("result_ignored", id, "reason=empty_result");
            else if (_pending is not { } asked)
                Diagnose("result_ignored", id, "reason=no_pending");
            else if (asked.Token != result.token)
                Diagnose("result_ignored", id, "reason=request_mismatch");
            else
            {
                // The request is over whether or not its generation still counts.
                _pending = null;
                if (asked.Generation == _tracker.Generation)
                {
                    Apply(asked, result);
                    Diagnose("result_applied", id, "kind=" + asked.Kind);
                }
                else
                    Diagnose("result_ignored", id, "reason=generation_changed");
            }
        }
        catch (Exception problem)
        {
            Diagnose("result_processing_failed", id, "");
            FailPending(problem);
        }
    }

    void Apply(PlatformRequest asked, PlatformResult result)
    {
        if (asked.AchievementId is { } achievement)
        {
            _tracker.Complete(asked.Generation, achievement, result.ok, Now);
            // Dropping the player begins a new generation, which also clears the attempt just
            // counted and its waiting time. After "player_changed" Tick may sign in by itself
            // again; after "signed_out" that is blocked.
            if (result.error is "player_changed" or "signed_out")
                _tracker.SetPlayer(null);
            if (result.error == "signed_out")
                Block("signed_out", asked);
            return;
        }
        // An answer that is ok but has no player id counts as a failure. A new player begins a
        // generation with nothing delivered, so everything this account has earned is reported to
        // him.
        _tracker.SetPlayer(result.ok && !string.IsNullOrEmpty(result.playerId) ? result.playerId : null);
        if (_tracker.PlayerId is null)
            Block("authentication_failed", asked);
        else
            _isAutomaticAuthenticationBlocked = false;
    }

    /// <summary>
    /// Time away is added to a sign-in's deadline. Sent at 100 with a deadline of 120, focus lost
    /// at 105 and back at 135: the deadline becomes 150. Time runs again only when the game is
    /// neither paused nor without focus. An unlock's deadline doesn't move.
    /// </summary>
    void RefreshAuthenticationTimeout() => _pending?.FollowAbsence(_isPaused || !_isFocused, Now);

    void ExpirePending(PlatformRequest late, double now)
    {
        Diagnose("request_timeout", late.DiagnosticRequestId, "kind=" + late.Kind);
        Abandon(late, "timeout");
        // Holds for a late unlock too: if the player is dropped soon after, the automatic sign-in
        // still waits.
        _nextAuthentication = now + AuthenticationPauseSeconds;
    }

    void FailPending(Exception problem)
    {
        Log.Warning("[PlatformEngagement] Request failed: " + problem.GetType().Name);
        if (_pending is not { } failed)
            return;
        Diagnose("bridge_failure", failed.DiagnosticRequestId, "");
        Abandon(failed, "bridge_failure");
    }

    /// <summary>
    /// A sign-in that fails blocks further automatic ones. An unlock goes back to the tracker,
    /// which offers it again after 60 seconds, up to three attempts in a generation.
    /// </summary>
    void Abandon(PlatformRequest request, string reason)
    {
        if (request.AchievementId is null)
            Block(reason, request);
        // For a sign-in the id is null, and Complete does nothing.
        _tracker.Complete(request.Generation, request.AchievementId, success: false, Now);
        _pending = null;
    }

    /// <summary>From now on only the player himself can sign in.</summary>
    void Block(string reason, PlatformRequest request)
    {
        _isAutomaticAuthenticationBlocked = true;
        Diagnose("automatic_authentication_blocked", request.DiagnosticRequestId, "reason=" + reason);
    }

    void Pause() => SetPaused(true);

    void Resume() => SetPaused(false);

    void LoseFocus() => SetFocus(false);

    void GainFocus() => SetFocus(true);

    /// <summary>
    /// Dropping a known player begins a new generation, so the next tick discards an unlock under
    /// way. A sign-in sent while no player was known survives, since null replaces null and the
    /// generation stays.
    /// </summary>
    void SetPaused(bool isPaused)
    {
        _isPaused = isPaused;
        RefreshAuthenticationTimeout();
        Diagnose("application_pause", 0, $"value={isPaused}");
        // Another player may have signed in there meanwhile.
        _tracker.SetPlayer(null);
        if (!isPaused)
        {
            _authenticationAttempts = 0;
            // Replaces the longer wait of an earlier attempt: back at 300, the next sign-in may
            // come from 305 on, if it isn't blocked and the camp is idle.
            _nextAuthentication = Now + SecondsAfterReturn;
        }
        Diagnose(
            "resume_policy",
            0,
            string.Create(
                CultureInfo.InvariantCulture,
                $"attempt={_authenticationAttempts} next_auth_in={Math.Max(0, _nextAuthentication - Now):F1}"
            )
        );
    }

    /// <summary>
    /// Unlike a pause, this keeps the player and the generation; new requests merely wait, since
    /// IsCampIdle needs the focus.
    /// </summary>
    void SetFocus(bool isFocused)
    {
        _isFocused = isFocused;
        RefreshAuthenticationTimeout();
        Diagnose("application_focus", 0, $"value={isFocused}");
    }

    /// <summary>
    /// Reads the tracker, so it can't be called before Created has set it. A request of 0 means
    /// that the event belongs to none. The invariant culture keeps the decimal point the same on
    /// each system.
    /// </summary>
    void Diagnose(string eventName, int requestId, string detail) =>
        Log.Info(
            string.Create(
                CultureInfo.InvariantCulture,
                $"[PGSDiag] run={_diagnosticRunId} request={requestId} t={Now:F3} event={eventName} {detail} "
                    + $"{GameStateText} generation={_tracker.Generation} "
                    + $"player_present={_tracker.PlayerId is not null} "
                    + $"pending={_pending?.DiagnosticRequestId ?? 0} focused={_isFocused} paused={_isPaused} "
                    + $"automatic_auth_blocked={_isAutomaticAuthenticationBlocked}"
            )
        );
}
