/// <summary>A foe that falls at one strike.</summary>
sealed class PlainNote : NoteKind
{
    /// <summary>The looks take turns. The turn of one that is for another kind goes to the plain one.</summary>
    public override MoonCollectEnemyVisual LookOf(
        MoonCollectSettings settings,
        MoonCollectEnemyVisual[] roster,
        MoonCollectRhythmRun run,
        int note
    ) =>
        MoonCollectEnemyVisual.SelectForSpawn(roster, note, run.SpawnTime(note))
            is { oppositeHit: false, fastApproachOnly: false } look
            ? look
            : roster[0];
}
