using Engine;

/// <summary>
/// Leads the game from the camp through a run and back. This file holds what everybody asks for: the state of the game,
/// whether play must wait, the heroes and the room in play. All else stands in classes of its own.
/// </summary>
public partial class GameManager : Singleton<GameManager>
{
    /// <summary>
    /// The reason that <see cref="TryAdvanceCombatRoomFromEntryToActive"/> gets when a hero charges a skill.
    /// </summary>
    internal const string SkillCharge = "SkillCharge";

    readonly HashSet<object> _stoppedBy = new(ReferenceEqualityComparer.Instance);
    bool _isBooted;

    public PlayerType currentPlayerType = PlayerType.Warrior;

    /// <summary>The way that the hero is on; null while he stands somewhere.</summary>
    public Passage? Passage { get; internal set; }

    /// <summary>Another screen or room is on its way. Whoever leads there holds a <see cref="Passage"/>.</summary>
    public bool onTransition
    {
        get => Passage is not null;
        set => Passage = value ? new(this) : null;
    }

    /// <summary>
    /// Something holds up play for a while: an intro, a revive, an altar. Several things may do that at once, each by
    /// <see cref="StopPlay"/> in its own name.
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
    /// Only <see cref="UIManager.RefreshPopupPause"/> knows whether a popup pauses play. Never clear it by hand. Only a
    /// song of the festival and the developer panel may: they keep this set until they end.
    /// </summary>
    public bool onPopupOpen;

    public GameState CurrentState { get; private set; } = GameState.Title;
    public CampEntryPhase CurrentCampEntryPhase { get; private set; }
    public RoomController? CurrentRoom { get; set; }
    public RoomPhase CurrentRoomPhase { get; private set; }

    /// <summary>The first hero is the one that is played.</summary>
    public static List<Player> AllPlayers => Game.Own<HeroList>();

    public Player? ActivePlayer => GetCharacterByIndex(0);

    public int RunKills => SaveLoadDataManager.Instance.ActiveRun.kills;

    /// <summary>
    /// Whether what is played counts for the account. It doesn't while heroes are tried, nor in a run that a developer
    /// has jumped into: nothing of that is paid or recorded.
    /// </summary>
    public bool Counts => !Practice.IsActive && !Jumps.Run.IsUnderWay;

    /// <summary>Asked by everything that plays, in each step.</summary>
    public bool InGamePlayPauseCheck() => onTransition || onGameStop || onPopupOpen;

    /// <summary>Whether the player sees the room: no cover lies over it, and the hero isn't on his way out.</summary>
    internal bool IsRoomSeen => !onTransition && !TransitionCanvasManager.Instance.IsCovered;

    /// <summary>
    /// Holds up play until the same owner lets it go on. Clocks still run, so animations can be seen.
    /// </summary>
    public void StopPlay(object owner) => _stoppedBy.Add(owner);

    public void ResumePlay(object owner) => _stoppedBy.Remove(owner);

    /// <summary>Whether anybody but these two holds up play.</summary>
    internal bool IsStoppedBeside(object one, object other)
    {
        int known = (_stoppedBy.Contains(one) ? 1 : 0) + (_stoppedBy.Contains(other) ? 1 : 0);
        return _stoppedBy.Count > known;
    }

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

    /// <summary>
    /// Starts the game once for each scene. False when it can't begin: see <see cref="GameBoot.Try"/>.
    /// </summary>
    public bool BootIfNeeded()
    {
        if (!_isBooted)
            _isBooted = new GameBoot(this).Try();
        return _isBooted;
    }

    // The room in play.

    /// <summary>The hero's first move, blow or skill wakes the enemies. False when there was nobody to wake.</summary>
    /// <param name="reason">What he did.</param>
    public bool TryAdvanceCombatRoomFromEntryToActive(string reason)
    {
        if (CurrentRoomPhase != RoomPhase.Entry || CurrentRoom is not { IsAlive: true } room)
            return false;
        // A charge doesn't wake the foes of the practice room, so that the player can see how far his skill reaches.
        if (IsCharacterPracticeActive ? reason == SkillCharge : !room.HasLivingEnemies)
            return false;
        SetRoomPhase(RoomPhase.Active);
        EventManager.Instance.OnCombatEngaged?.Invoke(room.roomData);
        return true;
    }

    public void BroadcastRoomStart(Room room)
    {
        SetRoomPhase(
            IsCharacterPracticeActive || CurrentRoom is { IsAlive: true, HasLivingEnemies: true }
                ? RoomPhase.Entry
                : RoomPhase.Active
        );
        if (ActivePlayer is { } hero)
            KarmaManager.Instance.ReapplySessionShield(hero, refillLayersToTarget: false);
        EventManager.TellEach(EventManager.Instance.OnRoomStart, room);
        Stages.TellNotices();
        // Does nothing for a run whose events have begun. In a continued run they haven't, nor after a silent server.
        GenericEventRuntime.BeginCurrentRun();
    }

    public void BroadcastRoomExit(Room? room)
    {
        SetRoomPhase(RoomPhase.None);
        if (room is not null)
            EventManager.TellEach(EventManager.Instance.OnRoomExit, room);
    }

    public void SetRoomPhase(RoomPhase phase)
    {
        if (phase == CurrentRoomPhase)
            return;
        CurrentRoomPhase = phase;
        EventManager.Instance.OnRoomPhaseChanged?.Invoke(phase);
    }

    // How a run ends.

    /// <summary>
    /// Raised when the last floor of the stage is done. Nobody listens in a player's game. Somebody who does, such as a
    /// bot, decides himself how it goes on.
    /// </summary>
    public event Action? StageCleared;

    public void OnStageClear()
    {
        if (onTransition)
            return;
        if (StageCleared is { } listeners)
            listeners();
        else if (CurrentState == GameState.Camp)
            RunEntry.Leave();
        else if (CurrentState == GameState.Tutorial)
            Lessons.Leave();
        else
            RunEnd.Win();
    }

    /// <summary>Wins the run at once, on whatever floor it is.</summary>
    public void GameClear()
    {
        if (CurrentState == GameState.InRun)
            RunEnd.Win();
    }

    /// <summary>Loses the run, unless another hero takes over.</summary>
    /// <param name="player">Changes nothing: only the hero in play can fall.</param>
    public void HandlePlayerDefeat(Player player)
    {
        if (Defeat.IsTimeOver || Mode?.TryBringNextHero() != true)
            RunEnd.Lose();
    }

    public void GiveUpFromSettingsToKarmaShop()
    {
        if (CurrentState == GameState.Tutorial)
            SkipTutorialAndStartPrison();
        else
            RunEnd.GiveUp();
    }

    protected override void Created()
    {
        base.Created();
        if (IsAlive)
            Keeper.Listen();
    }

    protected override void Started()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned += PlayerSpawned;
        events.OnEnemyDied += CountKill;
    }

    protected override void Update()
    {
        if (!InGamePlayPauseCheck() && !IsCharacterPracticeActive)
            PlayClock.CountStep();
    }

    protected override void Destroyed()
    {
        EventManager events = EventManager.Instance;
        events.OnPlayerSpawned -= PlayerSpawned;
        events.OnEnemyDied -= CountKill;
        Keeper.StopListening();
        Clock.Release(this);
        base.Destroyed();
    }

    protected override void SceneLeft()
    {
        Passage = null;
        _isBooted = false;
        Arrival.Forget();
        Home.Forget();
        Interrupted.StopAsking();
        Practice.Forget();
        _stoppedBy.Clear();
        SetPopupPause(false);
        AllPlayers.Clear();
        ForgetRoom();
    }

    /// <summary>Called when the room has gone with its scene or its stage.</summary>
    internal void ForgetRoom()
    {
        CurrentRoom = null;
        Cinematics.Forget();
        SetRoomPhase(RoomPhase.None);
    }

    /// <summary>Called when the way into the camp has ended, even if it has failed.</summary>
    internal void EndWayHome()
    {
        onGameStop = false;
        BeginAgainWithoutHero();
    }

    /// <summary>
    /// If something went wrong and the camp has no hero, begins the game anew, since such a camp can't be played.
    /// </summary>
    internal void BeginAgainWithoutHero()
    {
        if (ActivePlayer is null)
            BeginAgain();
    }

    internal void BeginAgain()
    {
        if (_isBooted)
            Game.Application.Restart(GameSceneBootstrapper.Scene);
    }

    void PlayerSpawned(Player player)
    {
        Heroes.Equip(player);
        MainCameraFollow?.FallowStart();
        MainCameraFollow?.SnapToTargetImmediate();
    }

    /// <summary>Counts a foe's death, also in a run that is continued another day.</summary>
    static void CountKill(Enemy enemy)
    {
        if (SaveLoadDataManager.Instance.ActiveRun is { runInProgress: true } run)
            run.kills++;
    }

    sealed class HeroList : List<Player>;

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
