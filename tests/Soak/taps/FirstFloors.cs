using Engine;

/// <summary>
/// A new player presses anything on the first floor: keys, taps, the button that skips the lessons, another window.
/// Then he does what he is told, and must be able to go on: time runs, the HUD is there, and the hero moves.
/// </summary>
sealed class FirstFloors(int floors, int seed)
{
    const int FloorsInAGame = 25,
        RestartsOneIn = 4;
    const float MostWildSeconds = 45,
        MostSecondsToGoOn = 60;

    static readonly Key[] _keys = [Key.W, Key.W, Key.W, Key.W, Key.A, Key.S, Key.D, Key.Space, Key.Escape];

    readonly Findings _stuck = new(),
        _exceptions = new();
    readonly Spread _times = new();
    ForgetfulFiles _files;
    GameDriver _driver;
    int _done,
        _restarts,
        _skipped,
        _left;

    [Trial(
        "--first-floors",
        "presses anything on that many first floors, cuts the power on some, and checks that the hero can go on"
    )]
    public static int Play(int floors = 3, int seed = 1) => new FirstFloors(floors, seed).Try();

    int Try()
    {
        for (int game = 0; _done < floors; game++)
        {
            _files = new ForgetfulFiles();
            Start(seed + game);
            for (int floor = 0; floor < FloorsInAGame && _done < floors; floor++, _done++)
            {
                if (floor > 0)
                    BeginAnew();
                PlayFloor(new Random(seed * 100_000 + _done), seed + game);
            }
            _driver.Dispose();
        }
        Trials.Tell(
            new
            {
                floors,
                seed,
                restarts = _restarts,
                skipped = _skipped,
                left = _left,
                stuck = _stuck.Count,
                exceptions = _exceptions.Count,
                stepMilliseconds = _times.Summary,
            }
        );
        return _stuck.Count + _exceptions.Count == 0 ? 0 : 1;
    }

    void PlayFloor(Random chance, int game)
    {
        try
        {
            PressAnything(chance);
            if (chance.Next(RestartsOneIn) == 0)
            {
                CutPower(chance);
                Start(game);
                PressAnything(chance);
            }
            GoOn();
        }
        catch (TimeoutException problem)
        {
            _stuck.Add($"floor {_done}: {problem.Message}");
        }
        GameManager play = _driver.Find<GameManager>();
        if (play.CurrentState == GameManager.GameState.Camp)
            _skipped++;
        else if (play.CurrentRoom?.roomData.floor > 0)
            _left++;
        _exceptions.TakeErrors(_driver, $"floor {_done}");
    }

    void CutPower(Random chance)
    {
        _exceptions.TakeErrors(_driver, $"floor {_done}");
        // What a closing game would still write is lost.
        _files.CallsLeft = 1;
        try
        {
            _driver.Dispose();
        }
        catch (InvalidOperationException) { } // The game says that the power is gone.
        _files.Restart(chance);
        _restarts++;
    }

    void Start(int number) => _driver = GameDriver.Start("1.Game", seed: number, files: _files, teaches: true);

    void BeginAnew()
    {
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        GameManager play = _driver.Find<GameManager>();
        _driver.StepUntil(() => !play.onTransition && !_driver.Find<TransitionCanvasManager>().IsCovered, 20);
        UIManager.Instance.ForceCloseAll();
        _driver.Run(0.5f);
        save.Server.tutorialDone = save.Server.karmaTutorialDone = false;
        play.FirstLessons.Begin(save);
        // The lessons prepare the floor, which happens behind a cover when a game starts.
        _driver.Run(0.1f);
    }

    void PressAnything(Random chance)
    {
        TransitionCanvasManager covers = _driver.Find<TransitionCanvasManager>();
        double wild = _driver.Game.Clock.RealTime + chance.NextDouble() * MostWildSeconds;
        while (_driver.Game.Clock.RealTime < wild)
        {
            Step();
            // Of 10,000 steps 200 press a key and 150 tap, 2 skip the lessons, and in 8 he looks at another window.
            double luck = chance.NextDouble();
            if (luck < 0.02)
                _driver.Press(_keys[chance.Next(_keys.Length)], (float)chance.NextDouble() * 0.8f);
            else if (luck < 0.035)
                _driver.Tap(new(chance.Next((int)CanvasFit.Width), chance.Next((int)CanvasFit.Height)));
            else if (
                luck < 0.0352
                && _driver.Game.Scenes.Find<TutorialSkipFloatingUI>() is { skipButton.IsInReach: true } skip
            )
                skip.OnClickSkip();
            else if (luck < 0.036)
                _driver.LiftAll();
        }

        void Step()
        {
            StepWork work = StepWork.Measure(_driver);
            // Steps in which code was compiled don't count: the game that players get was compiled before.
            if (!covers.IsCovered && work.Compiling == 0)
                _times.Add(work.Milliseconds);
        }
    }

    /// <summary>Follows the lessons until the hero is free. Then he must be able to leave his cell.</summary>
    void GoOn()
    {
        TransitionCanvasManager covers = _driver.Find<TransitionCanvasManager>();
        _driver.StepUntil(() => !covers.IsFirstRunOpeningPlaying, MostSecondsToGoOn, ChooseHero);
        while (UIManager.Instance.CurrentOpenPopup is { } popup)
        {
            popup.Close();
            _driver.Run(0.5f);
        }
        _driver.StepUntil(() => !_driver.Find<GameManager>().onTransition && !covers.IsCovered, 20);
        _driver.StepUntil(
            () => Whereabouts.IsInCamp || IsFree && Walks(),
            MostSecondsToGoOn,
            FollowLesson,
            what: $"The first step after floor {_done}"
        );
    }

    /// <summary>Whether time runs, the HUD is visible and no lesson is going on.</summary>
    bool IsFree =>
        _driver.Find<TutorialManager>() is { IsRunningSequence: false, HasRoutine: false }
        && _driver.Game.Clock.Scale == 1
        && _driver.Find<FixedCanvasManager>().canvasGroup.alpha == 1;

    bool Walks()
    {
        GameManager play = _driver.Find<GameManager>();
        Grid? before = play.ActivePlayer?.ThisGrid;
        foreach (Key way in (ReadOnlySpan<Key>)[Key.S, Key.W, Key.A, Key.D])
        {
            _driver.Press(way);
            _driver.Run(0.5f);
            if (play.onTransition || play.ActivePlayer?.ThisGrid != before)
                return true;
        }
        return false;
    }

    /// <summary>Reads the words of the lesson, and presses what it shows.</summary>
    void FollowLesson()
    {
        _driver.Run(1.6f);
        _driver.Tap(new(540, 900));
        _driver.Run(0.5f);
        _driver.Press(Key.S);
        _driver.Run(0.3f);
        _driver.Press(Key.W, 1);
    }

    void ChooseHero()
    {
        if (_driver.Find<TransitionCanvasManager>().FirstCharacterSelectController is { } choice)
            foreach (Button button in (Button[])[choice.advanceButton, choice.warriorButton, choice.yesButton])
                if (button is { IsActive: true, IsInReach: true })
                    _driver.Click(button);
        _driver.Step();
    }
}
