using Engine;
using OutGame.Backend;

/// <summary>
/// One visit to the festival, during which the rest of the game stands still. This opens the song's scenery and screen,
/// and gives everything back at the end, however it comes to that. What happens in between is its
/// <see cref="SongCourse"/>.
/// </summary>
public sealed class MoonFestivalPlayController : Component
{
    // Set by Create, before anything else happens.
    GenericEventResources _resources = null!;
    GenericEventStatus _status = null!;
    Action<bool> _onClosed = null!;

    MoonCollectSession? _session;
    MoonFesUI? _screen;

    /// <summary>Null until the cover is gone.</summary>
    SongCourse? _course;

    /// <summary>
    /// Whether the game had a popup open when the visit began, which it is told again at the end. Null once the visit
    /// is over.
    /// </summary>
    bool? _hadPopup;

    /// <summary>Whether a visit is under way. There is never more than one.</summary>
    public static bool IsRunning => Game.Own<Stage>().Play is { IsAlive: true };

    /// <summary>
    /// Builds the visit while a cover hides the screen. <see cref="BeginAsync"/> starts it once the cover is gone.
    /// </summary>
    /// <param name="onClosed">
    /// Called once, at the end of the visit. It gets true if the player has seen a result, and false if he left before.
    /// </param>
    public static MoonFestivalPlayController Create(
        GenericEventResources resources,
        GenericEventStatus status,
        int songIndex,
        int level,
        Action<bool> onClosed
    )
    {
        if (IsRunning)
            throw new InvalidOperationException("Moon festival already running");
        MoonFesModeManager festival = MoonFesModeManager.RequireInstance();
        if (festival.Settings is not { hudPrefab: { } screen })
            throw new InvalidOperationException("The settings of the festival name no screen for the songs.");
        MoonFestivalPlayController play = new SceneObject("MoonFestivalPlay")
        {
            UsesRealTime = true,
        }.Add<MoonFestivalPlayController>();
        play._resources = resources;
        play._status = status;
        play._onClosed = onClosed;
        try
        {
            play.Build(screen, songIndex, level);
        }
        catch
        {
            play.Object.Destroy();
            throw;
        }
        Game.Own<Stage>().Play = play;
        return play;
    }

    /// <exception cref="InvalidOperationException">Nobody has signed in. The visit is over then.</exception>
    public Task BeginAsync()
    {
        try
        {
            // Create has made both.
            _course = new(this, _session!, _screen!, _status, _resources.currencyItem);
            Clock.Pause(this);
            _course.Begin();
        }
        catch
        {
            Object.Destroy();
            throw;
        }
        return Task.CompletedTask;
    }

    protected override void Update()
    {
        // Set in each step: a popup that closes resets it, since it knows nothing of the song.
        GameManager.Instance.onPopupOpen = true;
        _course?.Step();
        _session?.UpdateView();
    }

    protected override void LateUpdate() => _course?.ShowButtons();

    /// <summary>
    /// Ends the visit, however it came to that, and lets the game go on. The order matters: the player must never see
    /// the game half restored.
    /// </summary>
    protected override void Disabled()
    {
        if (_hadPopup is not { } hadPopup)
            return;
        _hadPopup = null;
        _course?.End();
        _screen?.Close();
        _session?.Dispose();
        Clock.Release(this);
        GameManager.Instance.onPopupOpen = hadPopup;
        Game.Own<Stage>().Play = null;
        UIManager.Instance.RefreshPopupPause();
        _onClosed(_course is { HasReadResult: true });
    }

    void Build(Template screen, int songIndex, int level)
    {
        _hadPopup = GameManager.Instance.onPopupOpen;
        _session = MoonFesModeManager.Instance.CreateSession();
        _session.SelectSong(songIndex);
        _session.SelectDifficulty(level);
        _screen = MoonFesUI.Open(screen, _session);
        _screen.SetInputEnabled(false);
    }

    sealed class Stage
    {
        public MoonFestivalPlayController? Play { get; set; }
    }
}
