using System.Collections.Immutable;

/// <summary>
/// What a note of a song brings, and whatever is different for that: its strikes, its look, and the words for it. All
/// rules about striking it follow from its strikes. A kind that moves in its own way is drawn by <see cref="SongFoe"/>.
/// </summary>
abstract class NoteKind
{
    /// <summary>Only <see cref="SongRoles"/> asks, which has chosen the hearts and the skeletons.</summary>
    public static NoteKind Of(MoonCollectNote note, bool isHeart, bool isSkeleton) =>
        isHeart ? new HeartNote()
        : isSkeleton ? new SkeletonNote()
        : note.oppositeHit ? new PairNote()
        : note.fastApproach ? new FastNote()
        : new PlainNote();

    /// <summary>
    /// The strikes that it needs, the earliest first. Those on the same beat have to be made together. For one on a
    /// later beat, the foe waits beside the hero.
    /// </summary>
    public virtual ImmutableArray<SongStrike> StrikesOf(MoonCollectRhythmChart chart, int note) =>
        [new(chart.notes[note].direction, chart.notes[note].hitBeat)];

    /// <summary>How the foe looks. Null if the settings have no look for it.</summary>
    /// <param name="roster">The looks of all foes, the plain one first.</param>
    public abstract MoonCollectEnemyVisual? LookOf(
        MoonCollectSettings settings,
        MoonCollectEnemyVisual[] roster,
        MoonCollectRhythmRun run,
        int note
    );

    /// <summary>The words below the judgement of a good strike. Null for those about its moment.</summary>
    public virtual string? Praise => null;
}
