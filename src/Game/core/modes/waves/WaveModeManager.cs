using Engine;

/// <summary>
/// The rooms in which foes come in waves. Several small waves make a large one, which begins when the hero treads on
/// the plate. What happens in one room stands in <see cref="WaveRun"/>.
/// </summary>
public partial class WaveModeManager : Singleton<WaveModeManager>
{
    public enum WaveState
    {
        Waiting = 0,
        InWave = 1,
        BossPortalReady = 2,
    }

    public float cameraViewMultiplier = 1.4f;

    readonly WholeRoomView _view = new();
    readonly List<Ref<Enemy>> _foes = [];
    readonly WaveRun _run;

    public WaveModeManager() => _run = new(this);

    public WaveState CurrentState { get; private set; }

    /// <summary>From 1, through all floors; 0 when none runs.</summary>
    public int CurrentGlobalMajorWave { get; private set; }
    public int CurrentMinorWave { get; private set; }

    public static bool FullVisibilityActive => Instance._view.IsOn;

    static RoomController? Here =>
        GameManager.Instance.CurrentState == GameManager.GameState.InRun
        && GameManager.Instance.CurrentRoom is { IsAlive: true } room
            ? room
            : null;

    public event Action<WaveState>? StateChanged;

    /// <summary>The hero has trodden on the plate.</summary>
    public Action? waveStartEvent;

    /// <summary>With the numbers of the large wave and of the small one.</summary>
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

    /// <summary>All waves of that room are beaten.</summary>
    public bool CanEnterBossRoom(RoomController room) => CurrentState == WaveState.BossPortalReady && room == _run.Room;

    public void TrackWaveEnemy(Enemy enemy, RoomController room)
    {
        if (enemy.isSummonedEnemy && room.IsWaveBattleRoom && !_foes.Exists(foe => foe.Now == enemy))
            _foes.Add(enemy);
    }

    public void SetState(WaveState state)
    {
        if (state != WaveState.InWave)
        {
            CurrentGlobalMajorWave = 0;
            CurrentMinorWave = 0;
            _run.CallOff();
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

    /// <summary>Says over the fight what is to be done now.</summary>
    public void Describe()
    {
        if (_run.Room is null)
            return;
        PopupCanvasManager.InstanceOrNone?.SetEventModeDescription(
            CurrentState switch
            {
                WaveState.Waiting => Game.Of<Texts>().Get("wave.plate"),
                WaveState.BossPortalReady => Game.Of<Texts>().Get("wave.portal"),
                _ => "",
            }
        );
    }

    /// <summary>Those who still live are worth nothing once the hero is elsewhere.</summary>
    internal void ForgetFoes() => _foes.Clear();

    protected override void Enabled()
    {
        waveStartEvent += _run.Begin;
        EventManager.Instance.OnEnemyDied += Fell;
    }

    protected override void Update()
    {
        _run.Enter(Here is { IsWaveBattleRoom: true } room ? room : null);
        _run.Advance(Clock.Delta);
    }

    protected override void LateUpdate()
    {
        if (Here is { IsWaveBattleRoom: true } or { IsWaveBossRoom: true })
            _view.Show(CameraController.Instance, cameraViewMultiplier, isLit: true);
        else
            _view.End();
    }

    protected override void Disabled()
    {
        waveStartEvent -= _run.Begin;
        EventManager.Instance.OnEnemyDied -= Fell;
        _run.Enter(null);
        _view.End();
    }

    protected override void SceneLeft()
    {
        _run.Enter(null);
        _view.End();
        _offeringRoom = null;
        _chosen = null;
        SetState(WaveState.Waiting);
    }

    /// <summary>Each foe of the waves is worth a coin.</summary>
    void Fell(Enemy enemy)
    {
        for (int i = 0; i < _foes.Count; i++)
            if (_foes[i].Now == enemy)
            {
                _foes.RemoveAt(i);
                if (_run.Room is { } room && room == GameManager.Instance.CurrentRoom)
                    ItemManager.Instance.AddGold(1);
                return;
            }
    }
}
