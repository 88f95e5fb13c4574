/*
 * Finds the rooms of one wave level in a RoomDatabase, by template or by room number.
 * ResolveWaveRoomEntry gives the two wave rooms and ResolveBossRoomEntry the last one. Both take
 * only rooms of the type TrialOfBlasphemer and tell a boss room by the WaveModeBossRoom on its
 * template. They give null when no room fits.
 */
using Engine;

/// <summary>A level of the wave mode: two rooms of waves, then a boss.</summary>
public sealed class WaveModeStageDefinition
{
    /// <summary>Every fifth level is played in other rooms.</summary>
    const int SpecialLevelStep = 5;
    const int FirstSpecialRoomNumber = 2;

    public int level = 1;
    public Template? roomPrefab;
    public Template? bossRoomPrefab;
    public EnemyType boss = EnemyType.KingSlime;

    /// <summary>The stage whose look the rooms take on; None leaves them as they are.</summary>
    public StageType theme;
    public WaveModeConfig? config;
    public List<StageClearRewardEntry> firstClearRewards = [];

    public int Level => level;
    public EnemyType Boss => boss;
    public StageType Theme => theme;
    public WaveModeConfig? Config => config;
    public IReadOnlyList<StageClearRewardEntry> FirstClearRewards => firstClearRewards;

    public bool HasWaves => config is { firstFloor.majorWaves.Length: > 0, secondFloor.majorWaves.Length: > 0 };
    public bool HasBossRoom => bossRoomPrefab is not null && IsBossRoom(bossRoomPrefab);

    public RoomPrefabEntry? ResolveRoomEntry(RoomDatabase database) => Find(database, roomPrefab);

    /// <param name="waveFloorIndex">0 or 1.</param>
    public RoomPrefabEntry? ResolveWaveRoomEntry(RoomDatabase database, int waveFloorIndex)
    {
        if (waveFloorIndex is not (0 or 1))
            return null;
        // Level 3 gets the numbers 0 and 1 for its two floors, level 5 or 10 gets 2 and 3.
        int number = waveFloorIndex + (level % SpecialLevelStep == 0 ? FirstSpecialRoomNumber : 0);
        // Number 0 stands for the level's own roomPrefab, which must also have the number 0 in the
        // database. The other numbers are looked up without regard to the template.
        if (number == 0)
            return ResolveRoomEntry(database) is { roomNumber: 0 } own ? own : null;
        // Boss rooms share the room type, so one with the same number has to be passed over.
        return Array.Find(database.allRooms, room =>
            room.roomNumber == number && IsWaveRoom(room) && !IsBossRoom(room.prefab)
        );
    }

    public RoomPrefabEntry? ResolveBossRoomEntry(RoomDatabase database) =>
        HasBossRoom ? Find(database, bossRoomPrefab) : null;

    static RoomPrefabEntry? Find(RoomDatabase database, Template? template) =>
        Array.Find(database.allRooms, room => room.prefab == template && IsWaveRoom(room));

    static bool IsWaveRoom(RoomPrefabEntry room) => room.roomType == RoomType.TrialOfBlasphemer;

    static bool IsBossRoom(Template template) => template.Get<WaveModeBossRoom>() is not null;
}
