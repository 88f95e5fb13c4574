/// <summary>What comes in the two wave rooms of a level, and how strong its boss is.</summary>
[Folder("modes/wave-sets")]
public sealed class WaveModeConfig : ContentRecord, IChecked
{
    /// <summary>How many totems a wave room has. Enemies come out of them.</summary>
    public const int TotemCount = 4;

    public float bossHealthMultiplier = 1;
    public float bossAttackMultiplier = 1;
    public FloorWaves firstFloor = new();
    public FloorWaves secondFloor = new();

    public FloorWaves? GetFloor(int floorIndex) =>
        floorIndex switch
        {
            0 => firstFloor,
            1 => secondFloor,
            _ => null,
        };

    /// <summary>A wave that can't be played would hold up the whole run.</summary>
    public void Check(ContentCheck check)
    {
        check.That(bossHealthMultiplier > 0, bossHealthMultiplier);
        check.That(bossAttackMultiplier > 0, bossAttackMultiplier);
        foreach (
            (FloorWaves floor, string name) in new[]
            {
                (firstFloor, nameof(firstFloor)),
                (secondFloor, nameof(secondFloor)),
            }
        )
            for (int i = 0; i < floor.majorWaves.Length; i++)
                if (!floor.majorWaves[i].IsPlayable)
                    check.Mistake($"major wave {i + 1} needs minor waves that last, and monsters in every spawn", name);
    }

    public sealed class FloorWaves
    {
        /// <summary>The waves come one after another, with a blessing before each.</summary>
        public MajorWave[] majorWaves = [];
    }

    public sealed class MajorWave
    {
        /// <summary>A wave never ends sooner, even with all enemies dead.</summary>
        public float minimumDurationSeconds;
        public MinorWave[] minorWaves = [];

        public bool IsPlayable =>
            minimumDurationSeconds >= 0
            && minorWaves.Length > 0
            && Array.TrueForAll(minorWaves, minor =>
                minor.durationSeconds > 0
                && Array.TrueForAll(minor.spawnWaves, spawn =>
                    spawn.delayBeforeSeconds >= 0 && spawn.monsters.Length > 0
                )
            );
    }

    public sealed class MinorWave
    {
        /// <summary>
        /// The next one begins after it. The last one ends soon after its last monsters have come, or the player would
        /// wait in an empty room.
        /// </summary>
        public float durationSeconds = 30;
        public SpawnWave[] spawnWaves = [];
    }

    public sealed class SpawnWave
    {
        /// <summary>Counted from the previous spawn.</summary>
        public float delayBeforeSeconds = 1;

        /// <summary>
        /// One monster for each totem. If there are more monsters than totems, some of them are drawn.
        /// </summary>
        public MonsterEntry[] monsters = [];
    }

    public sealed class MonsterEntry
    {
        public EnemyType enemyType = EnemyType.Ghoul;
        public float healthMultiplier = 1;
        public float attackMultiplier = 1;
    }
}
