using Engine;

/// <summary>Small charts with two beats a second, and players who press exactly as told.</summary>
static class Songs
{
    public const double Good = 0.18, Perfect = 0.08;

    static readonly SoundClip _silence = SoundClip.FromSamples("silence", new float[8000 * 40], rate: 8000);

    public static MoonCollectRhythmChart Chart(params string[] notes) => new()
    {
        song = _silence, beatTimes = [.. Enumerable.Range(0, 80).Select(beat => beat / 2f)], notes = Array.ConvertAll(notes, MoonCollectNote.Parse),
    };

    /// <summary>Two strikes where the chart says so, as at the third level.</summary>
    public static MoonCollectRhythmChart WithRoles(this MoonCollectRhythmChart chart, int pair = -1)
    {
        chart.authoredEnemyRoles = true;
        if (pair >= 0) chart.notes[pair].oppositeHit = true;
        return chart;
    }

    public static MoonCollectRhythmRun Run(this MoonCollectRhythmChart chart, int halfHearts = 6, bool recoveryHeart = false, bool practice = false) =>
        new(chart, halfHearts, Good, Perfect, recoveryHeart, practice, difficultyLevel: 3);

    /// <summary>As a play begins: a copy of its own, with pairs.</summary>
    public static MoonCollectRhythmRun Begin(MoonCollectSettings settings, MoonCollectSongCharts song, MoonCollectDifficulty difficulty)
    {
        MoonCollectRhythmChart chart = difficulty.chart!.CreateShortVersion(song.PlaybackDuration); // The content was checked.
        MoonCollectEnemyVisual.ConfigureOppositeHits(chart, settings.GetEnemyRoster(), difficulty.level);
        return new(chart, settings.hearts * 2, settings.goodWindowSeconds, settings.perfectWindowSeconds, recoveryHeart: true, practice: false, difficulty.level);
    }

    /// <summary>All strikes that a run wants, each so much later than its moment.</summary>
    public static List<MoonCollectAttackTimeline.Press> PressesFor(MoonCollectRhythmRun run, double lateSeconds)
    {
        var presses = new List<MoonCollectAttackTimeline.Press>();
        for (int i = 0; i < run.States.Length; i++)
        {
            if (run.IsRecovery(i)) continue;
            MoonCollectDirection lane = run.Chart.notes[i].direction;
            presses.Add(new(lane, run.HitTime(i) + lateSeconds));
            if (run.IsOppositeHit(i)) presses.Add(new(MoonCollectEnemyVisual.Opposite(lane), run.HitTime(i) + lateSeconds));
            if (run.IsDoubleHit(i)) presses.Add(new(lane, run.FollowupTime(i) + lateSeconds));
        }
        presses.Sort((a, b) => a.time.CompareTo(b.time));
        return presses;
    }

    /// <summary>Each press is told in the step after it was made, as a window does it.</summary>
    public static void Play(MoonCollectRhythmRun run, double attackSeconds, double lateSeconds, double stepSeconds)
    {
        var timeline = new MoonCollectAttackTimeline(run, attackSeconds);
        List<MoonCollectAttackTimeline.Press> presses = PressesFor(run, lateSeconds);
        int next = 0;
        for (double time = -1; !run.Finished; time += stepSeconds)
        {
            for (; next < presses.Count && presses[next].time <= time; next++) timeline.Enqueue(presses[next].direction, presses[next].time);
            timeline.Update(time);
        }
    }
}
