using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// New players are disturbed at random moments of what they learn: the power goes, the window loses its focus, answers
/// are lost, screens vanish, lessons are left. Each of them must be able to go on, learn it all, and get each present
/// once.
/// </summary>
static class GuidedStops
{
    const float MostSeconds = 900,
        LongestPause = 14;

    /// <summary>What they pay is enough for the last lesson, which spends it.</summary>
    const int FloorsForSeeds = 3;

    [Trial(
        "--guided-stops",
        "disturbs new players at so many moments, and looks whether each learns it all and gets each present once"
    )]
    public static int Run(int stops = 5, int seed = 1)
    {
        var dice = new Random(seed);
        var wall = new WallClock();
        using var server = new OwnServer(wall);
        var kinds = new Tally();
        var wrong = new Findings();
        int done = 0,
            players = 0;
        for (; done < stops; players++)
        {
            var life = new Life(server, wall, new Random(dice.Next()), kinds);
            try
            {
                life.Learn(ref done, stops);
            }
            catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
            {
                wrong.Add($"player {players}: {problem.Message} After {life.Last}.");
            }
            life.End(wrong, $"player {players}");
            if (wrong.Count > 20)
                break;
        }
        Trials.Tell(
            new
            {
                stops = done,
                seed,
                players,
                kinds,
                wrong = wrong.Count,
            }
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    sealed class Life(OwnServer server, WallClock wall, Random dice, Tally kinds)
    {
        readonly ForgetfulFiles _files = new();
        GameDriver? _driver;

        public string Last { get; private set; } = "nothing";

        static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

        public void Learn(ref int done, int stops)
        {
            GameDriver driver = Start();
            driver.StepUntil(() => driver.Find<TutorialManager>().CurrentStep == TutorialStepType.WakeUp, 10);
            driver.Find<GameManager>().MoveToNextFloor();
            var newcomer = new Newcomer(driver, dice);
            double latest = MostSeconds,
                played = 0,
                next = Pause(),
                inRun = 0;
            while (!Save.Server.astraContentUnlockTutorialDone || done < stops && played < 60)
            {
                double before = driver.Game.Clock.RealTime;
                newcomer.Step();
                double passed = driver.Game.Clock.RealTime - before;
                played += passed;
                // Lost answers are given up by this clock.
                wall.Begin += TimeSpan.FromSeconds(passed);
                if (played > latest)
                    throw new TimeoutException($"He never learns it all. Now {newcomer.Trouble}.");
                GameManager game = driver.Find<GameManager>();
                inRun = game is { CurrentState: GameManager.GameState.InRun, onTransition: false } ? inRun + passed : 0;
                // He has seen what a floor is.
                if (inRun > 3 && Save.CurrentFloorInStage < FloorsForSeeds)
                {
                    game.MoveToNextFloor();
                    inRun = 0;
                }
                else if (inRun > 3 && game.ActivePlayer is { IsDie: false } hero)
                {
                    hero.ForceKill();
                    // Or he would soon be too hungry.
                    wall.Begin += TimeSpan.FromHours(1);
                }
                if ((next -= passed) > 0)
                    continue;
                next = Pause();
                if (done >= stops)
                {
                    // Without a line for good he would starve.
                    BadLine.Calm(driver.Server);
                    continue;
                }
                done++;
                if (!Disturb(driver, game))
                    continue;
                driver = Start();
                newcomer = new(driver, dice);
                inRun = 0;
            }
            Check(driver);
        }

        public void End(Findings wrong, string who)
        {
            if (_driver is not { } driver)
                return;
            wrong.TakeErrors(driver, who);
            driver.Dispose();
            _driver = null;
        }

        double Pause() => 0.2 + dice.NextDouble() * LongestPause;

        GameDriver Start()
        {
            GameDriver driver = _driver = GameDriver.Start(
                "1.Game",
                seed: dice.Next(),
                files: _files,
                server: new LastingServer(server),
                wallClock: wall,
                teaches: true
            );
            Newcomer.SkipStory(driver);
            GuestEntry.SignInAsync().Watch("signing in");
            driver.StepUntil(() => AuthRuntimeContext.Uid is { Length: > 0 }, 20);
            return driver;
        }

        /// <summary>True when another game has to begin.</summary>
        bool Disturb(GameDriver driver, GameManager game)
        {
            driver.Server.IsCut = false;
            driver.Server.IsDouble = false;
            driver.Server.DelaySeconds = 0;
            string kind = new[]
            {
                "restart",
                "focus",
                "lostAnswer",
                "lostRequest",
                "noLine",
                "slow",
                "screensGone",
                "lessonLeft",
                "back",
                "skip",
            }[dice.Next(10)];
            Last = $"{kind} in {driver.Find<TutorialManager>().CurrentStep}";
            kinds.Add(kind);
            switch (kind)
            {
                case "focus":
                    driver.Input.Feed(
                        new InputEvent
                        {
                            Kind = InputKind.AllUp,
                            Time = (driver.Game.Clock.Step + 0.5) / Clock.StepsPerSecond,
                        }
                    );
                    break;
                case "lostAnswer":
                    driver.Server.LostAnswers = dice.Next(1, 3);
                    break;
                case "lostRequest":
                    driver.Server.LostRequests = dice.Next(1, 3);
                    break;
                case "noLine":
                    driver.Server.IsCut = true;
                    break;
                case "slow":
                    driver.Server.DelaySeconds = dice.NextDouble() * 5;
                    break;
                case "screensGone" when driver.Find<TutorialManager>().IsRunningSequence:
                    UIManager.Instance.ForceCloseAll();
                    break;
                case "lessonLeft":
                    driver.Find<TutorialManager>().StopTutorialSequence();
                    break;
                case "back":
                    driver.Press(Key.Escape);
                    break;
                case "skip"
                    when driver.Game.Scenes.Find<TutorialSkipFloatingUI>() is { skipButton.IsInReach: true }
                        && dice.Next(4) == 0:
                    game.SkipTutorialAndStartPrison();
                    break;
                case "restart":
                    // What a closing game would still write is lost.
                    _files.CallsLeft = 1;
                    try
                    {
                        driver.Dispose();
                    }
                    catch (InvalidOperationException) { } // The power is gone, and it says so.
                    _files.Restart(dice);
                    return true;
            }
            return false;
        }

        void Check(GameDriver driver)
        {
            BadLine.Calm(driver.Server);
            var newcomer = new Newcomer(driver, dice);
            GameManager game = driver.Find<GameManager>();
            newcomer.Until(
                () =>
                    !driver.Find<TutorialManager>().IsRunningSequence
                    && !game.InGamePlayPauseCheck()
                    && !driver.Find<TransitionCanvasManager>().IsCovered,
                120
            );
            // Longer than anybody waits for an answer that was lost. Some of them wait by the wall clock.
            for (int waits = 0; waits < 9; waits++)
            {
                wall.Begin += TimeSpan.FromSeconds(10);
                driver.Run(10);
            }
            newcomer.Until(
                () => !driver.Find<TutorialManager>().IsRunningSequence && !game.InGamePlayPauseCheck(),
                120
            );
            driver.Run(1);
            if (driver.Game.Clock.Scale != 1 || driver.Find<FixedCanvasManager>().canvasGroup.alpha != 1)
                throw new InvalidOperationException(
                    $"Something isn't given back: time {driver.Game.Clock.Scale}, HUD "
                        + $"{driver.Find<FixedCanvasManager>().canvasGroup.alpha}."
                );
            // The server says what he owns.
            long stones = driver
                .Ask(BackendClients.Wallet.GetBalancesAsync)
                .entries.First(static entry => entry.currency == "CrystalStone")
                .amount;
            int pieces = Save.Server.equipment.Count;
            if (!Save.GetCharacterProgress(PlayerType.Archer).isUnlocked || stones > 11 || pieces > 1)
                throw new InvalidOperationException(
                    $"He owns the Archer: {Save.GetCharacterProgress(PlayerType.Archer).isUnlocked}, {stones} "
                        + $"stones and {pieces} pieces."
                );
        }
    }
}
