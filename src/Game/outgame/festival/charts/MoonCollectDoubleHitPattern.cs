/// <summary>
/// Decides which foes of a song need two strikes. After the first one they stay beside the hero and wait for the
/// second.
/// </summary>
public static class MoonCollectDoubleHitPattern
{
    public const float FollowupBeats = 0.5f;

    /// <summary>None of them comes before a quarter of the song is over, or half a minute if that is less.</summary>
    const double LatestStartSeconds = 30,
        StartPart = 0.25;
    internal const int FirstLevel = 3;

    /// <summary>Tells for each note of the chart whether its foe needs two strikes.</summary>
    /// <param name="recoveryNote">The note that is a heart, or -1.</param>
    public static bool[] Build(MoonCollectRhythmChart chart, int level, int recoveryNote)
    {
        if (level < FirstLevel)
            return new bool[chart.notes.Length];
        return chart.authoredEnemyRoles
            ? [.. chart.notes.Select((note, i) => note.doubleHit && i != recoveryNote)]
            : Choose(chart, level, recoveryNote);
    }

    public static float RemainingCells(MoonCollectRhythmChart chart, bool doubleHit, int note, float beat) =>
        doubleHit && beat >= chart.notes[note].hitBeat
            ? Math.Clamp(chart.FollowupBeat(note) + 1 - beat, 0, 1)
            : chart.RemainingCells(note, beat);

    /// <summary>Whether these two foes never come within a cell of each other on the same lane.</summary>
    /// <param name="selected">For each note, whether its foe needs two strikes.</param>
    public static bool HasSafeLaneSpacing(MoonCollectRhythmChart chart, bool[] selected, int first, int second) =>
        HasSafeLaneSpacing(chart, (first, selected[first]), (second, selected[second]));

    internal static bool HasSafeLaneSpacing(
        MoonCollectRhythmChart chart,
        (int Note, bool NeedsTwo) first,
        (int Note, bool NeedsTwo) second
    )
    {
        MoonCollectNote[] notes = chart.notes;
        if (first.Note == second.Note || notes[first.Note].direction != notes[second.Note].direction)
            return true;
        ((int Note, bool NeedsTwo) early, (int Note, bool NeedsTwo) late) =
            first.Note < second.Note ? (first, second) : (second, first);
        float earlyEnd = LastBeat(early),
            lateEnd = LastBeat(late);
        float start = Math.Max(chart.SpawnBeat(early.Note), chart.SpawnBeat(late.Note)),
            end = Math.Min(earlyEnd, lateEnd) + 1;
        // Between these moments both foes move evenly, so their distance can't be smaller than at one of them.
        return start >= end
            || IsApart(start)
                && IsApart(end)
                && IsApart(notes[early.Note].hitBeat)
                && IsApart(notes[late.Note].hitBeat)
                && IsApart(earlyEnd)
                && IsApart(lateEnd);

        float LastBeat((int Note, bool NeedsTwo) foe) =>
            foe.NeedsTwo ? chart.FollowupBeat(foe.Note) : notes[foe.Note].hitBeat;

        bool IsApart(float beat)
        {
            beat = Math.Clamp(beat, start, end);
            return RemainingCells(chart, late.NeedsTwo, late.Note, beat)
                    - RemainingCells(chart, early.NeedsTwo, early.Note, beat)
                >= MoonCollectRhythmChart.SafeCells;
        }
    }

    /// <summary>
    /// Goes through the song and takes each foe that has room to wait, with a pause after it that is shorter on higher
    /// levels.
    /// </summary>
    static bool[] Choose(MoonCollectRhythmChart chart, int level, int recoveryNote)
    {
        MoonCollectNote[] notes = chart.notes;
        var chosen = new bool[notes.Length];
        double length = chart.song!.Seconds, // Each play checks its chart first.
            earliest = Math.Min(LatestStartSeconds, length * StartPart),
            pause = level switch
            {
                3 => 12,
                4 => 8,
                _ => 5,
            };
        for (int i = 0; i < notes.Length; i++)
        {
            double spawn = chart.TimeAtBeat(chart.SpawnBeat(i)),
                gone = chart.TimeAtBeat(notes[i].hitBeat + MoonCollectRhythmChart.BeatsToLeave);
            if (i == recoveryNote || notes[i].fastApproach || spawn < earliest || gone >= length)
                continue;
            // Chosen first: the check has to see this foe as one that waits.
            chosen[i] = true;
            if (IsSafe(chart, chosen, i))
                earliest = spawn + pause;
            else
                chosen[i] = false;
        }
        return chosen;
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
