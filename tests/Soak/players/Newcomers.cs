/// <summary>
/// Measures how long a new player takes from his first step to his first blessing, line and card, to the camp, and to
/// his first run.
/// </summary>
static class Newcomers
{
    [Trial(
        "--newcomers",
        "plays all lessons as that many new players who read each line for 2 s, and reports when they learn what"
    )]
    public static int Play(int players = 1, int seed = 1)
    {
        // Holds one time per player for each milestone he reached. A player who gets stuck adds
        // nothing for the later ones, so least and most speak only of those who came that far.
        var marks = new Dictionary<string, List<double>>();
        var stuck = new Findings();
        for (int player = 0; player < players; player++)
        {
            using GameDriver driver = Newcomer.Wake(seed + player);
            Watch.Over(driver, stuck, () => $"player {player}");
            GameManager game = driver.Find<GameManager>();
            double began = driver.Game.Clock.RealTime;
            // The bot's choices get a different seed from the game's: with seed 2, player 3 wakes
            // in a game seeded with 5 and chooses with 2003. Both can be repeated.
            var newcomer = new Newcomer(driver, new Random(seed * 1000 + player)) { ReadingSeconds = 2 };
            try
            {
                // The order counts. Each wait starts where the one before ended, so a milestone
                // that was passed early is noted only when its turn comes, while all times count
                // from the same start.
                Mark("blessing", () => game.ActivePlayer?.currentPlayerBlesses.MyArtifacts.Count > 0);
                Mark("line", () => newcomer.Line.Length > 0);
                Mark("card", () => KarmaManager.Instance.Cards.Gains.Count > 0);
                Mark("camp", () => Whereabouts.IsInCamp);
                Mark("run", () => game is { CurrentState: GameManager.GameState.InRun, onTransition: false });
            }
            catch (TimeoutException problem)
            {
                stuck.Add($"player {player}: {problem.Message}");
            }
            stuck.TakeErrors(driver, $"player {player}");

            void Mark(string what, Func<bool> happened)
            {
                // A TimeoutException here leaves the whole chain, so this milestone and the later
                // ones get no time.
                newcomer.Until(happened, 240);
                if (!marks.TryGetValue(what, out List<double>? times))
                    marks[what] = times = [];
                times.Add(Math.Round(driver.Game.Clock.RealTime - began));
            }
        }
        Trials.Tell(
            new
            {
                players,
                seed,
                stuck = stuck.Count,
                seconds = marks.ToDictionary(
                    mark => mark.Key,
                    mark => new { least = mark.Value.Min(), most = mark.Value.Max() }
                ),
            }
        );
        return stuck.Count == 0 ? 0 : 1;
    }
}
