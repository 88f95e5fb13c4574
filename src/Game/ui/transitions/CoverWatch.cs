using System.Globalization;
using Engine;
using OutGame.Analytics;

/// <summary>
/// Looks for a closed cover that nobody opens. That is a mistake of ours: it is reported, and the cover opens all the
/// same, or the player would stay in the dark. Whoever needs a cover for longer says so with <see cref="Keep"/>.
/// </summary>
public sealed class CoverWatch : Component
{
    const float ReportEverySeconds = 10,
        OpenSeconds = 0.35f;

    public float staleCoverAutoRecoverSeconds = 8;

    /// <summary>The same for covers that aren't only dark. They are closed for each change of place.</summary>
    public float staleScrollCoverAutoRecoverSeconds = 30;

    readonly List<(object Owner, string Why)> _keepers = [];

    /// <summary>When the cover was closed, or somebody last needed it, in real time.</summary>
    double _since;
    double _reportedAt = double.NegativeInfinity;

    TransitionCanvasManager Covers => field ??= Object.Need<TransitionCanvasManager>();

    /// <summary>
    /// A closed cover may stay until the same owner calls <see cref="Release"/>: the player reads something in front of
    /// it, or the owner is sure to open it.
    /// </summary>
    /// <param name="why">For the reports.</param>
    public void Keep(object owner, string why)
    {
        _keepers.RemoveAll(keeper => keeper.Owner == owner);
        _keepers.Add((owner, why));
    }

    /// <summary>Whoever needs the cover next, or opens it, has as much time as for a new one.</summary>
    public void Release(object owner)
    {
        if (_keepers.RemoveAll(keeper => keeper.Owner == owner) > 0)
            BeginAnew();
    }

    internal void BeginAnew() => _since = Clock.RealTime;

    protected override void Update()
    {
        if (!Covers.IsFullyCovered || !IsOver(staleCoverAutoRecoverSeconds))
            return;
        TransitionType type = Covers.SeenOr(TransitionType.Fade);
        string? keeper =
            _keepers.Count > 0 ? _keepers[0].Why
            : type == TransitionType.Fade || IsOver(staleScrollCoverAutoRecoverSeconds) ? null
            : "non_fade_cover";
        if (keeper is null)
            Open(type);
        else if (Clock.IsRealOver(_reportedAt + ReportEverySeconds))
        {
            _reportedAt = Clock.RealTime;
            Report(keeper, type == TransitionType.Fade ? "Fade" : "non_fade");
        }
    }

    void Open(TransitionType type)
    {
        string seconds = (Clock.RealTime - _since).ToString("F0", CultureInfo.InvariantCulture);
        Log.Error($"[TransitionCanvasManager] {type} cover stale auto-recover. covered={seconds}s. Force uncover.");
        Report(keeper: null, type.ToString());
        Covers.OpenForgotten(type, OpenSeconds);
    }

    void Report(string? keeper, string type) =>
        StartupRetryTelemetry.CoverStaleRecover(
            (float)(Clock.RealTime - _since),
            keeper ?? "none",
            recovered: keeper is null,
            type
        );

    bool IsOver(float seconds) => Clock.IsRealOver(_since + Math.Max(1, seconds));
}
