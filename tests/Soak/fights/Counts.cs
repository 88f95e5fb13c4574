using Engine;

/// <summary>
/// Some blessings count broken walls, healings, steps and the like, and the hero grows stronger with them. The game is
/// closed at some moment and continued: every counter must be what it was, and the hero as strong. The counters of all
/// other blessings are tried by <see cref="BlessedRooms"/>.
/// </summary>
static class Counts
{
    /// <summary>By then no poison weakens the hero any more.</summary>
    const float SecondsToRest = 6;

    /// <summary>More than any blessing needs for its first step.</summary>
    const float SomeCount = 100;

    /// <summary>So many heroes in a row are never all unfit to be compared.</summary>
    const int MostTries = 20;

    /// <summary>
    /// They don't make the hero stronger by their number alone: two keep their stacks for his next charge, and the
    /// third keeps the health that he has won.
    /// </summary>
    static readonly IReadOnlyList<string> _special = ["fortress", "acceleration-coil", "thick-meat"];
    static readonly IReadOnlyList<StatType> _strengths =
    [
        StatType.Hp,
        StatType.Attack,
        StatType.CriticalRate,
        StatType.CriticalDamage,
    ];

    [Trial(
        "--counts",
        "lets blessings count for a while, closes the game, and checks that every counter goes on and the "
            + "hero is as strong"
    )]
    public static int Run(int times = 3, int seed = 1)
    {
        var wrong = new Findings();
        string[] names = [.. FindGrowing(), .. _special];
        int counted = 0,
            compared = 0;
        for (int time = seed; compared < times && time < seed + times * MostTries; time++)
        {
            var files = new ForgetfulFiles();
            string before;
            using (GameDriver driver = GameDriver.Start(seed: time, files: files))
            {
                RoomFights.Enter(driver, time, isNew: true, []);
                Player hero = GameManager.Instance.ActivePlayer;
                Play(driver, hero, names, new Random(time));
                // The hero is still poisoned, because a choice of cards has stopped the time. Poison isn't saved, so he
                // couldn't be compared.
                if (hero.ConditionHandler.HasAnyStatus())
                    continue;
                compared++;
                before = Describe(hero);
                counted += hero.currentPlayerBlesses.MyArtifacts.Values.Count(blessing =>
                    blessing.customStateValue > 0
                );
                driver.Find<SaveLoadDataManager>().SaveRuntimeCheckpointAtGateway(immediate: true);
                driver.FinishSaving();
            }
            using (GameDriver driver = GameDriver.Start(seed: time + 1, files: files))
            {
                RoomFights.Enter(driver, time, isNew: false, []);
                string now = Describe(GameManager.Instance.ActivePlayer);
                if (now != before)
                    wrong.Add($"{time}: it was {before}\n and is {now}");
            }
        }
        wrong.Expect(compared == times, $"only {compared} of {times} heroes could be compared");
        wrong.Expect(counted > 0, "no blessing has counted anything");
        return wrong.Tell(
            new
            {
                times,
                seed,
                blessings = names.Length,
                counted,
            }
        );
    }

    /// <summary>All blessings that make the hero stronger the more they have counted.</summary>
    static string[] FindGrowing()
    {
        using GameDriver driver = GameDriver.Start("ground");
        Player hero = driver.Put<Player>("warrior", 4, 4);
        return
        [
            .. driver
                .Content.All<Bless>()
                .Where(record => StrengthWith(record, count: 0) != StrengthWith(record, SomeCount))
                .Select(record => record.Name),
        ];

        string StrengthWith(Bless record, float count)
        {
            var blessing = new BlessInstance(record, -1) { customStateValue = count };
            hero.currentPlayerBlesses.AddBlessing(blessing);
            hero.currentPlayerBlesses.ReapplyAllBuffs();
            string strength = Strength(hero);
            hero.currentPlayerBlesses.RemoveBlessing(blessing.InstanceID);
            return strength;
        }
    }

    static void Play(GameDriver driver, Player hero, string[] names, Random chance)
    {
        foreach (string name in names)
            WonBlessing.Give(hero.currentPlayerBlesses, driver.Content.Get<Bless>(name), chance);
        var bot = new Bot(driver, chance) { TakesCards = false };
        for (
            double end = driver.Game.Clock.RealTime + 1 + chance.NextDouble() * 12;
            driver.Game.Clock.RealTime < end;
            bot.Step()
        )
        {
            driver.Step();
            if (chance.Next(60) > 0)
                continue;
            switch (chance.Next(5))
            {
                case 0:
                    EventManager.Instance.BroadcastWallBroken();
                    break;
                case 1:
                    ItemManager.Instance.AddGold(chance.Next(-5, 20));
                    break;
                case 2:
                    hero.HealthSystem.Heal(chance.Next(30));
                    break;
                case 3:
                    EventManager.Instance.OnConsumableItemAcquired?.Invoke(ConsumableEffectType.Heal);
                    break;
                default:
                    int kept = chance.Next(2);
                    hero.AttributeSystem.Tune(hero, tuning => tuning.StackRetentionChance = kept);
                    break;
            }
        }
        // A skill makes the hero stronger only while its key is held.
        foreach (Key key in (ReadOnlySpan<Key>)[Key.W, Key.A, Key.S, Key.D])
            driver.KeyUp(key);
        GameManager.Instance.CurrentRoom?.KillAllEnemies();
        driver.Run(SecondsToRest);
    }

    static string Strength(Player hero) =>
        string.Join(
            " ",
            _strengths.Select(stat =>
                FormattableString.Invariant($"{stat} {hero.AttributeSystem.GetCalculateStat(stat):0.###}")
            )
        );

    static string Describe(Player hero) =>
        Strength(hero)
        + string.Concat(
            hero.currentPlayerBlesses.MyArtifacts.Values.OrderBy(blessing => blessing.BaseData.itemID)
                .Select(blessing =>
                    FormattableString.Invariant($", {blessing.BaseData.Name} {blessing.customStateValue:0.###}")
                )
        );
}
