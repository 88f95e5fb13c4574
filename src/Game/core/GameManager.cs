using Engine;

/// <summary>
/// Leads the game from the camp through a run and back. This file holds what everybody asks for: the state of the game
/// and whether play must wait. Play time, rooms, heroes, the run and the application have files of their own.
/// </summary>
public partial class GameManager : Singleton<GameManager>
{
    /// <summary>Always begins with the tutorial.</summary>
    public bool forceTutorial;

    public PlayerType currentPlayerType = PlayerType.Warrior;
    public StageType currentStageType = StageType.None;

    // Play waits while any of these is set.
    /// <summary>Another screen or room is on its way.</summary>
    public bool onTransition;

    /// <summary>
    /// Something owns the game for a while: an intro, a revive, an altar. Several may, each in its own name.
    /// </summary>
    public bool onGameStop
    {
        get => _stoppedBy.Count > 0;
        set
        {
            if (value)
                StopPlay(this);
            else
                ResumePlay(this);
        }
    }

    /// <summary>
    /// Only <see cref="UIManager.RefreshPopupPause"/> knows whether a popup pauses play. Never clear it by hand.
    /// </summary>
    public bool onPopupOpen;

    readonly HashSet<object> _stoppedBy = new(ReferenceEqualityComparer.Instance);
    public GameState CurrentState { get; private set; } = GameState.Title;
    public CampEntryPhase CurrentCampEntryPhase { get; private set; }

    protected override void Created()
    {
        base.Created();
        if (IsAlive)
            ListenToApplication();
    }

    protected override void Started()
    {
        EventManager events = EventManager.Instance;
        events.OnMapGenerated += MapGenerated;
        events.OnPlayerSpawned += PlayerSpawned;
        events.OnEnemyDied += CountKill;
    }

    protected override void Update()
    {
        if (!InGamePlayPauseCheck() && !IsCharacterPracticeActive)
            CountPlayTime();
    }

    protected override void Destroyed()
    {
        EventManager events = EventManager.Instance;
        events.OnMapGenerated -= MapGenerated;
        events.OnPlayerSpawned -= PlayerSpawned;
        events.OnEnemyDied -= CountKill;
        StopListeningToApplication();
        Clock.Release(this);
        base.Destroyed();
    }

    protected override void SceneLeft()
    {
        onTransition = _isBooted = false;
        Arrival.Forget();
        Home.Forget();
        Interrupted.StopAsking();
        Practice.Forget();
        _stoppedBy.Clear();
        SetPopupPause(false);
        AllPlayers.Clear();
        LeaveRoom();
    }

    /// <summary>Asked by everything that plays, in each step.</summary>
    public bool InGamePlayPauseCheck() => onTransition || onGameStop || onPopupOpen;

    /// <summary>Until the same owner lets it go on. Clocks run, so that there is something to see.</summary>
    public void StopPlay(object owner) => _stoppedBy.Add(owner);

    public void ResumePlay(object owner) => _stoppedBy.Remove(owner);

    public void SetPopupPause(bool v)
    {
        onPopupOpen = v;
        if (v)
            Clock.Pause(this);
        else
            Clock.Release(this);
    }

    public void SetState(GameState state) => CurrentState = state;

    public void SetCampEntryPhase(CampEntryPhase phase) => CurrentCampEntryPhase = phase;

    static void MapGenerated()
    {
        if (SaveLoadDataManager.Instance.CurrentStage == StageType.Tutorial)
            TutorialManager.Instance.IsTutorialActive = true;
    }

    public enum GameState
    {
        None = 0,
        Title = 1,
        Tutorial = 2,
        Camp = 3,
        InRun = 4,
        KarmaShop = 5,
    }

    public enum RoomPhase
    {
        None = 0,

        /// <summary>Enemies wait for the hero's first move.</summary>
        Entry = 1,
        Active = 2,
    }

    public enum CampEntryPhase
    {
        None = 0,
        MapBuild = 1,
        EntryChecks = 2,
        TutorialWait = 3,
        ContentUnlock = 4,
        Ready = 5,
    }
}
