/*
 * Plays stages with bots to measure how far a hero gets with and without the gains of karma cards.
 * Both trials rely on the private Play, which starts a game of its own for one run, lets one bot
 * answer questions and another fight through the rooms, and adds the outcome to a Side. A Side
 * collects the runs of one way of playing, and the trials compare the averages of two Sides. There
 * must be at least one run, because the average of no floors throws.
 */
using System.Text.Json.Serialization;

/// <summary>
/// Whether karma cards are worth their price: two equal bots play the same stages, one takes any card and the other
/// none.
/// </summary>
static class Bargains
{
    const double LongestRoomSeconds = 240;
    const int FloorsOfStage = 10;

    [Trial(
        "--bargains",
        "plays stages twice, with a bot that takes any karma card and one that takes none, and compares how "
            + "far they get"
    )]
    public static int Play(int runs = 1, int seed = 1)
    {
        Side taking = new(),
            skipping = new();
        for (int run = 0; run < runs; run++)
        {
            // Both sides get the same seed in each run, so that they differ in the cards alone.
            // From seed 5, three runs play 5, 6 and 7 on either side.
            Play(taking, seed + run, takesCards: true);
            Play(skipping, seed + run, takesCards: false);
        }
        Trials.Tell(
            new
            {
                runs,
                seed,
                taking,
                skipping,
                floorsMore = Math.Round(taking.AverageFloors - skipping.AverageFloors, 2),
            }
        );
        return taking.Errors + skipping.Errors == 0 ? 0 : 1;
    }

    /// <summary>Compares runs in which the hero has one gain from the first room on with runs without any.</summary>
    [Trial("--gains", "plays stages with each gain of a karma card alone, and compares how far a bot gets with it")]
    public static int CompareGains(int runs = 1, int seed = 1)
    {
        // This game only serves to list the names, and is disposed before PlayAll starts others.
        string[] names;
        using (GameDriver driver = GameDriver.Start("ground"))
            names = [.. driver.Content.All<KarmaPositiveEffect>().Select(gain => gain.Name)];
        Side without = PlayAll(null);
        var more = new SortedDictionary<string, double>();
        int errors = without.Errors;
        foreach (string name in names)
        {
            Side with = PlayAll(name);
            // Above zero, the gain has helped: averages of 7.33 with it and 5.67 without give 1.7.
            more[name] = Math.Round(with.AverageFloors - without.AverageFloors, 1);
            errors += with.Errors;
        }
        Trials.Tell(
            new
            {
                runs,
                seed,
                floorsWithout = without.AverageFloors,
                least = more.MinBy(one => one.Value),
                most = more.MaxBy(one => one.Value),
                errors,
                more,
            }
        );
        return errors == 0 ? 0 : 1;

        Side PlayAll(string? gain)
        {
            var side = new Side();
            for (int run = 0; run < runs; run++)
                Play(side, seed + run, takesCards: false, gain);
            return side;
        }
    }

    static void Play(Side side, int seed, bool takesCards, string? gain = null)
    {
        using GameDriver driver = GameDriver.Start("stage", seed: seed);
        GameManager game = driver.Find<GameManager>();
        driver.Find<EventManager>().OnEnemyDied += _ => side.Kills++;
        bool isCleared = false;
        game.StageCleared += () => isCleared = true;
        var answers = new Bot(driver, new Random(seed)) { TakesCards = takesCards };
        // Steps until there are both a hero and a room phase, as the gain, the watch and the
        // fighter below need the hero.
        while (game is { ActivePlayer: null } or { CurrentRoomPhase: GameManager.RoomPhase.None })
            driver.Step();
        if (gain is not null)
        {
            driver.Find<KarmaManager>().Cards.Give(driver.Content.Get<KarmaPositiveEffect>(gain), game.ActivePlayer);
            // One of the gains opens the board of blessings.
            UIManager.Instance.CloseAllPopups();
        }
        var watch = new WarningWatch(driver, game.ActivePlayer);
        // Careful bots would nearly all fall to the same boss, whatever cards they have.
        var bot = new Duelist(driver, watch, isCareful: false);
        // Holds only until the first room is seen. Each change of room then sets a new limit: a
        // room entered at 100 seconds must be left by 340.
        double latest = LongestRoomSeconds;
        for (RoomController? room = null; !isCleared && game.ActivePlayer is { CurrentHp: >= 1 }; driver.Step())
        {
            if (game.CurrentRoom != room)
            {
                room = game.CurrentRoom;
                latest = driver.Game.Clock.RealTime + LongestRoomSeconds;
            }
            // A bot that finds no way through a room has got as far as it could.
            if (driver.Game.Clock.RealTime > latest)
            {
                side.Stuck++;
                break;
            }
            // Questions go first, and the fighter rests while the game is paused. The loop steps
            // the game in each case, so a pause can pass.
            if (answers.IsAsked)
                answers.Step();
            else if (!game.InGamePlayPauseCheck())
            {
                watch.Step();
                bot.Goal = room is null ? null : WaysOn.Exit(room);
                bot.Step();
            }
        }
        // The save counts floors from 0, so a hero who falls on the fourth has 3, those behind
        // him. A cleared stage gives the full 10.
        side.Floors.Add(isCleared ? FloorsOfStage : driver.Find<SaveLoadDataManager>().CurrentFloorInStage);
        side.Choices.Add(driver.Find<KarmaManager>().Gauge.Level);
        side.Wrong.TakeErrors(driver, $"seed {seed}");
    }

    sealed class Side
    {
        public List<int> Floors { get; } = [];
        public List<int> Choices { get; } = [];
        public double AverageFloors => Math.Round(Floors.Average(), 2);
        public int Kills { get; set; }
        public int Stuck { get; set; }

        /// <summary>
        /// Sides are reported as they are, so this keeps the findings out of the report and leaves
        /// only their number.
        /// </summary>
        [JsonIgnore]
        public Findings Wrong { get; } = new();
        public int Errors => Wrong.Count;
    }
}
