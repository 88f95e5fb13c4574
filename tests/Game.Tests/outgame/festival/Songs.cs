using Engine;

/// <summary>Small charts with two beats a second.</summary>
static class Songs
{
    public const double Good = 0.18,
        Perfect = 0.08;

    static readonly SoundClip _silence = SoundClip.FromSamples("silence", new float[8000 * 40], rate: 8000);

    public static MoonCollectRhythmChart Chart(params string[] notes) =>
        new()
        {
            song = _silence,
            beatTimes = [.. Enumerable.Range(0, 80).Select(beat => beat / 2f)],
            notes = Array.ConvertAll(notes, MoonCollectNote.Parse),
        };

    /// <summary>Foes that need two strikes where the chart says so, as from the third level on.</summary>
    /// <param name="pair">The note that brings a pair of foes; null for none.</param>
    public static MoonCollectRhythmChart WithRoles(this MoonCollectRhythmChart chart, int? pair = null)
    {
        chart.authoredEnemyRoles = true;
        if (pair is { } note)
            chart.notes[note].oppositeHit = true;
        return chart;
    }

    public static MoonCollectRhythmRun Run(
        this MoonCollectRhythmChart chart,
        int halfHearts = 6,
        bool recoveryHeart = false,
        bool practice = false,
        double goodSeconds = Good
    ) => new(chart, halfHearts, goodSeconds, Perfect, recoveryHeart, practice, difficultyLevel: 3);
}
