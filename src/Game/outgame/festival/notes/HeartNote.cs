/// <summary>A heart, which heals the hero if he lets it come.</summary>
sealed class HeartNote : NoteKind
{
    /// <summary>It is no foe: <see cref="MoonCollectSettings.recoveryItem"/> shows it.</summary>
    public override MoonCollectEnemyVisual? LookOf(
        MoonCollectSettings settings,
        MoonCollectEnemyVisual[] roster,
        MoonCollectRhythmRun run,
        int note
    ) => null;
}
