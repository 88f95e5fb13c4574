using System.Globalization;
using Engine;
using OutGame.Analytics;

/// <summary>
/// Opens a cover that nobody has opened for too long, so that a mistake in the game can't leave the player in the dark.
/// </summary>
public partial class TransitionCanvasManager
{
    const float ReportEverySeconds = 10,
        RecoverySeconds = 0.35f,
        Standing = 0.95f;

    public float staleCoverAutoRecoverSeconds = 8;
    public float staleScrollCoverAutoRecoverSeconds = 30;

    double _reportedAt = double.NegativeInfinity;

    /// <summary>For the logs of those who wait for a cover.</summary>
    public string CoverDebugState =>
        $"covered={IsCovered}, running={_movement?.Effect.type}, fade={DescribeEffect(TransitionType.Fade)}, "
        + $"circle={DescribeEffect(TransitionType.Circle)}, scroll={DescribeEffect(TransitionType.Scroll)}, "
        + $"openingPlaying={IsFirstRunOpeningPlaying}, openingPending={IsFirstRunOpeningPending}";

    float CoveredSeconds => _coveredSince is { } since ? (float)(Clock.RealTime - since) : 0;

    void TryRecoverStaleFadeCover()
    {
        if (CoveredSeconds < Math.Max(1, staleCoverAutoRecoverSeconds))
            return;
        bool isDark = Stands(TransitionType.Fade);
        string? blocker = WhoNeedsCover();
        if (blocker is null && !isDark)
            blocker = "non_fade_cover";
        if (blocker is not null)
        {
            if (!Clock.IsRealOver(_reportedAt + ReportEverySeconds))
                return;
            _reportedAt = Clock.RealTime;
            StartupRetryTelemetry.CoverStaleRecover(
                CoveredSeconds,
                blocker,
                recovered: false,
                isDark ? "Fade" : "non_fade"
            );
            return;
        }
        StartupRetryTelemetry.CoverStaleRecover(CoveredSeconds, "none", recovered: true, "Fade");
        Uncover(TransitionType.Fade, duration: RecoverySeconds);
    }

    void TryRecoverStaleScrollCover()
    {
        if (
            CoveredSeconds < Math.Max(1, staleScrollCoverAutoRecoverSeconds)
            || WhoNeedsCover() is not null
            || worldMapUI.Object.IsActive
            || Stands(TransitionType.Fade)
        )
            return;
        // A circle is left over from a result if the way home has failed.
        TransitionType type = Stands(TransitionType.Scroll) ? TransitionType.Scroll : TransitionType.Circle;
        if (!Stands(type))
            return;
        Log.Error(
            $"[TransitionCanvasManager] {type} cover stale auto-recover. "
                + $"covered={CoveredSeconds.ToString("F0", CultureInfo.InvariantCulture)}s. Force uncover."
        );
        StartupRetryTelemetry.CoverStaleRecover(CoveredSeconds, "none", recovered: true, type.ToString());
        Uncover(type, duration: RecoverySeconds);
    }

    /// <summary>
    /// Starts the time of the cover anew when something else begins behind it: reading a result or loading a scene may
    /// have taken long, but doesn't mean that the cover was forgotten.
    /// </summary>
    internal void RenewCover()
    {
        if (IsCovered)
            _coveredSince = Clock.RealTime;
    }

    /// <summary>What still needs the cover and will open it, by its name in reports; null if nothing does.</summary>
    string? WhoNeedsCover() =>
        _keepTitleCoveredUntilExplicitRelease ? "keep_title_cover"
        : _movement is not null ? "transition_coroutine"
        : IsFirstRunOpeningPlaying ? "first_run_opening_playing"
        : IsFirstRunOpeningPending ? "first_run_opening_pending"
        : _nextScene is not null ? "scene_transition"
        : Results.IsShown ? "result_visible"
        : loadingMark.Object.IsActive ? "loading"
        : null;

    bool Stands(TransitionType type) => FindExactly(type) is { IsShown: true, image.tint.A: >= Standing };

    string DescribeEffect(TransitionType type) =>
        FindExactly(type)?.image is not { } image
            ? "missing"
            : $"active={image.Object.IsActive}/a={image.tint.A.ToString("F2", CultureInfo.InvariantCulture)}";
}
