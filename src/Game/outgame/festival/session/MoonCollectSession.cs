using System.Numerics;
using Audio.BGM;
using Engine;

/// <summary>
/// The songs of the moon festival on their own water, far from the rest of the world. It borrows the camera, the light
/// and the quiet of the game's music until it is disposed. Whoever owns it calls <see cref="UpdateView"/> in each step.
/// This file holds its life and what can be chosen; a play and the player's timing have files of their own.
/// </summary>
public sealed partial class MoonCollectSession : IDisposable
{
    public const string RootName = "MoonCollect_Map";

    /// <summary>Colours of marks and calls: a foe is near, and now is the moment.</summary>
    public static Color CueReady => new(0.24f, 0.88f, 1, 0.95f);
    public static Color CuePerfect => new(1, 0.82f, 0.18f);

    const float CellsInView = 18;

    static readonly Vector2 _farAway = new(10000, 10000);

    readonly Game _game = Game.Current;
    readonly Texts _texts = Game.Of<Texts>();
    readonly TileThemeDatabase _places;
    readonly List<StageType> _themes = [];
    readonly SceneObject _root;
    readonly CameraLoan _camera;
    readonly (Color Dark, Color Beyond) _airBefore;
    (Color Dark, Color Beyond) _air;
    SongScene _scene;
    bool _isDisposed;

    /// <exception cref="InvalidOperationException">Something is missing. Nothing is borrowed then.</exception>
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

    /// <summary>Places whose floor the piers can wear.</summary>
    public IReadOnlyList<StageType> Themes => _themes;
    public StageType Theme { get; private set; }
    public int TileCount => _scene.Water.TileCount;

    public MoonCollectDifficulty SelectedDifficulty { get; private set; }
    public int SelectedSongIndex { get; private set; }

    /// <summary>Ends any play. If the place can't be built, all stays as it was before but for that.</summary>
    public void SetTheme(StageType stage)
    {
        if (!_themes.Contains(stage))
            throw new ArgumentException("등록되지 않은 타일 테마: " + stage, nameof(stage));
        MoonCollectDifficulty difficulty = Checked(
            Settings.HasSongCatalog
                ? Settings.GetSongDifficulty(SelectedSongIndex, SelectedDifficulty.level)
                : Settings.GetDifficulty(stage, SelectedDifficulty.level)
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

    /// <summary>Ends any play. After the last song comes the first.</summary>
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
        MoonCollectDifficulty difficulty = Checked(DifficultyOf(SelectedSongIndex, level));
        if (level == SelectedDifficulty.level)
            return;
        StopPlay();
        SelectedDifficulty = difficulty;
        Say("festival.say.level", level, _texts.Get(difficulty.title));
    }

    /// <summary>Gives back all that was borrowed, also when the play can't be ended.</summary>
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
            // Another scene may have brought its own air meanwhile.
            if ((_game.Drawing.Dark, _game.Drawing.Beyond) == _air)
                (_game.Drawing.Dark, _game.Drawing.Beyond) = _airBefore;
            _root.Destroy();
        }
    }

    // The list of themes holds only places that exist.
    SongScene MakeScene(StageType stage) => new(Settings, _places.GetPlace(stage, RoomType.Empty)!, _root);

    void TakeAir()
    {
        _air = (_scene.Water.dark, _scene.Water.beyond);
        (_game.Drawing.Dark, _game.Drawing.Beyond) = _air;
    }

    MoonCollectDifficulty DifficultyOf(int song, int level) =>
        Settings.HasSongCatalog ? Settings.GetSongDifficulty(song, level) : Settings.GetDifficulty(Theme, level);

    static MoonCollectDifficulty Checked(MoonCollectDifficulty difficulty)
    {
        difficulty.ValidateOrThrow();
        return difficulty;
    }

    static int Wrapped(int index, int count) => (index % count + count) % count;
}
