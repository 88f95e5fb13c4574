using Engine;

/// <summary>All that designers decide about the songs of the festival.</summary>
[Folder("festival")]
public sealed partial class MoonCollectSettings : ContentRecord, IChecked
{
    public Template? mapPrefab,
        hudPrefab,
        killSlashPrefab;

    /// <summary>The effect around the hero when a heart has reached him.</summary>
    public Template? healAnimation;

    /// <summary>Flashes around the cell that was struck.</summary>
    public Picture? hitFrame;

    /// <summary>
    /// The shining picture of the key that is drawn on that cell, for the upper, the right, the lower and the left
    /// lane.
    /// </summary>
    public Picture[] struckKeys = [];

    /// <summary>Hangs over a skeleton, once for each strike that it still needs.</summary>
    public Picture? hitPip;
    public Color beatFloorColor = new(0.2f, 0.65f, 1, 0.15f);
    public Template? playerPrefab;
    public StageType defaultTheme = StageType.Prison;

    /// <summary>The songs to choose from.</summary>
    public MoonCollectSongCharts[] songs = [];

    /// <summary>Whether the lanes have the floor of each song's own place.</summary>
    public bool useSongTheme;

    /// <summary>The plain foe. It also takes the turn of foes that don't fit a note.</summary>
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

    /// <summary>Must be set, though it is never shown: foes of a song don't stand still.</summary>
    public string enemyIdle = "";
    public Picture? heartFull,
        heartHalf,
        heartEmpty,
        targetIcon,
        recoveryTargetIcon;
    public int hearts = 3;
    public ConsumableItem? recoveryItem;

    /// <summary>How many seconds too early or too late a strike may be to count as good or perfect.</summary>
    public float goodWindowSeconds = 0.18f,
        perfectWindowSeconds = 0.08f;
    public float attackDurationSeconds = 0.42f;
    public SoundClip? attackSound,
        enemyDeathSound;
    public float attackSoundVolume = 0.65f,
        deathSoundVolume = 0.7f,
        metronomeVolume = 0.7f,
        landingCueVolume = 0.7f,
        judgementCueVolume = 0.45f;
    public MoonCollectEnemyVisual[] additionalEnemies = [];
    public MoonCollectSkeletonVisual? skeleton;

    /// <summary>All clips that the hero needs, each with the field that names it.</summary>
    public (string Clip, string Field)[] HeroClips =>
        [
            (attackFront, nameof(attackFront)),
            (attackBack, nameof(attackBack)),
            (attackSide, nameof(attackSide)),
            (idleFront, nameof(idleFront)),
            (idleBack, nameof(idleBack)),
            (idleSide, nameof(idleSide)),
        ];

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

    /// <summary>
    /// Begins the rules for one play of a song, on a chart of its own in which the pairs are chosen anew.
    /// </summary>
    public MoonCollectRhythmRun CreateRun(int songIndex, int level, bool practice = false) =>
        CreateRun(GetSongDifficulty(songIndex, level), songs[songIndex].PlaybackDuration, practice);

    public MoonCollectRhythmRun CreateRun(MoonCollectDifficulty difficulty, float seconds, bool practice)
    {
        // Every caller has made sure that there is a chart.
        MoonCollectRhythmChart play = difficulty.chart!.CreateShortVersion(seconds);
        var roles = new SongRoles(play, difficulty.level, hasHearts: true, GetEnemyRoster());
        return new(roles, hearts * 2, goodWindowSeconds, perfectWindowSeconds, practice);
    }

    public void Check(ContentCheck check)
    {
        check.That(hearts > 0, hearts);
        check.That(
            struckKeys.Length == 4,
            struckKeys.Length,
            "one picture for each of the four lanes",
            nameof(struckKeys)
        );
        check.That(perfectWindowSeconds >= 0 && perfectWindowSeconds <= goodWindowSeconds, perfectWindowSeconds);
        for (int i = 0; i < songs.Length; i++)
        for (int level = 1; level <= MoonCollectDifficulty.MaxLevel; level++)
            try
            {
                GetSongDifficulty(i, level);
            }
            catch (InvalidOperationException)
            {
                check.Mistake($"The song needs an id, and a chart with music for level {level}.", nameof(songs), i);
            }
        // While the festival is locked, players read that the first stage unlocks it.
        if (HasSongCatalog)
            check.That(
                songs[0].stageIndex == 0,
                songs[0].stageIndex,
                "the first song to open with the first stage",
                nameof(songs)
            );
        // The other looks are records of their own and check themselves.
        try
        {
            PlainLook.ValidateOrThrow();
        }
        catch (InvalidOperationException)
        {
            check.Mistake(MoonCollectEnemyVisual.Mistake, nameof(enemyPrefab));
        }
        Sprite? hero = playerPrefab?.Get<Sprite>();
        foreach ((string clip, string field) in HeroClips)
            check.That(
                hero is not null && MoonCollectEnemyVisual.HasClip(hero, clip),
                clip,
                "a clip of the hero in " + nameof(playerPrefab),
                field
            );
        check.That(enemyIdle != "", enemyIdle);
        // A skeleton that is there checks itself.
        if (HasSongCatalog && skeleton is null)
            check.Mistake("The songs need a skeleton.", nameof(skeleton));
        if (attackSound is null)
            check.Mistake("The hero's blows need a sound.", nameof(attackSound));
        if (recoveryItem?.itemIcon is null)
            check.Mistake("The hearts of a song need an item with an icon.", nameof(recoveryItem));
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
