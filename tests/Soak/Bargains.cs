/*
 * Each run plays one stage twice from the same seed, and the results gather in one Side for each
 * way of playing. A stage ends when it is cleared, the hero falls or a room takes too long. The
 * report gives the difference in floors, where a positive number speaks for the cards, but the
 * exit code depends only on logged errors.
 */
using System.Text.Json;
using Engine;

/// <summary>Whether karma cards are worth their price: two equal bots play the same stages, one takes any card, the other none.</summary>
static class Bargains
{
    const double LongestRoomSeconds = 240;

    /// <summary>
    /// Needs at least one run, as the average of no floors throws. Run 3 of seed 10 uses seed 13
    /// for both sides.
    /// </summary>
    public static int Play(int runs, int seed)
    {
        Side taking = new(), skipping = new();
        for (int run = 0; run < runs; run++)
        {
            Play(taking, seed + run, takesCards: true);
            Play(skipping, seed + run, takesCards: false);
        }
        Console.WriteLine(JsonSerializer.Serialize(new { runs, seed, taking, skipping, floorsMore = Math.Round(taking.AverageFloors - skipping.AverageFloors, 2) }));
        return taking.Errors + skipping.Errors == 0 ? 0 : 1;
    }

    static void Play(Side side, int seed, bool takesCards)
    {
        using GameDriver driver = GameDriver.Start("stage", seed: seed);
        GameManager game = driver.Find<GameManager>();
        driver.Find<EventManager>().OnEnemyDied += _ => side.Kills++;
        bool isCleared = false;
        game.StageCleared += () => isCleared = true;
        var answers = new Bot(driver, new Random(seed)) { TakesCards = takesCards };
        while (game is { ActivePlayer: null } or { CurrentRoomPhase: GameManager.RoomPhase.None }) driver.Step();
        // Built only now, because the hero doesn't exist until the loop above has ended.
        var watch = new WarningWatch(driver, game.ActivePlayer!); // Waited for.
        // Careful ones would nearly all fall before the same boss.
        var bot = new Duelist(driver, watch, isCareful: false);
        double latest = LongestRoomSeconds;
        // The game moves one step after each pass, whatever the bot did. The time limit starts
        // anew with each room, so it bounds a room and not the stage.
        for (RoomController? room = null; !isCleared && game.ActivePlayer is { CurrentHp: >= 1 }; driver.Step())
        {
            if (game.CurrentRoom != room) (room, latest) = (game.CurrentRoom, driver.Game.Clock.RealTime + LongestRoomSeconds);
            // A bot that finds no way through a room has got as far as it could.
            if (driver.Game.Clock.RealTime > latest) break;
            // An open question goes first, and neither watch nor fighter acts in that step. While
            // the game is paused only the step itself runs.
            if (answers.IsAsked) answers.Step();
            else if (!game.InGamePlayPauseCheck())
            {
                // Stepped before the fighter, who was given this watch and should find it up to
                // date.
                watch.Step();
                bot.Goal = room is null ? null : Stages.Exit(room);
                bot.Step();
            }
        }
        // A cleared stage counts as 10 floors, any other as the floor on which it ended.
        side.Floors.Add(isCleared ? 10 : driver.Find<SaveLoadDataManager>().CurrentFloorInStage);
        side.Choices.Add(driver.Find<KarmaManager>().Gauge.Level);
        side.Errors += driver.Log.Errors.Count;
        foreach (string error in driver.Log.Errors) Console.Error.WriteLine($"seed {seed}: {error}");
        driver.Log.Errors.Clear();
    }

    /// <summary>
    /// Its public properties go into the report as they are, so a new one appears there too.
    /// </summary>
    sealed class Side
    {
        public List<int> Floors { get; } = [];
        public List<int> Choices { get; } = [];
        public double AverageFloors => Math.Round(Floors.Average(), 2);
        public int Kills { get; set; }
        public int Errors { get; set; }
    }
}
