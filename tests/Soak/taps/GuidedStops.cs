using Engine;
using OutGame.Auth;

/// <summary>
/// New players are disturbed at random moments of their lessons: the power fails, the window loses its focus, answers
/// are lost, screens vanish, lessons are left. Each of them must be able to go on and finish all lessons, and get each
/// present once.
/// </summary>
static class GuidedStops
{
    const float MostSeconds = 900,
        LongestPauseSeconds = 14;

    /// <summary>The last lesson spends star seeds. That many floors pay enough.</summary>
    const int FloorsForSeeds = 3;

    [Trial(
        "--guided-stops",
        "disturbs new players that many times, and checks that each finishes all lessons and gets each present once"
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
            var life = new Life(server, wall, new Random(dice.Next()), kinds, stops - done);
            try
            {
                life.Learn();
            }
            catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
            {
                wrong.Add($"player {players}: {problem.Message} After {life.Last}.");
            }
            done += life.Stops;
            life.End(wrong, $"player {players}");
            if (wrong.Count > 20)
                break;
        }
        return wrong.Tell(
            new
            {
                stops = done,
                seed,
                players,
                kinds,
            }
        );
    }

    sealed class Life(OwnServer server, WallClock wall, Random dice, Tally kinds, int mostStops)
    {
        const double SecondsToSeeFloor = 3,
            MostSecondsForStops = 60;
        readonly ForgetfulFiles _files = new();
        GameDriver? _driver;
        Newcomer _newcomer;
        double _secondsInRun;

        /// <summary>How often he was disturbed.</summary>
        public int Stops { get; private set; }

        /// <summary>What has disturbed him last, and in which lesson.</summary>
        public string Last { get; private set; } = "nothing";

        static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

        public void Learn()
        {
            Start();
            _driver.StepUntil(() => _driver.Find<TutorialManager>().CurrentStep == TutorialStepType.WakeUp, 10);
            _driver.Find<GameManager>().MoveToNextFloor();
            double played = 0,
                next = Pause();
            while (!Save.Server.astraContentUnlockTutorialDone || Stops < mostStops && played < MostSecondsForStops)
            {
                double passed = Step();
                played += passed;
                if (played > MostSeconds)
                    throw new TimeoutException($"He never learns it all. Now {_newcomer.Trouble}.");
                EndRunSoon(passed);
                next -= passed;
                if (next > 0)
                    continue;
                next = Pause();
                if (Stops < mostStops)
                    Disturb();
                else
                    // Without a connection his satiety wouldn't grow back, and he couldn't set out any more.
                    BadLine.Calm(_driver.Server);
            }
            Check(_driver);
        }

        /// <returns>How many seconds he has played.</returns>
        double Step()
        {
            double before = _driver.Game.Clock.RealTime;
            _newcomer.Step();
            double passed = _driver.Game.Clock.RealTime - before;
            // By this clock the game gives up waiting for lost answers.
            wall.Begin += TimeSpan.FromSeconds(passed);
            return passed;
        }

        /// <summary>Leads him to the next floor after a moment on each, and lets him fall after a few.</summary>
        void EndRunSoon(double passed)
        {
            GameManager game = _driver.Find<GameManager>();
            bool isInRun = game is { CurrentState: GameManager.GameState.InRun, onTransition: false };
            _secondsInRun = isInRun ? _secondsInRun + passed : 0;
            if (_secondsInRun <= SecondsToSeeFloor)
                return;
            if (Save.CurrentFloorInStage < FloorsForSeeds)
            {
                game.MoveToNextFloor();
                _secondsInRun = 0;
            }
            else if (game.ActivePlayer is { IsDie: false } hero)
            {
                hero.ForceKill();
                // Without a rest he would soon have no satiety left.
                wall.Begin += TimeSpan.FromHours(1);
            }
        }

        public void End(Findings wrong, string who)
        {
            if (_driver is not { } driver)
                return;
            wrong.TakeErrors(driver, who);
            driver.Dispose();
            _driver = null;
        }

        double Pause() => 0.2 + dice.NextDouble() * LongestPauseSeconds;

        void Start()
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
            BackgroundSignIn.SignInAsync().Watch("signing in");
            driver.StepUntil(() => AuthRuntimeContext.Uid is { Length: > 0 }, 20);
            _newcomer = new(driver, dice);
            _secondsInRun = 0;
        }

        void Disturb()
        {
            SteppedLine line = _driver.Server;
            line.IsCut = false;
            line.IsDouble = false;
            line.DelaySeconds = 0;
            TutorialManager lessons = _driver.Find<TutorialManager>();
            Stop stop;
            do stop = (Stop)dice.Next(Enum.GetValues<Stop>().Length);
            while (!CanHappen(stop, lessons));
            Stops++;
            Last = $"{stop} in {lessons.CurrentStep}";
            kinds.Add($"{stop}");
            switch (stop)
            {
                case Stop.PowerCut:
                    CutPower();
                    Start();
                    break;
                case Stop.OtherWindow:
                    _driver.LiftAll();
                    break;
                case Stop.LostAnswer:
                    line.LostAnswers = dice.Next(1, 3);
                    break;
                case Stop.LostRequest:
                    line.LostRequests = dice.Next(1, 3);
                    break;
                case Stop.NoLine:
                    line.IsCut = true;
                    break;
                case Stop.SlowLine:
                    line.DelaySeconds = dice.NextDouble() * 5;
                    break;
                case Stop.ScreensGone:
                    UIManager.Instance.ForceCloseAll();
                    break;
                case Stop.LessonLeft:
                    lessons.StopTutorialSequence();
                    break;
                case Stop.Back:
                    _driver.Press(Key.Escape);
                    break;
                case Stop.Skipped:
                    _driver.Find<GameManager>().SkipTutorialAndStartPrison();
                    break;
            }
        }

        bool CanHappen(Stop stop, TutorialManager lessons) =>
            stop switch
            {
                Stop.ScreensGone or Stop.LessonLeft => lessons.IsRunningSequence,
                // Only a few skip the lessons, since there is little to disturb afterwards.
                Stop.Skipped => _driver.Game.Scenes.Find<TutorialSkipFloatingUI>() is { skipButton.IsInReach: true }
                    && dice.Next(4) == 0,
                _ => true,
            };

        void CutPower()
        {
            // A game that is killed writes nothing more.
            _files.CallsLeft = 1;
            try
            {
                _driver.Dispose();
            }
            catch (InvalidOperationException) { } // The power is gone, and it says so.
            _files.Restart(dice);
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
            // After that time nothing waits for lost answers any more. Some of it goes by the wall clock.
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
            long stones = driver.Balance("CrystalStone");
            int pieces = Save.Server.equipment.Count;
            bool hasArcher = Save.GetCharacterProgress(PlayerType.Archer).isUnlocked;
            // The lessons give one stone, one hero and one piece.
            long mostStones = driver.Content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] + 1;
            if (!hasArcher || stones > mostStones || pieces > 1)
                throw new InvalidOperationException(
                    $"He owns the Archer: {hasArcher}, {stones} stones and {pieces} pieces."
                );
        }
    }

    /// <summary>What may disturb a player.</summary>
    enum Stop
    {
        PowerCut,
        OtherWindow,
        LostAnswer,
        LostRequest,
        NoLine,
        SlowLine,
        ScreensGone,
        LessonLeft,
        Back,
        Skipped,
    }
}
