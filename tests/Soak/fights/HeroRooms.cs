/*
 * Sends each hero through rooms with the same numbers and compares his time and deaths with the
 * Warrior's. For each hero it first measures what a step costs while he rests, then plays each
 * room in a new game and adds up the results. Clear raises the hero's strength to that of the
 * stage, lets one bot fight and another answer what the game asks, and gives up after a time
 * limit. Slow and weak heroes are only listed, while errors and rooms that can't be cleared make
 * the trial fail.
 */
using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>
/// A bot clears the same rooms with each hero, to compare them. A hero who falls rises at once, so that each sees the
/// end of every room.
/// </summary>
static class HeroRooms
{
    /// <summary>
    /// Seconds of the game's clock for a single room. Clear throws when they have passed.
    /// </summary>
    const double LongestSeconds = 240;

    /// <param name="from">How many rooms to skip first. Later rooms belong to later stages.</param>
    /// <param name="only">
    /// Only these heroes; without them all. The Warrior always plays, since the others are compared with him.
    /// </param>
    [Trial(
        "--heroes",
        "lets a bot fight through the same rooms with each hero, or only with NAME,NAME, and compares time and "
            + "deaths with the Warrior's"
    )]
    public static int Run(int rooms = 1, int from = 0, string[]? only = null)
    {
        // The names are in small letters, as the comparison with "warrior" below needs them.
        only ??=
        [
            .. Enum.GetValues<PlayerType>()
                .Where(HeroRecords.IsHero)
                .Select(type => type.ToString().ToLowerInvariant()),
        ];
        var results = new List<Result>();
        // The Warrior is taken out of the list and put in front, so he plays once and his result
        // is there before the others need it.
        foreach (string hero in only.Where(name => name != "warrior").Prepend("warrior"))
        {
            Result result = Fight(hero, from, rooms);
            // The list is still empty after the Warrior's own fight, so he keeps the default
            // ratios of 1.
            if (results is [var warrior, ..])
            {
                result.TimesAsLong = Math.Round(result.Seconds / warrior.Seconds, 2);
                // A Warrior without deaths counts as having one, which avoids a division by zero.
                // Three deaths against his none give 3, and the hero is listed as weak.
                result.TimesTheDeaths = Math.Round(result.Deaths / (double)Math.Max(1, warrior.Deaths), 2);
            }
            results.Add(result);
            Console.Error.WriteLine(JsonSerializer.Serialize(result));
        }
        Trials.Tell(
            new
            {
                rooms,
                slow = Names(result => result.TimesAsLong > 1.5),
                weak = Names(result => result.TimesTheDeaths > 2),
                wrong = results.Sum(result => result.Wrong.Count),
            }
        );
        return results.Exists(result => result.Wrong.Count > 0) ? 1 : 0;

        string[] Names(Func<Result, bool> chosen) => [.. results.Where(chosen).Select(result => result.Hero)];
    }

    /// <summary>
    /// A room that throws is noted, and the next one is played. Its time isn't added, because Clear
    /// never returned one, but the deaths in it have already been counted.
    /// </summary>
    static Result Fight(string hero, int from, int rooms)
    {
        var result = new Result(hero) { RestingMicroseconds = MeasureRest(hero) };
        for (int room = from; room < from + rooms; room++)
            try
            {
                Fight(result, room);
            }
            catch (Exception problem)
            {
                result.Wrong.Add($"room {room}: {problem.Message}");
            }
        return result;
    }

    /// <summary>
    /// How many microseconds a step takes while a hero only stands there, with everything that twenty blows have given
    /// him.
    /// </summary>
    static double MeasureRest(string name)
    {
        // Ten rounds of five game seconds are timed, and the quickest counts, since other work on
        // the machine can only make a round longer.
        const int Blows = 20,
            Rounds = 10;
        const float RoundSeconds = 5;
        using GameDriver driver = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = driver.Put<Player>(name, 1, 1);
        // The progress is entered before the hero is initialised again below, so that it's there
        // when he is set up.
        driver
            .Find<SaveLoadDataManager>()
            .Server.characterProgress.Add(new() { type = hero.playerType, breakthroughLevel = 5 });
        hero.PlayerInitializeFromRuntime(driver[1, 1], preserveCombatVitals: false);
        Enemy foe = driver.Put<Enemy>("skeleton", 2, 1);
        // The foe only serves as a target: it doesn't act, and it outlives all blows.
        foe.SetAIEnabled(false);
        foe.HealthSystem.SetCheatImmortal(true);
        for (int blow = 0; blow < Blows; blow++)
            driver.Press(Key.D, 0.5f);
        // One round passes untimed, so what the last blow has started can settle first.
        driver.Run(RoundSeconds);
        double best = double.MaxValue;
        for (int round = 0; round < Rounds; round++)
        {
            long start = Stopwatch.GetTimestamp();
            driver.Run(RoundSeconds);
            // Turns the time of a round into that of a step. If a step were 0.01 s, five seconds
            // would be 500 steps, and 4000 microseconds would give 8.
            best = Math.Min(best, Stopwatch.GetElapsedTime(start).TotalMicroseconds * Clock.StepSeconds / RoundSeconds);
        }
        return Math.Round(best, 1);
    }

    /// <summary>
    /// The room's number is also the seed of the game and of both bots, so each hero meets the same
    /// start. Deaths are added as they happen, and the time only when the room is cleared.
    /// </summary>
    static void Fight(Result result, int seed)
    {
        using GameDriver driver = GameDriver.Start(seed: seed);
        RoomController room = RoomFights.Enter(driver, seed, isNew: true, result.Hero, []);
        result.Seconds += Clear(driver, room, seed, () => result.Deaths++);
        result.Wrong.AddRange(driver.Log.Errors.Select(error => $"room {seed}: {error}"));
        driver.Log.Errors.Clear();
    }

    /// <summary>Fights until the room is cleared, and returns how many seconds that took.</summary>
    internal static double Clear(GameDriver driver, RoomController room, int seed, Action fell)
    {
        Player hero = GameManager.Instance.ActivePlayer;
        AttributeSystem stats = hero.AttributeSystem;
        HealthSystem health = hero.HealthSystem;
        // The hero is as strong as the foes of that stage require.
        float power =
            BossFights.PowerOf(driver.Content, driver.Find<SaveLoadDataManager>().CurrentStage)
            / BossFights.PowerOf(driver.Content, StageType.Prison);
        // The modifier is what comes on top: if the stage asks for three times the power of the
        // Prison, 3 - 1 = 2 is added as a share. In the Prison itself it's 0.
        stats.AddModifier(StatType.Attack, new(power - 1, ModifierType.Percent, driver, StatModifierLayer.Etc));
        stats.AddModifier(StatType.Hp, new(power - 1, ModifierType.Percent, driver, StatModifierLayer.Etc));
        // The new maximum has to be worked out before the health is filled up, or the hero would
        // start with the old one.
        stats.ForceRecalculate();
        health.RestoreFullHealth();
        // Reports the fall to the caller, and fills the health up through After instead of within
        // the hit.
        health.OnFatalDamage += _ =>
        {
            fell();
            hero.After(0, health.RestoreFullHealth);
            return true;
        };
        var bot = new Brawler(driver, hero, new Random(seed));
        // Cards would make it impossible to compare the heroes.
        var answers = new Bot(driver, new Random(seed)) { TakesCards = false };
        double start = driver.Game.Clock.RealTime;
        while (!room.IsCleared)
        {
            // The message holds what is needed to see why the hero is stuck: a question left open,
            // a pause, a popup or a foe out of reach. The caller notes it as this room's problem.
            if (driver.Game.Clock.RealTime > start + LongestSeconds)
                throw new TimeoutException(
                    $"{room} can't be cleared: the hero on {hero.ThisGrid} never got {RoomFights.FoesLeft(room)}"
                        + $", state={hero.CurrentState}, health={hero.CurrentHp}, asked={answers.IsAsked}, "
                        + $"paused={driver.Find<GameManager>().InGamePlayPauseCheck()}, "
                        + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}, scale={driver.Game.Clock.Scale}"
                );
            driver.Step();
            // Only one of the two acts in a step. While the game waits for an answer, the fighter
            // presses nothing.
            if (answers.IsAsked)
                answers.Step();
            else
                bot.Step();
        }
        return Math.Round(driver.Game.Clock.RealTime - start, 1);
    }

    /// <summary>
    /// Seconds, Deaths and Wrong grow over all rooms of a hero. The ratios stay 1 unless Run
    /// compares him with the Warrior.
    /// </summary>
    sealed record Result(string Hero)
    {
        public double RestingMicroseconds { get; init; }
        public double Seconds { get; set; }
        public int Deaths { get; set; }
        public double TimesAsLong { get; set; } = 1;
        public double TimesTheDeaths { get; set; } = 1;
        public List<string> Wrong { get; } = [];
    }
}
