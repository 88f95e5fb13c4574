/// <summary>A song of the festival with its charts.</summary>
public sealed class MoonCollectSongCharts
{
    internal const float UsualPlaySeconds = 90;

    /// <summary>The name of the song in saves and on the server, so it never changes.</summary>
    public required string songId;
    public required string title;

    /// <summary>The place whose floor the lanes show.</summary>
    public StageType theme;

    /// <summary>
    /// Clearing this stage opens the song. <see cref="chapterNumber"/> is what players read; the stages count from 0.
    /// </summary>
    public string chapterId = "";
    public int chapterNumber,
        stageIndex;

    /// <summary>The second at which a play ends; 0 for the usual length.</summary>
    public float playbackEndSeconds;

    /// <summary>The second of the song at which its preview begins.</summary>
    public float previewStartSeconds;
    public MoonCollectDifficulty[] difficulties = [];

    public float PlaybackDuration =>
        Math.Min(
            (float)difficulties[0].chart!.song!.Seconds, // The settings are refused without them.
            playbackEndSeconds > 0
                ? Math.Min(playbackEndSeconds, MoonCollectRhythmChart.LongestPlaySeconds)
                : UsualPlaySeconds
        );
}
