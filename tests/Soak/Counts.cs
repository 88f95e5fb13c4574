/*
 * Plays a while with blessings that count, saves, and compares the hero with the one that a second
 * game loads from the same files. Run makes the pair of games for each seed, Play gives the
 * blessings and sets off what they count, and Describe turns strength and counters into one text.
 * The two texts must be equal, so whatever Describe leaves out isn't checked. A hero who is still
 * under some status is skipped, and another seed takes his place.
 */
using Engine;

/// <summary>
/// Some blessings count broken walls, healings, steps and the like. The game is closed at some moment and continued:
/// every counter must be what it was, and the hero as strong.
/// </summary>
static class Counts
{
    /// <summary>By then no poison weakens the hero any more.</summary>
    const float SecondsToRest = 6;

    static readonly IReadOnlyList<string> _names =
    [
        "decimal-system",
        "demolition-expert",
        "gas-mask",
        "glass-tome",
        "heavy-belt",
        "learning-device",
        "fortress",
        "acceleration-coil",
        "thick-meat",
    ];
    /// <summary>
    /// Compared beside the counters, since a counter could come back without the strength that it
    /// gives.
    /// </summary>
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
        int counted = 0,
            compared = 0;
        // Ends by the number of comparisons, not of seeds: with times = 3 and seed = 1, a hero
        // skipped at seed 2 means that seeds 1, 3 and 4 are compared.
        for (int time = seed; compared < times; time++)
        {
            var files = new ForgetfulFiles();
            string before;
            using (GameDriver driver = GameDriver.Start(seed: time, files: files))
            {
                RoomFights.Enter(driver, time, isNew: true, []);
                Player hero = GameManager.Instance.ActivePlayer;
                Play(driver, hero, new Random(time));
                // The hero is still poisoned, because a choice of cards has stopped the time. Poison isn't saved, so he
                // couldn't be compared.
                if (hero.ConditionHandler.HasAnyStatus())
                    continue;
                compared++;
                before = Describe(hero);
                // Only reported. It shows whether the blessings had counted anything at all, for
                // counters that are all zero would match trivially.
                counted += hero.currentPlayerBlesses.MyArtifacts.Values.Count(blessing =>
                    blessing.customStateValue > 0
                );
                // The text was taken before this save, and no further play lies between them.
                // FinishSaving has to come before the driver is disposed, as the next game reads
                // the same files.
                driver.Find<SaveLoadDataManager>().SaveRuntimeCheckpointAtGateway(immediate: true);
                driver.FinishSaving();
            }
            using (GameDriver driver = GameDriver.Start(seed: time + 1, files: files))
            {
                // Enters with the same number as before but not as new, so the saved run goes on.
                RoomFights.Enter(driver, time, isNew: false, []);
                string now = Describe(GameManager.Instance.ActivePlayer);
                if (now != before)
                    wrong.Add($"{time}: it was {before}\n and is {now}");
            }
        }
        Trials.Tell(
            new
            {
                times,
                seed,
                counted,
                wrong = wrong.Count,
            }
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    static void Play(GameDriver driver, Player hero, Random chance)
    {
        foreach (string name in _names)
            WonBlessing.Give(hero.currentPlayerBlesses, driver.Content.Get<Bless>(name), chance);
        var bot = new Bot(driver, chance) { TakesCards = false };
        // Lasts between 1 and 13 seconds of game time. The bot acts in the loop's last clause, so
        // it has its turn even when the body leaves early.
        for (
            double end = driver.Game.Clock.RealTime + 1 + chance.NextDouble() * 12;
            driver.Game.Clock.RealTime < end;
            bot.Step()
        )
        {
            driver.Step();
            // One step in sixty, on average, sets off one of the five events below.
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
                    hero.AttributeSystem.StackRetentionChance = chance.Next(2);
                    break;
            }
        }
        // A skill makes the hero stronger only while its key is held.
        foreach (Key key in (ReadOnlySpan<Key>)[Key.W, Key.A, Key.S, Key.D])
            driver.KeyUp(key);
        // The enemies go before the rest, so that they can't strike while his conditions wear off.
        GameManager.Instance.CurrentRoom?.KillAllEnemies();
        driver.Run(SecondsToRest);
    }

    /// <summary>
    /// Sorting by itemID keeps the order of the dictionary out of the text. Three decimals hide
    /// tiny differences of floats, and the invariant culture keeps the decimal point the same
    /// everywhere.
    /// </summary>
    static string Describe(Player hero) =>
        string.Join(
            " ",
            _strengths.Select(stat =>
                FormattableString.Invariant($"{stat} {hero.AttributeSystem.GetCalculateStat(stat):0.###}")
            )
        )
        + string.Concat(
            hero.currentPlayerBlesses.MyArtifacts.Values.OrderBy(blessing => blessing.BaseData.itemID)
                .Select(blessing =>
                    FormattableString.Invariant($", {blessing.BaseData.Name} {blessing.customStateValue:0.###}")
                )
        );
}
