using Engine;

namespace OutGame.Analytics;

/// <summary>
/// All that is told between the start of the program and its end. A game that begins anew in the same program goes on
/// with the same journal, since that is no new visit for the player.
/// </summary>
public sealed class AnalyticsJournal(IAnalyticsSink sink)
{
    Clock? _clock;
    TimeSpan _before;

    /// <summary>Tests of single parts get a journal of their own, in which nothing is written.</summary>
    public static AnalyticsJournal Instance =>
        Game.Own(static () => new AnalyticsJournal(new EventFile(Game.Of<IFiles>())));

    public IAnalyticsSink Sink { get; } = sink;
    public AnalyticsSession Session { get; } = new();
    public BootTimes Boot { get; } = new();
    public PendingEvents Pending { get; } = new();
    public RetentionState Retention { get; } = new();

    /// <summary>The time since the program began. It never jumps, whatever happens to the machine's clock.</summary>
    public TimeSpan Now => _before + (_clock?.SinceStart ?? default);

    /// <summary>Nothing is written before the first picture, or that would come later.</summary>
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
