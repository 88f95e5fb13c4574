/*
 * Covers where the festival's difficulties, charts and music come from, and which faulty settings
 * are refused. With songs configured, the levels come from them; without songs, a single chart,
 * the music catalogue and the charts of each place are consulted. These cases build settings in
 * code from silent clips, while the last tests plant a JSON file in a content folder and look for
 * the reader's mistakes by line and text. ValidateOrThrow guards a difficulty object, the reader
 * guards written content.
 */
using Audio.BGM;
using Engine;
using Xunit;

public sealed class MoonCollectSettingsTests
{
    [Fact]
    public void Levels_come_from_the_songs_where_there_are_any()
    {
        using var driver = GameDriver.Start();
        MoonCollectSettings settings = MoonFesModeManager.RequireInstance().Settings;
        int last = settings.songs.Length - 1;
        // Where there are songs every place has the levels of the first one.
        Assert.Equal(LevelOf(0, 3), settings.GetDifficulty(StageType.Gate, 3));
        Assert.Equal(LevelOf(last, 5), settings.GetSongDifficulty(last, 5));
        // Levels run from 1 to 5 and songs from 0 to last; each pair steps just outside one of
        // these bounds.
        foreach ((int song, int level) in new[] { (0, 6), (0, 0), (last + 1, 1), (-1, 1) })
            Assert.Throws<ArgumentOutOfRangeException>(() => settings.GetSongDifficulty(song, level));
        Assert.Equal(settings.additionalEnemies.Length + 1, settings.GetEnemyRoster().Length);

        // Looks a level up by its number, not its position, and fails if a song has it twice or
        // not at all.
        MoonCollectDifficulty LevelOf(int song, int level) =>
            settings.songs[song].difficulties.Single(difficulty => difficulty.level == level);
    }

    [Theory]
    [InlineData(40, 0, 40)]
    [InlineData(200, 0, 90)]
    [InlineData(200, 72, 72)]
    [InlineData(200, 150, 120)]
    public void A_song_is_played_until_its_end_is_said_and_never_too_long(int seconds, float end, float played)
    {
        // An end of 0 means none is given: a 200 s clip then stops at 90 s, while one of 40 s
        // plays out. A given end of 72 s is kept, but one of 150 s is cut to 120 s.
        MoonCollectRhythmChart chart = Songs.Chart("8 Up");
        chart.song = SoundClip.FromSamples("song", new float[8000 * seconds], rate: 8000);
        var song = new MoonCollectSongCharts
        {
            songId = "song",
            title = "Song",
            playbackEndSeconds = end,
            difficulties = [new() { chart = chart }],
        };
        Assert.Equal(played, song.PlaybackDuration, 0.1f);
    }

    [Fact]
    public void Without_songs_the_battle_music_of_a_place_needs_its_own_charts()
    {
        SoundClip prison = Clip("prison"),
            camp = Clip("camp");
        MoonCollectRhythmChart plain = ChartOf(prison),
            own = ChartOf(camp);
        // With neither songs nor a catalogue, the single chart serves as level 1 everywhere, and
        // its clip is the music even of the camp.
        var settings = new MoonCollectSettings { chart = plain };
        Assert.Equal("입문", settings.GetDifficulty(1).title);
        Assert.Equal(plain, settings.GetDifficulty(StageType.Camp, 1).chart);
        Assert.Equal(prison, settings.GetThemeSong(StageType.Camp));
        Assert.Contains(
            "난이도 2 설정이 없습니다",
            Assert.Throws<InvalidOperationException>(() => settings.GetDifficulty(2)).Message
        );

        // Now each place has music of its own. The prison's clip is the one the plain chart was
        // made for, so that chart still fits; the camp's clip has no chart yet, and a wrong one
        // must not be used in its stead.
        settings.bgmCatalog = new BgmCatalogAsset { combatBGM_Prison = prison, campBGM = camp };
        Assert.Same(plain, settings.GetDifficulty(StageType.Prison, 1).chart);
        Assert.Contains(
            "Camp BGM과 맞는 난이도 1 채보",
            Assert.Throws<InvalidOperationException>(() => settings.GetDifficulty(StageType.Camp, 1)).Message
        );
        // All five entries are the same chart, so this shows that the camp's own list is used, not
        // which entry belongs to level 1.
        settings.themeCharts = [new() { theme = StageType.Camp, charts = [own, own, own, own, own] }];
        Assert.Same(own, settings.GetDifficulty(StageType.Camp, 1).chart);

        static SoundClip Clip(string name) => SoundClip.FromSamples(name, new float[8000 * 40], rate: 8000);

        // Songs.Chart gives every chart the same silent clip; replacing it lets the charts be told
        // apart by their music.
        static MoonCollectRhythmChart ChartOf(SoundClip song)
        {
            MoonCollectRhythmChart chart = Songs.Chart("8 Up");
            chart.song = song;
            return chart;
        }
    }

    [Theory]
    [InlineData(1, "easy", 0.42f, null)]
    [InlineData(6, "easy", 0.42f, "채보 연결 누락")]
    [InlineData(1, " ", 0.42f, "채보 연결 누락")]
    [InlineData(1, "easy", 0, "공격 간격 설정 오류")]
    [InlineData(1, "easy", 0.6f, "1번 노트의 간격이")]
    public void A_level_leaves_the_hero_time_for_each_blow(
        int level,
        string title,
        float attackSeconds,
        string? mistake
    )
    {
        // The two notes are one beat apart, which is 0.5 s here. A blow of 0.42 s fits in between,
        // one of 0.6 s does not. Level 6 and a blank title end in the same message.
        var difficulty = new MoonCollectDifficulty
        {
            level = level,
            title = title,
            attackDurationSeconds = attackSeconds,
            chart = Songs.Chart("8 Up", "9 Left"),
        };
        if (mistake is null)
            difficulty.ValidateOrThrow();
        else
            Assert.Contains(mistake, Assert.Throws<InvalidOperationException>(difficulty.ValidateOrThrow).Message);
    }

    [Fact]
    public void All_that_a_song_needs_is_missed_at_the_start()
    {
        // The planted file names one unknown sprite and leaves nearly everything else out, so a
        // single read must report both the bad name, at its line, and what is missing.
        using var folder = new PlantedContent(typeof(MoonCollectSettings).Assembly);
        folder.With(
            "festival/odd.json",
            """
            {
              "attackSide": "beat-bow"
            }
            """
        );
        IReadOnlyList<ContentMistake> mistakes = folder.Reader().Read().Mistakes;
        Assert.Contains(mistakes, static found => found.Line == 2 && found.Text.Contains("beat-bow"));
        foreach (
            string part in new[] { "idleFront", "enemyIdle", "blows need a sound", "hearts of a song need an item" }
        )
            Assert.Contains(mistakes, found => found.Text.Contains(part));
    }

    [Fact]
    public void A_wrong_pause_between_blows_is_told_at_its_line()
    {
        using var folder = new PlantedContent(typeof(MoonCollectSettings).Assembly);
        folder.With(
            "festival/odd.json",
            $$"""
            {
              "higherDifficulties": [{
                "level": 2, "title": "easy",
                "chart": {
                  "song": "silence", "notes": ["8 Up"], "beatTimes": [{{string.Join(", ", Enumerable.Range(0, 20))}}]
                },
                "attackDurationSeconds": 0
              }]
            }
            """
        );
        // The resolver answers any name with the silent clip, so the song is found and the zero
        // duration on the seventh line of the JSON can be reported.
        Assert.Contains(folder.Reader().Names(name => Songs.Chart().song).Read().Mistakes, static found =>
            found.Line == 7 && found.Text.Contains("must take some time", StringComparison.Ordinal)
        );
    }
}
