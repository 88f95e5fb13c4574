using Engine;

/// <summary>The rooms in which foes come in waves. Several small waves make a large one.</summary>
public partial class WaveModeManager : Singleton<WaveModeManager>
{
    public enum WaveState { Waiting = 0, InWave = 1, BossPortalReady = 2 }

    public WaveState CurrentState { get; private set; }

    /// <summary>From 1, through all floors; 0 when none runs.</summary>
    public int CurrentGlobalMajorWave { get; private set; }
    public int CurrentMinorWave { get; private set; }

    /// <summary>The whole room is seen.</summary>
    public bool IsViewActive { get; set; }

    public static bool FullVisibilityActive => Instance is { IsViewActive: true };

    /// <summary>Null while no chapter is chosen.</summary>
    public WaveModeStageDefinition? GetSelectedStage() => SaveLoadDataManager.Instance?.Progress is not { } progress ? null
        : Game.Find<Content>()?.All<WaveModeChapterDefinition>().FirstOrDefault(chapter => chapter.ChapterId == progress.selectedWaveModeChapterId)?.GetStage(progress.selectedEventModeLevel);

    public event Action<WaveState>? StateChanged;

    /// <summary>The hero has trodden on the plate.</summary>
    public Action? waveStartEvent;

    /// <summary>With the numbers of the large wave and of the small one.</summary>
    public event Action<int, int>? MinorWaveStarted;

    readonly List<Ref<Enemy>> _foes = [];

    /// <summary>Foes of the waves who are still alive.</summary>
    public int LivingEnemies
    {
        get
        {
            _foes.RemoveAll(static foe => foe.Now is not { IsDie: false });
            return _foes.Count;
        }
    }

    public void TrackWaveEnemy(Enemy enemy, RoomController room)
    {
        if (enemy.isSummonedEnemy && room.IsWaveBattleRoom && !_foes.Exists(foe => foe.Now == enemy)) _foes.Add(enemy);
    }

    public void SetState(WaveState state)
    {
        if (state != WaveState.InWave) (CurrentGlobalMajorWave, CurrentMinorWave) = (0, 0);
        CurrentState = state;
        StateChanged?.Invoke(state);
    }

    public void BeginMinorWave(int majorWave, int minorWave)
    {
        if (CurrentState != WaveState.InWave) SetState(WaveState.InWave);
        (CurrentGlobalMajorWave, CurrentMinorWave) = (majorWave, minorWave);
        MinorWaveStarted?.Invoke(majorWave, minorWave);
    }

    protected override void SceneLeft()
    {
        IsViewActive = false;
        (_offeringRoom, _chosen) = (null, null);
        _foes.Clear();
        SetState(WaveState.Waiting);
    }
}
