/// <content>Names that others use, and the game itself doesn't.</content>
public sealed partial class MoonCollectRhythmRun
{
    /// <summary>The notes of a chart that are hearts.</summary>
    public static int[] FindRecoveryNotes(MoonCollectRhythmChart chart) => SongRoles.FindHearts(chart);

    /// <summary>The first of them; -1 for none.</summary>
    public static int FindRecoveryNote(MoonCollectRhythmChart chart) =>
        FindRecoveryNotes(chart) is [int first, ..] ? first : -1;
}
