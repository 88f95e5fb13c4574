using OutGame.Boot;

/// <summary>Measures how long a new player who loses his first runs has to wait for the next one.</summary>
sealed class Homecomings(int players, int falls, float reading, int seed)
{
    readonly Findings _stuck = new();

    /// <summary>What he was shown on his way home, each with the second at which it appeared.</summary>
    readonly List<string> _shown = [];
    GameDriver _driver;
    double _left;

    [Trial(
        "--homecomings",
        "lets that many new players fall in their first runs and tap on, and reports how long it takes from "
            + "the button of the defeat to the first step of the next run, and what they are shown meanwhile"
    )]
    public static int Play(int players = 1, int falls = 1, float reading = 2, int seed = 1) =>
        new Homecomings(players, falls, reading, seed).Try();

    int Try()
    {
        for (int player = 0; player < players; player++)
            PlayOne(player);
        return _stuck.Count == 0 ? 0 : 1;
    }

    void PlayOne(int player)
    {
        using GameDriver driver = _driver = Newcomer.Wake(seed + player, tellsNews: true);
        Watch.Over(driver, _stuck, () => $"player {player}");
        // The title screen reads the daily gifts before the camp opens.
        driver.Ask(static _ => new DailyGiftPreloadItem().RunAsync());
        driver.Find<GameManager>().SkipTutorialAndStartPrison();
        var newcomer = new Newcomer(driver, new Random(seed * 1000 + player)) { ReadingSeconds = reading };
        try
        {
            SetOut(newcomer);
            for (int fall = 1; fall <= falls; fall++)
            {
                driver.Find<GameManager>().ActivePlayer.ForceKill();
                SetOut(newcomer);
                Trials.Tell(
                    new
                    {
                        player,
                        homecoming = fall,
                        seconds = Math.Round(driver.Game.Clock.RealTime - _left, 1),
                        shown = _shown,
                    }
                );
            }
        }
        catch (TimeoutException problem)
        {
            _stuck.Add($"player {player}: {problem.Message}");
        }
        _stuck.TakeErrors(driver, $"player {player}");
    }

    /// <summary>Plays until the first step of the next run.</summary>
    void SetOut(Newcomer newcomer)
    {
        GameManager game = _driver.Find<GameManager>();
        newcomer.Until(
            () =>
            {
                // The way home begins when the button of his defeat can be pressed.
                if (Results.WayOn(_driver) is not null)
                {
                    _left = _driver.Game.Clock.RealTime;
                    _shown.Clear();
                    return false;
                }
                Note();
                return Whereabouts.IsInRun && !game.InGamePlayPauseCheck();
            },
            240
        );
        Grid? start = game.ActivePlayer?.ThisGrid;
        newcomer.Until(() => game.ActivePlayer?.ThisGrid != start, 60);
    }

    /// <summary>Notes everything that he sees for the first time on this way.</summary>
    void Note()
    {
        TutorialStepType lesson = _driver.Find<TutorialManager>().CurrentStep;
        string?[] seen =
        [
            UIManager.Instance.CurrentOpenPopup?.GetType().Name,
            lesson == TutorialStepType.None ? null : $"{lesson}",
            _driver.Find<PopupCanvasManager>().IsTutorialContentsOpenPopupOpen ? "news" : null,
        ];
        foreach (string? now in seen)
            if (now is not null && !_shown.Exists(before => before.StartsWith(now + " ", StringComparison.Ordinal)))
                _shown.Add($"{now} {_driver.Game.Clock.RealTime - _left:0.0}");
    }
}
