/// <summary>A song of the festival with its charts.</summary>
public sealed class MoonCollectSongCharts
{
    internal const float UsualPlaySeconds = 90;

    /// <summary>Known to saves and to the server, so it never changes.</summary>
    public required string songId;
    public required string title;

    /// <summary>How the lanes look.</summary>
    public StageType theme;

    /// <summary>The stage that opens it. The number is for players, the index begins with 0.</summary>
    public string chapterId = "";
    public int chapterNumber,
        stageIndex;

    /// <summary>0 is not said.</summary>
    public float playbackEndSeconds;

    /// <summary>Where one begins to listen before choosing it.</summary>
    public float previewStartSeconds;
    public MoonCollectDifficulty[] difficulties = [];

    public float PlaybackDuration =>
        Math.Min(
            (float)(difficulties[0].chart?.song?.Seconds ?? 0),
            playbackEndSeconds > 0
                ? Math.Min(playbackEndSeconds, MoonCollectRhythmChart.LongestPlaySeconds)
                : UsualPlaySeconds
        );
}
