using OutGame.Boot;

/// <summary>How long somebody new who falls in each of his first runs is kept from the next one.</summary>
sealed class Homecomings(int players, int falls, float reading, int seed)
{
    int _stuck;

    [Trial(
        "--homecomings",
        "lets so many new players fall in their first runs and tap on, and tells how long each way lasts from the "
            + "defeat's button to the first step of the next run, and what he was shown there"
    )]
    public static int Play(int players = 1, int falls = 1, float reading = 2, int seed = 1) =>
        new Homecomings(players, falls, reading, seed).Try();

    int Try()
    {
        for (int player = 0; player < players; player++)
            PlayOne(player);
        return _stuck == 0 ? 0 : 1;
    }

    void PlayOne(int player)
    {
        using GameDriver driver = Newcomer.Wake(seed + player, tellsNews: true);
        GameManager game = driver.Find<GameManager>();
        // As the title does it.
        driver.Ask(static _ => new DailyGiftPreloadItem().RunAsync());
        game.SkipTutorialAndStartPrison();
        var newcomer = new Newcomer(driver, new Random(seed * 1000 + player)) { ReadingSeconds = reading };
        double left = 0;
        var shown = new List<string>();
        try
        {
            for (int fall = 1; fall <= falls; fall++)
            {
                newcomer.Until(
                    () =>
                        Look()
                        && game is { CurrentState: GameManager.GameState.InRun, onTransition: false }
                        && !game.InGamePlayPauseCheck(),
                    240
                );
                Grid? start = game.ActivePlayer?.ThisGrid;
                newcomer.Until(() => game.ActivePlayer?.ThisGrid != start, 60);
                if (fall > 1)
                    Trials.Tell(
                        new
                        {
                            player,
                            homecoming = fall - 1,
                            seconds = Math.Round(driver.Game.Clock.RealTime - left, 1),
                            shown,
                        }
                    );
                game.ActivePlayer.ForceKill();
            }
        }
        catch (TimeoutException problem)
        {
            _stuck++;
            Console.Error.WriteLine($"player {player}: {problem.Message}");
        }
        _stuck += driver.Log.Errors.Count;
        foreach (string error in driver.Log.Errors)
            Console.Error.WriteLine($"player {player}: {error}");
        driver.Log.Errors.Clear();

        // False as long as the defeat waits for its button.
        bool Look()
        {
            if (
                driver.Find<TransitionCanvasManager>().resultPanel is
                { defeatConfirmButton: { IsActive: true, isPressable: true } }
            )
            {
                left = driver.Game.Clock.RealTime;
                shown.Clear();
                return false;
            }
            foreach (
                string? now in (string?[])
                    [
                        UIManager.Instance.CurrentOpenPopup?.GetType().Name,
                        driver.Find<TutorialManager>().CurrentStep is not TutorialStepType.None and var step
                            ? step.ToString()
                            : null,
                        driver.Find<PopupCanvasManager>().IsTutorialContentsOpenPopupOpen ? "news" : null,
                    ]
            )
                if (now is not null && !shown.Exists(before => before.StartsWith(now + " ", StringComparison.Ordinal)))
                    shown.Add($"{now} {driver.Game.Clock.RealTime - left:0.0}");
            return true;
        }
    }
}
