using Audio.BGM;
using Engine;

/// <summary>All that designers decide about the songs of the festival.</summary>
[Folder("festival")]
public sealed class MoonCollectSettings : ContentRecord, IChecked
{
    public Template? mapPrefab,
        hudPrefab,
        killSlashPrefab;

    /// <summary>The effect around the hero when a heart has reached him.</summary>
    public Template? healAnimation;

    /// <summary>
    /// Flashes around the cell of a blow, whose key shines too: those of the upper, right, lower and left lane.
    /// </summary>
    public Picture? hitFrame;
    public Picture[] struckKeys = [];

    /// <summary>Stands over a skeleton, once for each blow that it still takes.</summary>
    public Picture? hitPip;
    public Color beatFloorColor = new(0.2f, 0.65f, 1, 0.15f);
    public Template? playerPrefab;
    public StageType defaultTheme = StageType.Prison;

    /// <summary>If there are songs, the charts below don't count.</summary>
    public MoonCollectSongCharts[] songs = [];

    /// <summary>The lanes look like the place of the song.</summary>
    public bool useSongTheme;

    // Nothing reads these two.
    public string festivalRevision = "";
    public Template? battleCameraPrefab;

    /// <summary>The chart of the first level.</summary>
    public MoonCollectRhythmChart? chart;

    /// <summary>The plain foe, which also stands in where another doesn't fit.</summary>
    public Template? enemyPrefab;

    // Clips of the hero and of the plain foe.
    public string attackFront = "",
        attackBack = "",
        attackSide = "",
        idleFront = "",
        idleBack = "",
        idleSide = "";
    public string enemyJump = "",
        enemyDeath = "";

    /// <summary>Has to be there, but is never shown: foes of a song don't stand still.</summary>
    public string enemyIdle = "";
    public Picture? heartFull,
        heartHalf,
        heartEmpty,
        targetIcon,
        recoveryTargetIcon;
    public int hearts = 3;
    public ConsumableItem? recoveryItem;

    /// <summary>How far from its moment a blow may be, to either side.</summary>
    public float goodWindowSeconds = 0.18f,
        perfectWindowSeconds = 0.08f;
    public float attackDurationSeconds = 0.42f;
    public MoonCollectDifficulty[] higherDifficulties = [];
    public BgmCatalogAsset? bgmCatalog;
    public MoonCollectThemeCharts[] themeCharts = [];
    public SoundClip? attackSound,
        enemyDeathSound;
    public float attackSoundVolume = 0.65f,
        deathSoundVolume = 0.7f,
        metronomeVolume = 0.7f,
        landingCueVolume = 0.7f,
        judgementCueVolume = 0.45f;
    public MoonCollectEnemyVisual[] additionalEnemies = [];
    public MoonCollectSkeletonVisual? skeleton;

    public bool HasSongCatalog => songs.Length > 0;

    /// <summary>The looks of all foes, the plain one first.</summary>
    public MoonCollectEnemyVisual[] GetEnemyRoster()
    {
        MoonCollectEnemyVisual[] roster = [PlainLook, .. additionalEnemies];
        foreach (MoonCollectEnemyVisual look in roster)
            look.ValidateOrThrow();
        return roster;
    }

    public MoonCollectDifficulty GetSongDifficulty(int songIndex, int level)
    {
        if ((uint)songIndex >= (uint)songs.Length || level is < 1 or > MoonCollectDifficulty.MaxLevel)
            throw new ArgumentOutOfRangeException(null, "달모으기 곡/난이도 선택 범위 오류");
        MoonCollectSongCharts song = songs[songIndex];
        MoonCollectDifficulty? found = Array.Find(song.difficulties, difficulty => difficulty.level == level);
        return found?.chart?.song is not null && !string.IsNullOrWhiteSpace(song.songId)
            ? found
            : throw new InvalidOperationException($"{song.title}: 난이도 {level} 채보 연결 누락");
    }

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

    /// <summary>The settings of a level, with the chart to the battle music of a place.</summary>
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

    /// <summary>One play of a song. It has its own chart, with its own pairs.</summary>
    public MoonCollectRhythmRun CreateRun(int songIndex, int level, bool practice = false) =>
        CreateRun(GetSongDifficulty(songIndex, level), songs[songIndex].PlaybackDuration, practice);

    public MoonCollectRhythmRun CreateRun(MoonCollectDifficulty difficulty, float seconds, bool practice)
    {
        MoonCollectRhythmChart play = difficulty.chart!.CreateShortVersion(seconds); // Every caller has looked for it.
        MoonCollectEnemyVisual.ConfigureOppositeHits(play, GetEnemyRoster(), difficulty.level);
        return new(
            play,
            hearts * 2,
            goodWindowSeconds,
            perfectWindowSeconds,
            recoveryHeart: true,
            practice,
            difficulty.level
        );
    }

    public SoundClip? GetThemeSong(StageType theme) =>
        bgmCatalog is null
            ? chart?.song
            : bgmCatalog
                .GetEntry(theme == StageType.Camp ? BgmState.Camp : BgmState.StageCombat, new(RoomType.Empty, theme))
                .clip;

    public void Check(ContentCheck check)
    {
        check.That(hearts > 0, hearts);
        check.That(perfectWindowSeconds >= 0 && perfectWindowSeconds <= goodWindowSeconds, perfectWindowSeconds);
        for (int i = 0; i < songs.Length; i++)
        for (int level = 1; level <= MoonCollectDifficulty.MaxLevel; level++)
            try
            {
                GetSongDifficulty(i, level);
            }
            catch (InvalidOperationException problem)
            {
                check.Mistake(problem.Message, nameof(songs), i);
            }
        // The closed window to the festival tells players that the first stage opens it.
        if (HasSongCatalog)
            check.That(
                songs[0].stageIndex == 0,
                songs[0].stageIndex,
                "the first song to open with the first stage",
                nameof(songs)
            );
        // Each other look is a part of the content and checks itself.
        try
        {
            PlainLook.ValidateOrThrow();
        }
        catch (InvalidOperationException problem)
        {
            check.Mistake(problem.Message, nameof(enemyPrefab));
        }
    }

    MoonCollectEnemyVisual PlainLook =>
        new()
        {
            prefab = enemyPrefab,
            approach = enemyJump,
            death = enemyDeath,
            deathSound = enemyDeathSound,
        };
}
