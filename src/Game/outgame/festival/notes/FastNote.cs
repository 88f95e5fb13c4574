/// <summary>A foe that comes with two cells a beat.</summary>
sealed class FastNote : NoteKind
{
    public override MoonCollectEnemyVisual? LookOf(
        MoonCollectSettings settings,
        MoonCollectEnemyVisual[] roster,
        MoonCollectRhythmRun run,
        int note
    ) => Array.Find(roster, static look => look.fastApproachOnly);
}
