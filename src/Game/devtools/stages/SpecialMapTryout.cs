using System.Numerics;
using Engine;

/// <summary>
/// Sends the hero into the special maps. N goes on to the next, K fells all foes, M lays a summoning mark before the hero. Where
/// foes come in waves, the plate calls some out of each totem; B says that all waves are over.
/// </summary>
public sealed class SpecialMapTryout : Tryout
{
    public required Text mapName;
    public required Template mark;

    /// <summary>Of those maps, the one that it begins with.</summary>
    public int first;

    SpecialMapRegistry.Entry[] _maps = [];

    protected override void Created()
    {
        _maps = StageManager.Instance?.specialMapRegistry?.entries ?? [];
        On("next map", Key.N, () => Begin(1));
        On("fell foes", Key.K, () => GameManager.Instance?.CurrentRoom?.KillAllEnemies());
        On("summoning mark", Key.M, LayMark);
        On("waves are over", Key.B, () => WaveModeManager.Instance?.SetState(WaveModeManager.WaveState.BossPortalReady));
    }

    protected override void Enabled()
    {
        if (WaveModeManager.Instance is { } waves) waves.waveStartEvent += BeginWave;
    }

    protected override void Disabled()
    {
        if (WaveModeManager.TryGetInstance(out WaveModeManager? waves)) waves.waveStartEvent -= BeginWave;
    }

    protected override void Started() => Begin(0);

    /// <summary>A wave ends with its last foe.</summary>
    protected override void Update()
    {
        if (WaveModeManager.Instance is { CurrentState: WaveModeManager.WaveState.InWave, LivingEnemies: 0 } waves && !Totems().Exists(totem => totem.HasPendingMonsterSpawn)) waves.SetState(WaveModeManager.WaveState.Waiting);
    }

    void Begin(int further)
    {
        if (_maps.Length == 0 || GameManager.Instance is not { onTransition: false }) return;
        first = (first + further) % _maps.Length;
        GameModeType mode = _maps[first].gameMode;
        mapName.Value = mode.ToString();
        WaveModeManager.Instance?.SetState(WaveModeManager.WaveState.Waiting);
        BorderBlockadeService.PendingRun = mode == GameModeType.BorderBlockade ? new() { config = Game.Of<Content>().All<BorderBlockadeSeasonConfig>().First() } : null;
        StageEntry.Begin(mode);
    }

    void LayMark()
    {
        if (GameManager.Instance?.ActivePlayer is not { ThisGrid: { } cell } hero || GridRepository.Instance?.GetGridInDirection(cell, hero.Direction) is not { IsWalkable: true } before) return;
        SceneObject made = Pool.Get(mark, new Vector2(before.x, before.y));
        if (made.Get<EnemySummonSpawner>()?.Initialize(before) != true) Pool.Return(made);
    }

    void BeginWave()
    {
        if (WaveModeManager.Instance is not { } waves || GameManager.Instance?.CurrentRoom is not { } room) return;
        waves.BeginMinorWave(1, 1);
        WaveModeConfig.MonsterEntry[] monsters = waves.GetSelectedStage()?.config?.firstFloor.majorWaves[0].minorWaves[0].spawnWaves.FirstOrDefault()?.monsters ?? [];
        foreach (WaveMonsterTotem totem in Totems()) totem.SpawnMonsters(monsters, room);
    }

    static List<WaveMonsterTotem> Totems()
    {
        var totems = new List<WaveMonsterTotem>();
        GameManager.Instance?.CurrentRoom?.Object.GetAllInChildren(totems);
        return totems;
    }
}
