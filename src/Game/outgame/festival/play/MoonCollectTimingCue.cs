/// <summary>Who should be struck next, and how near the moment is. The empty one is nobody.</summary>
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

    /// <param name="after">The note behind which to look; -1 for all.</param>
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
            // A foe that was spoiled near its moment is passed over, unless it still waits for its second blow.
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
