using Engine;

namespace OutGame.Analytics;

/// <summary>
/// The events between the start of the program and its end. A game that begins anew in the same program goes on with
/// the same journal, since the player hasn't left.
/// </summary>
public sealed class AnalyticsJournal(IAnalyticsSink sink)
{
    Clock? _clock;
    TimeSpan _before;

    /// <summary>
    /// The journal of this game. Tests of single parts bring none, and get one that is never written.
    /// </summary>
    public static AnalyticsJournal Instance =>
        Game.Own(static () => new AnalyticsJournal(new EventFile(Game.Of<IFiles>())));

    public IAnalyticsSink Sink { get; } = sink;
    public AnalyticsSession Session { get; } = new();
    public BootTimes Boot { get; } = new();
    public PendingEvents Pending { get; } = new();
    public RetentionState Retention { get; } = new();

    /// <summary>The time since the program began. It never jumps, whatever happens to the machine's clock.</summary>
    public TimeSpan Now => _before + (_clock?.SinceStart ?? default);

    /// <summary>False until the first picture is on the screen. Writing before that would delay it.</summary>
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
