using System.Collections.Immutable;

/// <summary>Two foes that come from both sides at once, and have to be struck together.</summary>
sealed class PairNote : NoteKind
{
    public override ImmutableArray<SongStrike> StrikesOf(MoonCollectRhythmChart chart, int note) =>
        [
            .. base.StrikesOf(chart, note),
            new(MoonCollectEnemyVisual.Opposite(chart.notes[note].direction), chart.notes[note].hitBeat),
        ];

    public override MoonCollectEnemyVisual? LookOf(
        MoonCollectSettings settings,
        MoonCollectEnemyVisual[] roster,
        MoonCollectRhythmRun run,
        int note
    ) => Array.Find(roster, static look => look.oppositeHit);
}
