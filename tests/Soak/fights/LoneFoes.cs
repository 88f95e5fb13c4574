/// <summary>
/// A hero meets each regular foe alone on plain floor, where foes are as strong as their own numbers say. It shows who
/// only soaks up blows, and who can be beaten by striking alone.
/// </summary>
static class LoneFoes
{
    const int Size = 7;
    const float LongestSeconds = 60,
        RestSeconds = 4;

    /// <param name="attack">
    /// Left out, the hero is as strong against these foes as a new player is on the fifth floor of the first stage.
    /// </param>
    /// <param name="only">Only these foes, by the names of their files; without it all.</param>
    [Trial(
        "--foes",
        "lets a careful and a careless bot of that strength fight each regular foe alone, or only NAME,NAME, and "
            + "reports how many blows and seconds it takes, how often the foe attacks, and what part of the hero's "
            + "health it takes"
    )]
    public static int Run(int attack = 18, int health = 235, int times = 5, string[]? only = null)
    {
        foreach (string foe in only ?? All())
            Trials.Tell(
                new
                {
                    foe,
                    careful = Sum(foe, isCareful: true),
                    careless = Sum(foe, isCareful: false),
                }
            );
        return 0;

        string Sum(string foe, bool isCareful)
        {
            Meeting[] met = [.. Enumerable.Range(1, times).Select(seed => Fight(foe, seed, isCareful, attack, health))];
            return $"{met.Average(static one => one.Blows):0.0} blows, {met.Average(static one => one.Seconds):0.0} s, "
                + $"{met.Average(static one => one.Attacks):0.0} attacks, "
                + $"{met.Average(static one => one.Hits):0.0} hit, "
                + $"{met.Average(static one => one.Lost):P0} lost";
        }
    }

    static string[] All()
    {
        using GameDriver driver = GameDriver.Start("ground");
        return
        [
            .. driver
                .Content.All<EnemyData>()
                .Where(static kind => kind.bossBattleSettings is null)
                .Select(static kind => kind.prefab.Name)
                .Order(StringComparer.Ordinal),
        ];
    }

    static Meeting Fight(string kind, int seed, bool isCareful, int attack, int health)
    {
        using GameDriver driver = GameDriver.Start("ground", seed).LayFloor(Size, Size);
        RoomController room = driver.EnterRoom();
        Player hero = driver.Put<Player>("warrior", Size / 2, 0);
        hero.AttributeSystem.SetBaseStat(StatType.Attack, attack);
        hero.AttributeSystem.SetBaseStat(StatType.Hp, health);
        hero.AttributeSystem.ForceRecalculate();
        hero.HealthSystem.RestoreFullHealth();
        double lost = 0;
        int blows = 0,
            attacks = 0,
            hits = 0;
        hero.HealthSystem.OnDamaged += hit =>
        {
            lost += hit.Taken;
            hits++;
            hero.HealthSystem.RestoreFullHealth();
        };
        Enemy foe = driver.Put<Enemy>(kind, Size / 2, Size / 2);
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        foe.HealthSystem.OnBeforeDamageTaken += _ =>
        {
            blows++;
            return false;
        };
        foe.AttackSystem.onActionAttackPerformed += (_, _) => attacks++;
        // In a room the hero is rarely there before a foe is awake and its first attack ready.
        foe.SetAIEnabled(false);
        driver.Run(RestSeconds);
        foe.SetAIEnabled(true);
        var watch = new WarningWatch(driver, hero);
        var bot = new Duelist(driver, watch, isCareful, new Random(seed));
        double start = driver.Game.Clock.Time;
        while (room.HasLivingEnemies && driver.Game.Clock.Time < start + LongestSeconds)
        {
            driver.Step();
            watch.Step();
            bot.Step();
        }
        return new(blows, driver.Game.Clock.Time - start, attacks, hits, lost / health);
    }

    readonly record struct Meeting(int Blows, double Seconds, int Attacks, int Hits, double Lost);
}
