using Engine;

/// <summary>
/// Leads through the rooms in which foes come in waves. On each floor the hero waits, may take a blessing, and begins
/// the next large wave by treading on the plate; behind the last one the way to the boss opens. <see cref="WaveRun"/>
/// plays a single large wave.
/// </summary>
public partial class WaveModeManager : Singleton<WaveModeManager>
{
    public enum WaveState
    {
        Waiting = 0,
        InWave = 1,
        BossPortalReady = 2,
    }

    /// <summary>What the hero gets for each foe of a wave.</summary>
    public int coinsForFoe = 1;

    readonly List<Ref<Enemy>> _foes = [];

    /// <summary>The room of waves that the hero is in; null while he is elsewhere.</summary>
    RoomController? _room;

    // The large waves of that room: the index of the next one, and how many there were on the floors before.
    WaveModeConfig.MajorWave[] _waves = [];
    int _next,
        _wavesBefore;

    /// <summary>The large wave that is fought; null in every state but <see cref="WaveState.InWave"/>.</summary>
    WaveRun? _wave;

    public WaveState CurrentState { get; private set; }

    /// <summary>Counts from 1, on through both floors; 0 while no wave is fought.</summary>
    public int CurrentGlobalMajorWave { get; private set; }
    public int CurrentMinorWave { get; private set; }

    // EventModeManager shows the rooms of all modes. These are names that others use.

    public static bool FullVisibilityActive =>
        EventModeManager.FullVisibilityActive && GameManager.Instance.Mode is WaveMode;

    public float cameraViewMultiplier
    {
        get => EventModeManager.Instance.cameraViewMultiplier;
        set => EventModeManager.Instance.cameraViewMultiplier = value;
    }

    public event Action<WaveState>? StateChanged;

    /// <summary>He may have beaten a wave from there. The next one only begins when he steps on it anew.</summary>
    static bool IsHeroOnPlate =>
        GameManager.Instance.ActivePlayer?.ThisGrid?.GridCovers.Any(static cover => cover is WaveModePlatform) == true;

    /// <summary>Raised when the hero treads on the plate.</summary>
    public Action? waveStartEvent;

    /// <summary>Raised with the numbers of the large wave and of the small one.</summary>
    public event Action<int, int>? MinorWaveStarted;

    /// <summary>Null while no chapter is chosen.</summary>
    public WaveModeStageDefinition? GetSelectedStage()
    {
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        return Game.Of<Content>()
            .All<WaveModeChapterDefinition>()
            .FirstOrDefault(chapter => chapter.ChapterId == progress.selectedWaveModeChapterId)
            ?.GetStage(progress.selectedEventModeLevel);
    }

    /// <summary>True once all waves of that room are beaten.</summary>
    public bool CanEnterBossRoom(RoomController room) => CurrentState == WaveState.BossPortalReady && room == _room;

    public void TrackWaveEnemy(Enemy enemy, RoomController room)
    {
        if (enemy.isSummonedEnemy && room.IsWaveBattleRoom && !_foes.Exists(foe => foe.Now == enemy))
            _foes.Add(enemy);
    }

    /// <summary>Any state but <see cref="WaveState.InWave"/> calls off the wave that is fought.</summary>
    public void SetState(WaveState state)
    {
        if (state != WaveState.InWave)
        {
            CurrentGlobalMajorWave = 0;
            CurrentMinorWave = 0;
            _wave?.CallOff();
            _wave = null;
        }
        CurrentState = state;
        StateChanged?.Invoke(state);
        Describe();
    }

    public void BeginMinorWave(int majorWave, int minorWave)
    {
        if (CurrentState != WaveState.InWave)
            SetState(WaveState.InWave);
        CurrentGlobalMajorWave = majorWave;
        CurrentMinorWave = minorWave;
        MinorWaveStarted?.Invoke(majorWave, minorWave);
    }

    /// <summary>Tells the player, over the fight, what he has to do now.</summary>
    public void Describe()
    {
        if (_room is null)
            return;
        PopupCanvasManager.InstanceOrNone?.eventModeDescriptionPopup.WriteBy(() =>
            CurrentState switch
            {
                WaveState.Waiting => Game.Of<Texts>().Get(IsHeroOnPlate ? "wave.plate_again" : "wave.plate"),
                WaveState.BossPortalReady => Game.Of<Texts>().Get("wave.portal"),
                _ => "",
            }
        );
    }

    protected override void Enabled()
    {
        waveStartEvent += BeginWave;
        EventManager.Instance.OnEnemyDied += PayFor;
    }

    protected override void Update()
    {
        RoomController? room = GameManager.Instance
            is {
                CurrentState: GameManager.GameState.InRun,
                CurrentRoom: { IsAlive: true, IsWaveBattleRoom: true } here
            }
            ? here
            : null;
        if (room != _room)
            ChangeRoom(room);
        if (_wave is { } wave && Clock.Delta > 0)
            Fight(wave);
    }

    protected override void Disabled()
    {
        waveStartEvent -= BeginWave;
        EventManager.Instance.OnEnemyDied -= PayFor;
        ChangeRoom(null);
    }

    protected override void SceneLeft()
    {
        ChangeRoom(null);
        ForgetOffers();
    }

    /// <summary>The waves of a room begin with the first one each time the hero comes in.</summary>
    /// <param name="room">Null for any place without waves.</param>
    void ChangeRoom(RoomController? room)
    {
        // Those who still live are worth nothing once the hero is elsewhere.
        _foes.Clear();
        if (_room is not null)
        {
            _room = null;
            PopupCanvasManager.InstanceOrNone?.SetEventModeDescription("");
            SetState(WaveState.Waiting);
        }
        if (room is null)
            return;
        _room = room;
        _next = 0;
        int floor = room.roomData.floor;
        WaveModeConfig? config = GetSelectedStage()?.config;
        _waves = config?.GetFloor(floor)?.majorWaves ?? [];
        _wavesBefore = floor == 0 ? 0 : config?.firstFloor.majorWaves.Length ?? 0;
        if (_waves.Length > 0)
            OfferBlessings(room);
        else
            Log.Warning($"[WaveMode] floor {floor + 1} has no waves");
    }

    /// <summary>The hero has trodden on the plate.</summary>
    void BeginWave()
    {
        if (_room is not { IsAlive: true } room || !IsBlessingChoiceAvailable(room) || _next >= _waves.Length)
            return;
        _wave = WaveRun.Begin(room, _waves[_next], _next);
        if (_wave is not null)
            BeginMinorWave(_wavesBefore + _next + 1, _wave.MinorNumber);
    }

    void Fight(WaveRun wave)
    {
        wave.Advance(Clock.Delta);
        if (wave.MinorNumber != CurrentMinorWave)
            BeginMinorWave(CurrentGlobalMajorWave, wave.MinorNumber);
        if (!wave.IsBeaten)
            return;
        _next++;
        if (_next < _waves.Length)
        {
            OfferBlessings(wave.Room);
            return;
        }
        SetState(WaveState.BossPortalReady);
        wave.Room.TryCompleteWaveBattle();
    }

    void PayFor(Enemy fallen)
    {
        int index = _foes.FindIndex(foe => foe.Now == fallen);
        if (index < 0)
            return;
        _foes.RemoveAt(index);
        if (_room == GameManager.Instance.CurrentRoom)
            ItemManager.Instance.AddGold(coinsForFoe);
    }
}
