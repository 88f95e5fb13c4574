using System.Numerics;
using Audio.BGM;
using Engine;

/// <summary>
/// The songs of the moon festival. Their scenery lies far from the rest of the world. Until it is disposed, the session
/// holds the game's camera, sets the colours of the air and silences the game's music. Its owner calls
/// <see cref="UpdateView"/> in each step.
/// <para>
/// This file has its beginning and end and the choice of song, difficulty and place. "Play" has the course of a song,
/// "Reports" what is seen and heard of each strike, and "Timing" the measurement of how late a player presses.
/// </para>
/// </summary>
public sealed partial class MoonCollectSession : IDisposable
{
    public const string RootName = "MoonCollect_Map";

    /// <summary>The colour of marks under foes that come next, and of good strikes.</summary>
    public static Color CueReady => new(0.24f, 0.88f, 1, 0.95f);

    /// <summary>The colour of marks in the moment in which a strike would be perfect, and of perfect strikes.</summary>
    public static Color CuePerfect => new(1, 0.82f, 0.18f);

    const float CellsInView = 18;

    static readonly Vector2 _farAway = new(10000, 10000);

    readonly Game _game = Game.Current;
    readonly Texts _texts = Game.Of<Texts>();
    readonly TileThemeDatabase _places;
    readonly List<StageType> _themes = [];
    readonly SceneObject _root;
    readonly CameraLoan _camera;

    /// <summary>The colours of the air before the session began, and those that it has set.</summary>
    readonly (Color Dark, Color Beyond) _airBefore;
    (Color Dark, Color Beyond) _air;
    SongScene _scene;
    bool _isDisposed;

    /// <exception cref="InvalidOperationException">Something is missing. The game is left as it was.</exception>
    public MoonCollectSession(MoonCollectSettings config)
    {
        if (config is not { mapPrefab: not null, playerPrefab: not null })
            throw new InvalidOperationException("The settings of the festival name no map or no hero.");
        Settings = config;
        _places = DataManager.Instance.TileThemeDB;
        SelectedDifficulty = Checked(config.GetDifficulty(1));
        foreach (StageType stage in Enum.GetValues<StageType>())
            if (
                stage != StageType.Tutorial
                && StageTypeConverter.StageTypeToFlag(stage) != StageTypeWithFlag.None
                && _places.GetPlace(stage, RoomType.Empty) is { floors.Length: > 0 }
            )
                _themes.Add(stage);
        if (_themes.Count == 0)
            throw new InvalidOperationException("TileThemeDatabase에 사용 가능한 바닥 테마가 없습니다.");

        TimingOffsetMs = SavedTimingOffsetMs;
        _root = new SceneObject(RootName)
        {
            StaysOnLoad = true,
            UsesRealTime = true,
            LocalPosition = _farAway,
        };
        try
        {
            Theme = _themes.Contains(config.defaultTheme) ? config.defaultTheme : _themes[0];
            _scene = MakeScene(Theme);
            _camera = CameraController.Instance.Lend(_scene.Centre, CellsInView);
        }
        catch
        {
            _root.Destroy();
            throw;
        }
        _airBefore = (_game.Drawing.Dark, _game.Drawing.Beyond);
        TakeAir();
        Bgm.Hush(this);
    }

    public MoonCollectSettings Settings { get; }

    /// <summary>The places whose floor the piers can have.</summary>
    public IReadOnlyList<StageType> Themes => _themes;
    public StageType Theme { get; private set; }
    public int TileCount => _scene.Water.TileCount;

    public MoonCollectDifficulty SelectedDifficulty { get; private set; }
    public int SelectedSongIndex { get; private set; }

    /// <summary>
    /// Builds the scenery anew, with the floor of that place. This ends any play, even if the place can't be built.
    /// </summary>
    public void SetTheme(StageType stage)
    {
        if (!_themes.Contains(stage))
            throw new ArgumentException("등록되지 않은 타일 테마: " + stage, nameof(stage));
        MoonCollectDifficulty difficulty = Checked(
            Settings.GetDifficulty(SelectedSongIndex, stage, SelectedDifficulty.level)
        );
        StopPlay();
        SongScene before = _scene;
        _scene = MakeScene(stage);
        before.Object.Destroy();
        Theme = stage;
        SelectedDifficulty = difficulty;
        TakeAir();
        Say("festival.say.place", difficulty.chart!.song!.Name); // Both were checked above.
    }

    public void StepTheme(int delta) => SetTheme(_themes[Wrapped(_themes.IndexOf(Theme) + delta, _themes.Count)]);

    public void SelectSong(int index)
    {
        if ((uint)index >= (uint)Settings.songs.Length)
            throw new ArgumentOutOfRangeException(nameof(index));
        StepSong(index - SelectedSongIndex);
    }

    /// <summary>Moves on by that many songs, from the last one to the first, and ends any play.</summary>
    public void StepSong(int delta)
    {
        if (!Settings.HasSongCatalog)
            throw new InvalidOperationException("달모으기 곡 목록이 없습니다.");
        int index = Wrapped(SelectedSongIndex + delta, Settings.songs.Length);
        MoonCollectDifficulty difficulty = Checked(Settings.GetSongDifficulty(index, SelectedDifficulty.level));
        StopPlay();
        SelectedSongIndex = index;
        SelectedDifficulty = difficulty;
        MoonCollectSongCharts song = Settings.songs[index];
        if (Settings.useSongTheme && song.theme != Theme)
            SetTheme(song.theme);
        Say("festival.say.song", _texts.Get(song.title), difficulty.level);
    }

    /// <summary>Ends any play, unless the level is the same.</summary>
    public void SelectDifficulty(int level)
    {
        MoonCollectDifficulty difficulty = Checked(Settings.GetDifficulty(SelectedSongIndex, Theme, level));
        if (level == SelectedDifficulty.level)
            return;
        StopPlay();
        SelectedDifficulty = difficulty;
        Say("festival.say.level", level, _texts.Get(difficulty.title));
    }

    /// <summary>Gives camera, air and music back to the game, even if ending the play fails.</summary>
    public void Dispose()
    {
        if (_isDisposed)
            return;
        _isDisposed = true;
        try
        {
            StopPlay();
        }
        finally
        {
            Bgm.EndHush(this);
            _camera.Dispose();
            // Not if another scene has set its own air meanwhile.
            if ((_game.Drawing.Dark, _game.Drawing.Beyond) == _air)
                (_game.Drawing.Dark, _game.Drawing.Beyond) = _airBefore;
            _root.Destroy();
        }
    }

    // Only places that exist are in the list of themes.
    SongScene MakeScene(StageType stage) => new(Settings, _places.GetPlace(stage, RoomType.Empty)!, _root);

    void TakeAir()
    {
        _air = (_scene.Water.dark, _scene.Water.beyond);
        (_game.Drawing.Dark, _game.Drawing.Beyond) = _air;
    }

    static MoonCollectDifficulty Checked(MoonCollectDifficulty difficulty)
    {
        difficulty.ValidateOrThrow();
        return difficulty;
    }

    static int Wrapped(int index, int count) => (index % count + count) % count;
}
