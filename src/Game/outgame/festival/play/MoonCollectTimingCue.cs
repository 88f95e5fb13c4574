/// <summary>
/// Which note the player should strike next, and how near its moment is. Not visible if there is none.
/// </summary>
public readonly record struct MoonCollectTimingCue(
    bool visible,
    bool good,
    bool perfect,
    int note,
    double secondsToHit,
    float approach
)
{
    const int LeadBeats = 2;

    /// <param name="after">Looks only at notes that come after this one; -1 for all.</param>
    public static MoonCollectTimingCue Next(
        MoonCollectRhythmRun run,
        double time,
        double goodSeconds,
        double perfectSeconds,
        int after
    ) => Find(run, null, time, goodSeconds, perfectSeconds, after + 1);

    public static MoonCollectTimingCue Evaluate(
        MoonCollectRhythmRun run,
        MoonCollectDirection direction,
        double time,
        double goodSeconds,
        double perfectSeconds
    ) => Find(run, direction, time, goodSeconds, perfectSeconds, 0);

    static MoonCollectTimingCue Find(
        MoonCollectRhythmRun run,
        MoonCollectDirection? direction,
        double time,
        double goodSeconds,
        double perfectSeconds,
        int from
    )
    {
        for (int i = from; i < run.States.Length; i++)
        {
            if (run.States[i] != MoonCollectNoteState.Active || direction is { } way && !run.MatchesDirection(i, way))
                continue;
            double target = run.TargetTime(i),
                start = run.Chart.TimeAtBeat(run.Chart.notes[i].hitBeat - LeadBeats),
                left = target - time;
            if (left < -goodSeconds || time < start)
                continue;
            bool isNow = run.IsInHitWindow(i, time);
            // Passed over: it is due but can't be struck any more. Only a skeleton may still wait for its second
            // strike.
            if (Math.Abs(left) <= goodSeconds && !isNow && !run.IsAwaitingFollowup(i))
                continue;
            return new(
                true,
                isNow,
                isNow && Math.Abs(left) <= perfectSeconds,
                i,
                left,
                (float)Math.Clamp((time - start) / (target - start), 0, 1)
            );
        }
        return default;
    }
}
