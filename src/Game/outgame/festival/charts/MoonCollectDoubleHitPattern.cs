/// <summary>Which foes need two strikes. They wait beside the hero for the second one.</summary>
public static class MoonCollectDoubleHitPattern
{
    public const float FollowupBeats = 0.5f;
    const double LatestStartSeconds = 30,
        StartPart = 0.25;
    internal const int FirstLevel = 3;

    /// <param name="recoveryNote">The heart, or -1.</param>
    public static bool[] Build(MoonCollectRhythmChart chart, int level, int recoveryNote)
    {
        MoonCollectNote[] notes = chart.notes;
        var chosen = new bool[notes.Length];
        if (level < FirstLevel)
            return chosen;
        if (chart.authoredEnemyRoles)
        {
            for (int i = 0; i < notes.Length; i++)
                chosen[i] = notes[i].doubleHit && i != recoveryNote;
            return chosen;
        }
        double length = chart.song?.Seconds ?? 0,
            earliest = Math.Min(LatestStartSeconds, length * StartPart),
            pause = level switch
            {
                3 => 12,
                4 => 8,
                _ => 5,
            };
        for (int i = 0; i < notes.Length; i++)
        {
            double spawn = chart.TimeAtBeat(chart.SpawnBeat(i));
            if (i == recoveryNote || notes[i].fastApproach || spawn < earliest)
                continue;
            chosen[i] = true;
            double gone = chart.TimeAtBeat(notes[i].hitBeat + MoonCollectRhythmChart.BeatsToLeave);
            chosen[i] = gone < length && IsSafe(chart, chosen, i);
            if (chosen[i])
                earliest = spawn + pause;
        }
        return chosen;
    }

    public static float RemainingCells(MoonCollectRhythmChart chart, bool doubleHit, int note, float beat) =>
        doubleHit && beat >= chart.notes[note].hitBeat
            ? Math.Clamp(chart.FollowupBeat(note) + 1 - beat, 0, 1)
            : chart.RemainingCells(note, beat);

    /// <summary>
    /// Like <see cref="MoonCollectRhythmChart.HasSafeLaneSpacing"/>, but a foe that needs two strikes stays on its lane
    /// until the second one.
    /// </summary>
    public static bool HasSafeLaneSpacing(MoonCollectRhythmChart chart, bool[] selected, int first, int second)
    {
        MoonCollectNote[] notes = chart.notes;
        if (first == second || notes[first].direction != notes[second].direction)
            return true;
        int early = Math.Min(first, second);
        int late = Math.Max(first, second);
        float earlyEnd = LastBeat(early),
            lateEnd = LastBeat(late);
        float start = Math.Max(chart.SpawnBeat(early), chart.SpawnBeat(late)),
            end = Math.Min(earlyEnd, lateEnd) + 1;
        return start >= end
            || IsApart(start)
                && IsApart(end)
                && IsApart(notes[early].hitBeat)
                && IsApart(notes[late].hitBeat)
                && IsApart(earlyEnd)
                && IsApart(lateEnd);

        float LastBeat(int note) => selected[note] ? chart.FollowupBeat(note) : notes[note].hitBeat;

        bool IsApart(float beat)
        {
            beat = Math.Clamp(beat, start, end);
            return RemainingCells(chart, selected[late], late, beat)
                    - RemainingCells(chart, selected[early], early, beat)
                >= MoonCollectRhythmChart.SafeCells;
        }
    }

    /// <summary>Compares the foe with all notes, since a foe that waits can be in the way of any of them.</summary>
    static bool IsSafe(MoonCollectRhythmChart chart, bool[] chosen, int candidate)
    {
        for (int other = 0; other < chosen.Length; other++)
            if (!HasSafeLaneSpacing(chart, chosen, candidate, other))
                return false;
        return true;
    }
}
