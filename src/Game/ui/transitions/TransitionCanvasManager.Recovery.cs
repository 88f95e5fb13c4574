using System.Globalization;
using Engine;
using OutGame.Analytics;

/// <summary>Opens a cover that was forgotten, so that no mistake leaves the player in the dark.</summary>
public partial class TransitionCanvasManager
{
    const float ReportEverySeconds = 10,
        RecoverySeconds = 0.35f,
        Standing = 0.95f;

    public float staleCoverAutoRecoverSeconds = 8;
    public float staleScrollCoverAutoRecoverSeconds = 30;

    double _staleCoverDiagLoggedAtUnscaled = -999;

    /// <summary>For the logs of those who wait for a cover.</summary>
    public string CoverDebugState =>
        $"covered={_isCovered}, running={_transitionRunning}, current={_currentTransitionType}, "
        + $"fade={DescribeEffect(TransitionType.Fade)}, "
        + $"circle={DescribeEffect(TransitionType.Circle)}, scroll={DescribeEffect(TransitionType.Scroll)}, "
        + $"openingPlaying={IsFirstRunOpeningPlaying}, openingPending={IsFirstRunOpeningPending}";

    float CoveredSeconds => (float)(Clock.RealTime - _coveredSinceUnscaled);

    void TryRecoverStaleFadeCover()
    {
        if (!_isCovered || _coveredSinceUnscaled < 0 || CoveredSeconds < Math.Max(1, staleCoverAutoRecoverSeconds))
            return;
        if (
            ResolveStaleCoverBlockedBy() is { } blocker
            && Clock.RealTime - _staleCoverDiagLoggedAtUnscaled > ReportEverySeconds
        )
        {
            _staleCoverDiagLoggedAtUnscaled = Clock.RealTime;
            StartupRetryTelemetry.CoverStaleRecover(
                CoveredSeconds,
                blocker,
                recovered: false,
                Stands(TransitionType.Fade) ? "Fade" : "non_fade"
            );
        }
        if (IsCoverWanted() || !Stands(TransitionType.Fade))
            return;
        StartupRetryTelemetry.CoverStaleRecover(CoveredSeconds, "none", recovered: true, "Fade");
        Uncover(TransitionType.Fade, false, null, RecoverySeconds);
    }

    void TryRecoverStaleScrollCover()
    {
        if (
            !_isCovered
            || _coveredSinceUnscaled < 0
            || CoveredSeconds < Math.Max(1, staleScrollCoverAutoRecoverSeconds)
        )
            return;
        if (IsCoverWanted() || worldMapUI is { Object.IsActive: true } || Stands(TransitionType.Fade))
            return;
        // A circle is left behind by a result whose way home was cut off.
        TransitionType type = Stands(TransitionType.Scroll) ? TransitionType.Scroll : TransitionType.Circle;
        if (!Stands(type))
            return;
        Log.Error(
            $"[TransitionCanvasManager] {type} cover stale auto-recover. "
                + $"covered={CoveredSeconds.ToString("F0", CultureInfo.InvariantCulture)}s. Force uncover."
        );
        StartupRetryTelemetry.CoverStaleRecover(CoveredSeconds, "none", recovered: true, type.ToString());
        Uncover(type, true, null, RecoverySeconds);
    }

    /// <summary>
    /// Whoever goes on behind it has all the time again, however long the result was read or the scene took.
    /// </summary>
    void RenewCover()
    {
        if (_isCovered)
            _coveredSinceUnscaled = Clock.RealTime;
    }

    /// <summary>Somebody still works behind it, and will open it.</summary>
    bool IsCoverWanted() =>
        _keepTitleCoveredUntilExplicitRelease
        || _transitionRunning
        || _sceneTransitionInProgress
        || _isResultPanelVisible
        || loadingMark is { Object.IsActive: true }
        || IsFirstRunOpeningPlaying
        || IsFirstRunOpeningPending;

    string? ResolveStaleCoverBlockedBy() =>
        _keepTitleCoveredUntilExplicitRelease ? "keep_title_cover"
        : _transitionRunning ? "transition_coroutine"
        : IsFirstRunOpeningPlaying ? "first_run_opening_playing"
        : IsFirstRunOpeningPending ? "first_run_opening_pending"
        : _sceneTransitionInProgress ? "scene_transition"
        : _isResultPanelVisible ? "result_visible"
        : !Stands(TransitionType.Fade) ? "non_fade_cover"
        : null;

    bool Stands(TransitionType type) =>
        transitionEffects.Find(effect => effect.type == type) is { IsShown: true, image.tint.A: >= Standing };

    string DescribeEffect(TransitionType type) =>
        transitionEffects.Find(effect => effect.type == type)?.image is not { } image
            ? "missing"
            : $"active={image.Object.IsActive}/a={image.tint.A.ToString("F2", CultureInfo.InvariantCulture)}";
}
