/*
 * Answers the wave manager's start event by having each totem in the current room call foes, then
 * checks on every update whether the fight is over and sets the manager back to waiting.
 */
using Engine;

/// <summary>Where foes come in waves, the plate calls some out of each totem. A wave ends with its last foe.</summary>
public sealed class TriedWaves : Component
{
    protected override void Enabled()
    {
        if (WaveModeManager.Instance is { } waves) waves.waveStartEvent += BeginWave;
    }

    protected override void Disabled()
    {
        if (WaveModeManager.TryGetInstance(out WaveModeManager? waves)) waves.waveStartEvent -= BeginWave;
    }

    protected override void Update()
    {
        // Right after the start no foe may be alive yet, so a totem that still has some to call
        // keeps the wave open; without that check the wave could end before it began.
        if (WaveModeManager.Instance is { CurrentState: WaveModeManager.WaveState.InWave, LivingEnemies: 0 } waves && !Totems().Exists(totem => totem.HasPendingMonsterSpawn)) waves.SetState(WaveModeManager.WaveState.Waiting);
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
