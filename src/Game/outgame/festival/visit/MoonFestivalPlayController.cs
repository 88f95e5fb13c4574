using Engine;
using OutGame.Backend;

/// <summary>
/// One visit to the festival: the player's timing is measured, the server is told that a song begins, the song is
/// played, the server pays for it, and the result is shown. The rest of the game stands still meanwhile.
/// <para>
/// What the player can do at a moment follows from three things: how far the visit is (<see cref="Part"/>), whether the
/// server is being asked (<see cref="Request"/>), and whether the song is held for a break (<see cref="_break"/>).
/// <see cref="RefreshView"/> turns them into buttons. This file has the beginning and the end of a visit, the one named
/// "Song" its course, and the one named "Breaks" the options and the countdown after them.
/// </para>
/// </summary>
public sealed partial class MoonFestivalPlayController : Component
{
    // Set by Create, before anything else happens.
    GenericEventResources _resources = null!;
    GenericEventStatus _status = null!;
    MoonCollectSettings _settings = null!;
    Action<bool> _onClosed = null!;
    InputAction _optionsKey = null!;

    // Null once the visit is over, which a change of scene can cause at any time.
    MoonCollectSession? _session;
    MoonFesUI? _hud;

    /// <summary>Null until the cover is gone.</summary>
    MoonFestivalRunClient? _client;
    int _songIndex,
        _level;

    Part _part = Part.Measuring;
    Request _request = Request.UnderWay;
    bool _hasReadResult;

    /// <summary>
    /// Whether the game had a popup open when the visit began, which it is told again at the end. Null once the visit
    /// is over.
    /// </summary>
    bool? _hadPopup;

    enum Part
    {
        Measuring,
        Playing,

        /// <summary>The song has ended, or the player leaves.</summary>
        Ending,
    }

    /// <summary>What has become of the last question to the server.</summary>
    enum Request
    {
        Answered,
        UnderWay,
        Failed,
    }

    /// <summary>Whether a visit is under way. There is never more than one.</summary>
    public static bool IsRunning => Game.Own<Stage>().Play is { IsAlive: true };

    bool IsOver => _hadPopup is null;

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
        if (festival.Settings is not { hudPrefab: { } screen } settings)
            throw new InvalidOperationException("The settings of the festival name no screen for the songs.");
        MoonFestivalPlayController play = new SceneObject("MoonFestivalPlay")
        {
            UsesRealTime = true,
        }.Add<MoonFestivalPlayController>();
        play._settings = settings;
        play._resources = resources;
        play._status = status;
        play._songIndex = songIndex;
        play._level = level;
        play._onClosed = onClosed;
        try
        {
            play.Build(screen);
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
            _client = new();
            Clock.Pause(this);
            StartCalibration();
        }
        catch
        {
            Object.Destroy();
            throw;
        }
        return Task.CompletedTask;
    }

    /// <summary>
    /// Leads back to where the player came from. If a song was begun, the server hears afterwards that he has left it.
    /// </summary>
    void Close()
    {
        if (_request == Request.UnderWay || IsOver)
            return;
        Object.Destroy();
        if (_client is { HasPending: true } client)
            FinishOnExitAsync(client).Watch("settling a song that was left");
    }

    /// <summary>Settles a song after the visit. If that fails, it is done before the next song.</summary>
    static async Task FinishOnExitAsync(MoonFestivalRunClient client)
    {
        using var wait = new SlowWait(0);
        await BackendClient.Ask(client.FinishAsync());
    }

    void Build(Template screen)
    {
        _hadPopup = GameManager.Instance.onPopupOpen;
        _session = MoonFesModeManager.Instance.CreateSession();
        _session.SelectSong(_songIndex);
        _session.SelectDifficulty(_level);
        _hud = MoonFesUI.Open(screen, _session);
        _hud.options.Clicked += OpenOptions;
        _hud.skip.Clicked += SkipCalibration;
        _hud.retry.Clicked += Retry;
        _hud.SetInputEnabled(false);
        ListenToApplication();
    }

    protected override void Disabled() => ReleaseView();

    /// <summary>
    /// Ends the visit, however it came to that, and lets the game go on. The order matters: the player must never see
    /// the game half restored.
    /// </summary>
    void ReleaseView()
    {
        if (_hadPopup is not { } hadPopup)
            return;
        _hadPopup = null;
        // Changes nothing if the song has ended and its result is already written down.
        _client?.PrepareFinish(EventRunEnd.Left, 0, 0);
        StopListeningToApplication();
        HideServerLoading();
        EndBreak();
        if (_showingResult)
            TransitionCanvasManager.InstanceOrNone?.Results.Hide();
        _hud?.Close();
        _session?.Dispose();
        _hud = null;
        _session = null;
        Clock.Release(this);
        GameManager.Instance.onPopupOpen = hadPopup;
        Game.Own<Stage>().Play = null;
        UIManager.Instance.RefreshPopupPause();
        _onClosed(_hasReadResult);
    }

    sealed class Stage
    {
        public MoonFestivalPlayController? Play { get; set; }
    }
}
