/// <summary>A hero and a boss in the room of his stage, where he keeps all his health or has lost half of it.</summary>
sealed class BossDuels(EnemyData kind, StageType stage, float health) : Duel(kind.prefab.Name)
{
    const float SecondHalf = 0.45f;

    /// <summary>
    /// The stages come from the scene of the bosses, the bosses from Living. Each pair gives two
    /// duels that differ only in the share of health at which Step holds the boss, 1 or 0.45.
    /// </summary>
    public static IEnumerable<Duel> All(Content content)
    {
        foreach ((EnemyData boss, StageType stage) in Living(content))
        {
            yield return new BossDuels(boss, stage, 1);
            yield return new BossDuels(boss, stage, SecondHalf);
        }
    }

    /// <summary>Each boss, with a stage on which he lives.</summary>
    public static IEnumerable<(EnemyData Boss, StageType Stage)> Living(Content content)
    {
        var kinds = new EnemyDatabase([.. content.All<EnemyData>()]);
        foreach (StageType stage in BossFights.StagesWithBoss())
        {
            StageTypeWithFlag flag = StageTypeConverter.StageTypeToFlag(stage);
            // HasFlag(None) is true for any value, so a stage without a flag of its own would
            // match all bosses. The database picks one for it instead, and a pick of null is left
            // out below.
            EnemyData?[] living =
                flag == StageTypeWithFlag.None
                    ? [kinds.GetRandomBossForStage(stage)]
                    : [.. kinds.bosses.Where(boss => boss.spawnableChapters.HasFlag(flag))];
            foreach (EnemyData? boss in living)
                if (boss is not null)
                    yield return (boss, stage);
        }
    }

    public override GameDriver Begin(int seed)
    {
        GameDriver driver = GameDriver.Start(seed: seed);
        // Naming the kind puts this boss in place of the one the room would have spawned.
        BossFights.Begin(driver, stage, seed, kind.enemyType);
        return driver;
    }

    public override void Step(GameDriver driver, WarningWatch watch)
    {
        // Other foes in the room keep their health.
        foreach (Enemy foe in GameManager.Instance.CurrentRoom.SpawnedEnemies)
            if (foe is EnemyBoss { HealthSystem: var own } boss && boss.enemyType == kind.enemyType)
            {
                if (own.MaxHp < FoeDuels.Health)
                    FoeDuels.Strengthen(boss);
                // Set again at each step, so the hero's blows never add up. It comes after
                // Strengthen because the share is taken of the new MaxHp: 0.45 of 1000 is 450.
                own.SetCurrentHealth(own.MaxHp * health, 0);
            }
    }
}
