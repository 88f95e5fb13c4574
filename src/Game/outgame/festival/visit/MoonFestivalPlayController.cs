using Engine;
using OutGame.Backend;

/// <summary>
/// One visit to the festival's water: the player's timing is measured, the server hears of the song, it is played,
/// settled and its result shown. The game waits meanwhile, and gets back all that was borrowed, whichever way the visit
/// ends. This file holds its life; what is played and how it is interrupted have files of their own.
/// </summary>
public sealed partial class MoonFestivalPlayController : Component
{
    /// <summary>A cover that another one has replaced never answers.</summary>
    public const float LongestCoverSeconds = 12;

    // Set by Create, before anything else happens.
    GenericEventResources _resources = null!;
    GenericEventStatus _status = null!;
    MoonCollectSettings _settings = null!;
    MoonCollectSession? _session;
    MoonFesUI? _hud;
    MoonFestivalRunClient? _client;
    Action<bool>? _onClosed;
    int _songIndex,
        _level;

    // Together these decide what can be done: see RefreshView.
    Part _part = Part.Measuring;
    Request _request = Request.UnderWay;

    /// <summary>The options are open, or it is counted down.</summary>
    bool _resuming;
    bool _closed,
        _hasReadResult;

    /// <summary>
    /// What the game thought before it was borrowed: whether a popup is open. Null when all is given back.
    /// </summary>
    bool? _previousPopup;

    enum Part
    {
        Measuring,
        Playing,

        /// <summary>The song has ended, or the player leaves.</summary>
        Ending,
    }

    /// <summary>What the server was last asked.</summary>
    enum Request
    {
        Answered,
        UnderWay,
        Failed,
    }

    /// <summary>Whether a visit is under way. There is never more than one.</summary>
    public static bool IsRunning => Game.Own<Stage>().Play is { IsAlive: true };

    /// <summary>Builds all of it, under a cover. It begins with <see cref="BeginAsync"/>.</summary>
    /// <param name="onClosed">
    /// Told once, when everything is given back: whether the player has read his result, and didn't leave before.
    /// </param>
    public static MoonFestivalPlayController Create(
        GenericEventResources resources,
        GenericEventStatus status,
        int songIndex,
        int level,
        Action<bool>? onClosed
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
            play.ReleaseView();
            play.Object.Destroy();
            throw;
        }
        Game.Own<Stage>().Play = play;
        return play;
    }

    /// <summary>Begins the visit, once the cover is gone.</summary>
    /// <exception cref="InvalidOperationException">Nobody has signed in. Everything is given back then.</exception>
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
            ReleaseView();
            Object.Destroy();
            throw;
        }
        return Task.CompletedTask;
    }

    /// <summary>Leads back to where the player came from. A song that was begun is settled behind him.</summary>
    void Close()
    {
        if (_request == Request.UnderWay || _closed)
            return;
        CancelResume();
        _closed = true;
        _session?.PausePlay();
        _hud?.SetInputEnabled(false);
        MoonFestivalRunClient? left = _client is { HasPending: true } client ? client : null;
        left?.PrepareFinish(SongEnd.Left, 0, 0);
        ReleaseView();
        if (left is not null)
            FinishOnExitAsync(left).Watch("settling a song that was left");
        Object.Destroy();
    }

    /// <summary>Settles a song after the visit. If that fails, it is done before the next song.</summary>
    static async Task FinishOnExitAsync(MoonFestivalRunClient client)
    {
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        popups.loading.Show();
        await BackendClient.Ask(client.FinishAsync());
        if (popups.IsAlive)
            popups.loading.Hide();
    }

    void Build(Template screen)
    {
        _previousPopup = GameManager.Instance.onPopupOpen;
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
    /// Gives back what was borrowed, in the order in which nothing of the game can be seen half done.
    /// </summary>
    void ReleaseView()
    {
        if (_previousPopup is not { } hadPopup)
            return;
        _previousPopup = null;
        if (!_closed && _client is { HasPending: true } client)
            client.PrepareFinish(SongEnd.Left, 0, 0);
        _closed = true;
        StopListeningToApplication();
        HideServerLoading();
        CancelResume();
        if (_showingResult)
            TransitionCanvasManager.InstanceOrNone?.HideResultWithTransition();
        _hud?.Close();
        _session?.Dispose();
        _hud = null;
        _session = null;
        Clock.Release(this);
        GameManager.Instance.onPopupOpen = hadPopup;
        Game.Own<Stage>().Play = null;
        UIManager.Instance.RefreshPopupPause();
        _onClosed?.Invoke(_hasReadResult);
    }

    sealed class Stage
    {
        public MoonFestivalPlayController? Play { get; set; }
    }
}
