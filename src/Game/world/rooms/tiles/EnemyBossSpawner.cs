using Engine;

/// <summary>Marks the place of the room's boss.</summary>
public sealed class EnemyBossSpawner : Component, ITileMark
{
    public void Place(Grid cell, RoomController room)
    {
        if (Choose(cell, room) is { } boss)
            FoeChoice.Expect(boss, "boss", cell, room);
    }

    /// <summary>In the wave mode the boss of the chosen level, elsewhere one who lives in the stage.</summary>
    static EnemyData? Choose(Grid cell, RoomController room)
    {
        EnemyDatabase foes = DataManager.Instance.EnemyDB;
        if (room.IsWaveBossRoom)
            return WaveModeManager.Instance.GetSelectedStage() is { } level ? foes.GetEnemyByID((int)level.boss) : null;
        return foes.GetRandomBossForStage(
            room.GetEffectiveStageType(),
            RoomRngKeyUtility.CreateDeterministicTileRandom(room.roomData, "boss_pick", cell.pos)
        );
    }
}
