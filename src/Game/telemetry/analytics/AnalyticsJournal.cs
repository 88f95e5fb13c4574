using Engine;

namespace OutGame.Analytics;

/// <summary>
/// What is told between the start of the program and its end. A game that begins anew in the same program goes on with
/// it: for the player that is no new visit.
/// </summary>
public sealed class AnalyticsJournal(IAnalyticsSink? sink = null)
{
    Clock? _clock;
    TimeSpan _before;

    /// <summary>In tests of single parts there is one that nobody reads.</summary>
    public static AnalyticsJournal Instance => Game.Own(static () => new AnalyticsJournal());

    public IAnalyticsSink? Sink { get; } = sink;
    public AnalyticsSession Session { get; } = new();
    public BootTimes Boot { get; } = new();
    public PendingEvents Pending { get; } = new();
    public RetentionState Retention { get; } = new();

    /// <summary>Since the program began. It never jumps, whatever somebody does to the machine's clock.</summary>
    public TimeSpan Now => _before + (_clock?.SinceStart ?? default);

    /// <summary>Before the first picture nothing is written: it would come later for it.</summary>
    public bool IsReady { get; set; }

    // Told or counted once for each start of the program.
    public bool WasTutorialBeginTold { get; set; }
    public bool WasTutorialCompleteTold { get; set; }
    public bool WasLaunchCounted { get; set; }
    public bool WasReviewTried { get; set; }

    /// <summary>A game has begun, and its clock with it.</summary>
    public void GoOn(Clock clock)
    {
        TimeSpan now = Now;
        _clock = clock;
        _before = now - clock.SinceStart;
    }
}
