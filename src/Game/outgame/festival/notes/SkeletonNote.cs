using System.Collections.Immutable;

/// <summary>The first strike breaks its guard. It waits beside the hero for the second.</summary>
sealed class SkeletonNote : NoteKind
{
    public override string Praise => "festival.call.double";

    public override ImmutableArray<SongStrike> StrikesOf(MoonCollectRhythmChart chart, int note) =>
        [.. base.StrikesOf(chart, note), new(chart.notes[note].direction, chart.FollowupBeat(note))];

    public override MoonCollectEnemyVisual? LookOf(
        MoonCollectSettings settings,
        MoonCollectEnemyVisual[] roster,
        MoonCollectRhythmRun run,
        int note
    ) => settings.skeleton?.visual;
}
