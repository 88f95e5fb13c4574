using Audio.BGM;
using Engine;

/// <content>
/// What others use, and the game's own content doesn't: settings without songs. Then the battle music of each place is
/// played, by charts of its own.
/// </content>
public sealed partial class MoonCollectSettings
{
    // Nothing reads these two.
    public string festivalRevision = "";
    public Template? battleCameraPrefab;

    /// <summary>The chart of the first level where there are no songs.</summary>
    public MoonCollectRhythmChart? chart;
    public MoonCollectDifficulty[] higherDifficulties = [];
    public BgmCatalogAsset? bgmCatalog;
    public MoonCollectThemeCharts[] themeCharts = [];

    public bool HasSongCatalog => songs.Length > 0;

    /// <summary>The settings of a song's level, or of that place's music where there are no songs.</summary>
    public MoonCollectDifficulty GetDifficulty(int song, StageType theme, int level) =>
        HasSongCatalog ? GetSongDifficulty(song, level) : GetDifficulty(theme, level);

    /// <summary>How long a song is played.</summary>
    public float SecondsOf(int song) =>
        HasSongCatalog ? songs[song].PlaybackDuration : MoonCollectSongCharts.UsualPlaySeconds;

    public MoonCollectDifficulty GetDifficulty(int level)
    {
        if (HasSongCatalog)
            return GetSongDifficulty(0, level);
        if (level == 1)
            return new()
            {
                level = 1,
                title = "입문",
                chart = chart,
                attackDurationSeconds = attackDurationSeconds,
            };
        return Array.Find(higherDifficulties, difficulty => difficulty.level == level)
            ?? throw new InvalidOperationException(
                $"달모으기 난이도 {level} 설정이 없습니다. Connect Difficulty Tests를 실행하세요."
            );
    }

    /// <summary>The settings of a level, with the chart for the battle music of that place.</summary>
    public MoonCollectDifficulty GetDifficulty(StageType theme, int level)
    {
        MoonCollectDifficulty plain = GetDifficulty(level);
        if (HasSongCatalog || bgmCatalog is null)
            return plain;
        SoundClip? song = GetThemeSong(theme);
        if (theme == StageType.Prison && song == plain.chart?.song)
            return plain;
        MoonCollectRhythmChart? own = Array.Find(themeCharts, charts => charts.theme == theme)
            is { charts: { Length: MoonCollectDifficulty.MaxLevel } charts }
            ? charts[level - 1]
            : null;
        if (song is null || own is null || own.song != song)
            throw new InvalidOperationException(
                $"{theme} BGM과 맞는 난이도 {level} 채보가 필요합니다. Connect Theme Rhythms를 실행하세요."
            );
        return new()
        {
            level = level,
            title = plain.title,
            chart = own,
            attackDurationSeconds = plain.attackDurationSeconds,
        };
    }

    public SoundClip? GetThemeSong(StageType theme) =>
        bgmCatalog is null
            ? chart?.song
            : bgmCatalog
                .GetEntry(theme == StageType.Camp ? BgmState.Camp : BgmState.StageCombat, new(RoomType.Empty, theme))
                .clip;
}
