/*
 * Splits play into visits and tells their turning points through EmitVisit, which hands a visit
 * event to Emit. OnColdStart and the return from a plain background go through StartVisit, which
 * gives a new id, restarts the foreground clock and clears the once-per-visit flags. OnBackground
 * and OnForeground work as a pair through _inBackground, and an external flow seen at either end
 * keeps the visit. Methods that emit call EnsureSession first, because visit ids are built from
 * the session id.
 */
namespace OutGame.Analytics;

/// <summary>One look into the game after another. An ad or a page of the browser doesn't end one.</summary>
public sealed partial class RetentionTelemetryCore
{
    long _visitForegroundStartMono,
        _serverClockSkewMs;
    bool _inBackground,
        _backgroundWasExternal,
        _campLoggedThisVisit,
        _playLoggedThisVisit,
        _serverClockObserved;

    public string CurrentVisitId { get; private set; } = "";

    /// <summary>One of <see cref="RtSurface"/>.</summary>
    public string CurrentSurface { get; private set; } = RtSurface.Other;

    public bool IsExternalFlowActive { get; private set; }

    /// <summary>One of <see cref="RtClockStatus"/>. Events tell it, and no time is corrected by it.</summary>
    public string ClockStatus =>
        !_serverClockObserved ? RtClockStatus.Unknown
        : Math.Abs(_serverClockSkewMs) > ClockSkewThresholdMs ? RtClockStatus.Skew
        : RtClockStatus.Ok;

    public void ObserveServerClock(long serverUtcMs)
    {
        if (serverUtcMs >= 1)
        {
            _serverClockObserved = true;
            // Positive when this device runs ahead of the server. Only a gap above 300,000 ms
            // either way is skew, so exactly five minutes is still Ok.
            _serverClockSkewMs = _utcNowMs() - serverUtcMs;
        }
    }

    public void SetSurface(string surface) => CurrentSurface = RtAllowlist.Coerce("surface", surface);

    public void OnColdStart(string surface)
    {
        EnsureSession();
        SetSurface(surface);
        StartVisit();
        EmitVisit(RtVisitPhase.ColdStart, externalFlow: false);
    }

    public void OnBackground()
    {
        EnsureSession();
        if (_inBackground)
            return;
        _inBackground = true;
        // Kept because the flow may end before the game is in front again; without it OnForeground
        // would take that return for a new visit.
        _backgroundWasExternal = IsExternalFlowActive;
        EmitVisit(
            RtVisitPhase.Background,
            Math.Max(0, _monotonicMs() - _visitForegroundStartMono),
            _backgroundWasExternal
        );
    }

    /// <summary>True when it begins a new visit.</summary>
    public bool OnForeground()
    {
        EnsureSession();
        if (!_inBackground)
            return false;
        bool isSameVisit = _backgroundWasExternal || IsExternalFlowActive;
        _inBackground = false;
        _backgroundWasExternal = false;
        // The foreground clock restarts even within one visit, so 40 s of play, an ad and 10 s
        // more are told as 40,000 and 10,000, not 50,000.
        if (isSameVisit)
            _visitForegroundStartMono = _monotonicMs();
        else
            StartVisit();
        EmitVisit(RtVisitPhase.Foreground, externalFlow: isSameVisit);
        return !isSameVisit;
    }

    public void BeginExternalFlow() => IsExternalFlowActive = true;

    public void EndExternalFlow() => IsExternalFlowActive = false;

    /// <summary>True for the first time of a visit.</summary>
    public bool OnCampArrived() => Reach(RtSurface.Camp, RtVisitPhase.Camp, ref _campLoggedThisVisit);

    /// <inheritdoc cref="OnCampArrived"/>
    public bool OnPlayStarted() => Reach(RtSurface.Run, RtVisitPhase.Play, ref _playLoggedThisVisit);

    bool Reach(string surface, string phase, ref bool wasTold)
    {
        EnsureSession();
        SetSurface(surface);
        if (wasTold)
            return false;
        // Set before the event is emitted, so a gated or dropped one also uses up the turn until
        // StartVisit or ForgetOwnerState clears the flag.
        wasTold = true;
        EmitVisit(phase);
        return true;
    }

    void StartVisit()
    {
        CurrentVisitId = NextId("v", ref _visitSeq);
        _visitForegroundStartMono = _monotonicMs();
        _campLoggedThisVisit = false;
        _playLoggedThisVisit = false;
    }

    /// <summary>
    /// The loss count can be read here because Emit sets it to 0 only after this payload is built.
    /// The nine fields equal MaxPayloadParams.
    /// </summary>
    void EmitVisit(string phase, long? foregroundMs = null, bool? externalFlow = null) =>
        Emit(
            RtEvent.Visit,
            new RtPayload()
                .Add("visit_id", CurrentVisitId)
                .Add("phase", RtAllowlist.Coerce("visit.phase", phase))
                .Add("surface", CurrentSurface)
                .Add("foreground_ms", foregroundMs)
                .Add("external_flow", externalFlow)
                .Add("cohort_basis", CohortBasis)
                .Add("cohort_anchor_ms", CohortAnchorMs >= 1 ? CohortAnchorMs : null)
                .Add("clock_status", ClockStatus)
                .Add("dropped_count", DroppedSinceVisit >= 1 ? DroppedSinceVisit : (long?)null),
            dedupKey: null
        );
}
