/// <summary>
/// Chooses what each note of a play is. First come the hearts, then the skeletons, then the pairs, since none may take
/// what is taken already. All others are foes that fall at one strike.
/// </summary>
sealed class SongRoles
{
    const int FirstPairLevel = 3;

    readonly MoonCollectRhythmChart _chart;
    readonly bool[] _skeletons;
    readonly NoteKind[] _kinds;

    /// <param name="chart">The play's own chart, which is valid. The pairs are noted in it.</param>
    /// <param name="roster">
    /// The looks of all foes, of which some are for pairs. Null if the pairs that the chart already has stay.
    /// </param>
    public SongRoles(MoonCollectRhythmChart chart, int level, bool hasHearts, MoonCollectEnemyVisual[]? roster)
    {
        _chart = chart;
        if (roster is not null)
            for (int i = 0; i < chart.notes.Length; i++)
                chart.notes[i].oppositeHit = false;
        Hearts = hasHearts ? FindHearts(chart) : [];
        _skeletons = MoonCollectDoubleHitPattern.Build(chart, level, Hearts is [int first, ..] ? first : -1);
        if (roster is not null && level >= FirstPairLevel)
            ChoosePairs(roster);
        _kinds = [.. chart.notes.Select((note, i) => NoteKind.Of(note, Hearts.Contains(i), _skeletons[i]))];
    }

    public MoonCollectRhythmChart Chart => _chart;

    /// <summary>The notes that are hearts, in ascending order.</summary>
    public int[] Hearts { get; }

    public NoteKind this[int note] => _kinds[note];

    /// <summary>
    /// Chooses the notes that are hearts: the plain ones nearest to a third and two thirds of the song.
    /// </summary>
    public static int[] FindHearts(MoonCollectRhythmChart chart)
    {
        var found = new List<int>(2);
        for (int third = 1; third <= 2; third++)
        {
            double wanted = chart.PlaybackDuration * third / 3,
                nearest = double.MaxValue;
            int? best = null;
            for (int i = 0; i < chart.notes.Length; i++)
            {
                MoonCollectNote note = chart.notes[i];
                double away = Math.Abs(chart.TimeAtBeat(note.hitBeat) - wanted);
                if (!note.IsPlain || found.Contains(i) || away >= nearest)
                    continue;
                best = i;
                nearest = away;
            }
            if (best is { } heart)
                found.Add(heart);
        }
        found.Sort();
        return [.. found];
    }

    /// <summary>Makes pairs of some foes, wherever the opposite lane is free for the second one.</summary>
    void ChoosePairs(MoonCollectEnemyVisual[] roster)
    {
        MoonCollectNote[] notes = _chart.notes;
        for (int i = 0; i < notes.Length; i++)
            if (
                !Hearts.Contains(i)
                && !_skeletons[i]
                && !notes[i].fastApproach
                && roster[i % roster.Length].oppositeHit
            )
                notes[i].oppositeHit = FitsBothLanes(i);
        ThinOut(notes);
    }

    /// <summary>
    /// Whether the foe could also come from the opposite side. Other pairs are compared only on their own lane: on the
    /// opposite one, their second foe meets this one in just the same way.
    /// </summary>
    bool FitsBothLanes(int note)
    {
        MoonCollectNote[] notes = _chart.notes;
        MoonCollectDirection own = notes[note].direction;
        double hit = _chart.TimeAtBeat(notes[note].hitBeat);
        // Put on the opposite lane for as long as the check lasts.
        notes[note].direction = MoonCollectEnemyVisual.Opposite(own);
        try
        {
            for (int other = 0; other < notes.Length; other++)
            {
                if (other == note)
                    continue;
                bool isTooClose =
                    IsAtSameTime(notes[other].hitBeat) || _skeletons[other] && IsAtSameTime(_chart.FollowupBeat(other));
                if (isTooClose || !MoonCollectDoubleHitPattern.HasSafeLaneSpacing(_chart, _skeletons, note, other))
                    return false;
            }
            return true;
        }
        finally
        {
            notes[note].direction = own;
        }

        bool IsAtSameTime(float beat) =>
            Math.Abs(hit - _chart.TimeAtBeat(beat)) < MoonCollectRhythmChart.LeastGapSeconds;
    }

    /// <summary>Keeps seven of ten pairs, spread evenly over the song.</summary>
    static void ThinOut(MoonCollectNote[] notes)
    {
        int all = notes.Count(note => note.oppositeHit),
            keep = (all * 7 + 5) / 10;
        for (int i = 0, at = 0; i < notes.Length; i++)
        {
            if (!notes[i].oppositeHit)
                continue;
            notes[i].oppositeHit = (at + 1) * keep / all > at * keep / all;
            at++;
        }
    }
}
