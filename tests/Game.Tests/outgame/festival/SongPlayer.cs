/// <summary>Presses as a song wants it, each time late by a given time.</summary>
sealed class SongPlayer
{
    readonly MoonCollectAttackTimeline _timeline;
    readonly List<MoonCollectAttackTimeline.Press> _presses;
    int _next;

    public SongPlayer(MoonCollectRhythmRun run, double attackSeconds, Func<double> lateSeconds)
    {
        Run = run;
        _timeline = new(run, attackSeconds);
        // Both sides of a pair are one movement.
        _presses =
        [
            .. WantedBy(run)
                .GroupBy(press => press.time)
                .SelectMany(hands => Late(hands, lateSeconds()))
                .OrderBy(press => press.time),
        ];

        static IEnumerable<MoonCollectAttackTimeline.Press> Late(
            IEnumerable<MoonCollectAttackTimeline.Press> presses,
            double seconds
        ) => presses.Select(press => press with { time = press.time + seconds });
    }

    public MoonCollectRhythmRun Run { get; }

    public static IEnumerable<MoonCollectAttackTimeline.Press> WantedBy(MoonCollectRhythmRun run) =>
        Enumerable
            .Range(0, run.States.Length)
            .Where(note => !run.IsRecovery(note))
            .SelectMany(note => run.StrikesOf(note))
            .Select(strike => new MoonCollectAttackTimeline.Press(strike.Lane, run.Chart.TimeAtBeat(strike.Beat)));

    /// <summary>Each press is told in the step after it was made, as a window does it.</summary>
    public void StepTo(double songTime)
    {
        for (; _next < _presses.Count && _presses[_next].time <= songTime; _next++)
            _timeline.Enqueue(_presses[_next].direction, _presses[_next].time);
        _timeline.Update(songTime);
    }

    public void PlayToEnd(double stepSeconds)
    {
        for (double time = -1; !Run.Finished; time += stepSeconds)
            StepTo(time);
    }
}
