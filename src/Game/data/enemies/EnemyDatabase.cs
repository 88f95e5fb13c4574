using Engine;

/// <summary>
/// All enemies and bosses, and which of them live in a stage. Of two records for one kind the first counts.
/// </summary>
public sealed class EnemyDatabase
{
    readonly Dictionary<int, EnemyData> _byID = [];

    public EnemyDatabase(IReadOnlyCollection<EnemyData> records)
    {
        enemyStringDatabase = new(
            records.Select(record => new EnemyInfoEntry
            {
                enemyType = record.enemyType,
                displayName = record.displayName,
            })
        );
        ILookup<bool, EnemyData> byRank = records.ToLookup(record => record.bossBattleSettings is not null);
        enemies = [.. byRank[false]];
        bosses = [.. byRank[true]];
        foreach (EnemyData record in enemies.Concat(bosses))
            _byID.TryAdd((int)record.enemyType, record);
    }

    public EnemyStringDatabase enemyStringDatabase { get; }
    public IReadOnlyList<EnemyData> enemies { get; }
    public IReadOnlyList<EnemyData> bosses { get; }

    public EnemyData? GetEnemyByID(int id) => _byID.GetValueOrDefault(id);

    /// <summary>
    /// The enemies of a stage that may be summoned into a fight. Two slimes never are: the mini slime comes out of
    /// larger ones, and their king is a boss.
    /// </summary>
    public List<EnemyData> GetSpawnableEnemies(StageType chapter)
    {
        var found = new List<EnemyData>(16);
        Collect(chapter, found, record => record.enemyType is not (EnemyType.MiniSlime or EnemyType.KingSlime));
        return found;
    }

    /// <summary>The enemies with which the rooms of a stage are filled.</summary>
    public void GetSpawnableEnemies(StageType chapter, List<EnemyData> outList)
    {
        outList.Clear();
        Collect(chapter, outList, _ => true);
    }

    public EnemyData? GetRandomBossForStage(StageType chapter, IChance? generator = null)
    {
        if (StageTypeConverter.IsEventStage(chapter))
            return EventEnemy(chapter);
        List<EnemyData> fitting = [.. Living(bosses, chapter)];
        if (fitting.Count == 0)
            fitting.AddRange(Living(bosses, StageType.Prison));
        return fitting.Count == 0 ? null : (generator ?? Game.Of<IChance>()).Pick(fitting);
    }

    void Collect(StageType chapter, List<EnemyData> found, Func<EnemyData, bool> fits)
    {
        if (StageTypeConverter.IsEventStage(chapter))
        {
            if (EventEnemy(chapter) is { } only)
                found.Add(only);
            return;
        }
        found.AddRange(Living(enemies, chapter).Where(fits));
        if (found.Count == 0 && chapter != StageType.Prison)
            found.AddRange(Living(enemies, StageType.Prison).Where(fits));
    }

    static IEnumerable<EnemyData> Living(IReadOnlyList<EnemyData> records, StageType chapter)
    {
        StageTypeWithFlag flag = StageTypeConverter.StageTypeToFlag(chapter);
        return records.Where(record => (record.spawnableChapters & flag) != 0);
    }

    /// <summary>Some event stages are about one enemy, which is their boss as well.</summary>
    EnemyData? EventEnemy(StageType chapter) =>
        chapter switch
        {
            StageType.GoldenGhoul or StageType.StoneDaily => GetEnemyByID((int)EnemyType.GoldenGhoul),
            StageType.BorderBlockade => GetEnemyByID((int)EnemyType.CalamityErosion),
            StageType.Stardust => GetEnemyByID((int)EnemyType.AstraGolem),
            _ => null,
        };
}
