using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot plays one run after the other: out of the camp, room by room until it falls or wins, through the result and
/// out again. Every other run the hero is strong, so that the boss is reached too.
/// </summary>
sealed class Loops(int runs, int seed, bool unwatched)
{
    const float LongestRoomSeconds = 300;
    const int CalmSteps = 240,
        MostMinutesToTell = 600;

    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    readonly Spread _times = new(),
        _homeSeconds = new(),
        _gateSeconds = new(),
        _campSteps = new();
    readonly List<double> _calmBytes = [];
    readonly Findings _stuck = new(),
        _exceptions = new();
    int _floors,
        _clears,
        _deaths;
    long _bytes,
        _steps;
    bool _hasWon;
    GameDriver _driver;
    GameManager _game;
    Shopper _shopper;
    Visitor _visitor;

    /// <param name="unwatched">Whether nobody looks for what must never be, so that only the game takes time.</param>
    [Trial("--loops", "lets a bot play runs in a row, from the camp through each result and back")]
    public static int Play(int runs = 4, int seed = 1, bool unwatched = false) =>
        new Loops(runs, seed, unwatched).Try();

    int Try()
    {
        using GameDriver driver = _driver = GameDriver.Start("1.Game", seed: seed, wallClock: _wall);
        _wall.Follow(_driver.Game);
        if (!unwatched)
            Watch.Over(_driver, _exceptions, () => $"--loops {runs} --seed {seed}");
        _game = _driver.Find<GameManager>();
        _shopper = new Shopper(_driver, _chance);
        _visitor = new Visitor(_driver, _chance);
        _driver.SignIn();
        Until(static () => Whereabouts.IsInCamp, "the start");
        // As the title does, or what each account begins with would seem to be won in a run.
        _driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
        for (int run = 0; run < runs; run++)
            try
            {
                PlayRun(isStrong: run % 2 == 0);
            }
            catch (TimeoutException problem)
            {
                _stuck.Add($"run {run}: {problem.Message}");
                _game.onTransition = _game.onGameStop = false;
                _game.RestartRun(CampHub.Lobby);
            }
            finally
            {
                _exceptions.TakeErrors(_driver, $"run {run}");
            }
        int earned = _driver.Find<SaveLoadDataManager>().Server.starSeed;
        TellServer();
        Print(earned);
        bool isAllCounted = _driver.Find<SaveLoadDataManager>().Server.starSeed == earned;
        return _stuck.Count + _exceptions.Count == 0 && isAllCounted ? 0 : 1;
    }

    void PlayRun(bool isStrong)
    {
        // After five hours the satiety is full again.
        _wall.Begin += TimeSpan.FromHours(5);
        StepUntilDone(_driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false));
        GoOut();
        Until(static () => Whereabouts.IsInRun, "the way into the run");
        Fight(isStrong);
        double over = _driver.Game.Clock.RealTime;
        Until(GoHome, "the way home");
        _homeSeconds.Add(_driver.Game.Clock.RealTime - over);
        double woke = _driver.Game.Clock.RealTime;
        Until(WalkToGate, "the way to the gate");
        _gateSeconds.Add(_driver.Game.Clock.RealTime - woke);
        if (_hasWon)
            _clears++;
        else
            _deaths++;
    }

    /// <summary>Waits until the server has heard of everything, and takes over what it counts.</summary>
    void TellServer()
    {
        for (
            int minute = 0;
            minute < MostMinutesToTell && DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count > 0;
            minute++
        )
        {
            _wall.Begin += TimeSpan.FromMinutes(1);
            _driver.Run(1);
        }
        StepUntilDone(_driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
    }

    void Print(int earned)
    {
        _calmBytes.Sort();
        ServerAuthorityData account = _driver.Find<SaveLoadDataManager>().Server;
        Trials.Tell(
            new
            {
                runs,
                seed,
                floors = _floors,
                clears = _clears,
                deaths = _deaths,
                stuck = _stuck.Count,
                exceptions = _exceptions.Count,
                earned,
                onServer = account.starSeed,
                nextStage = account.highestNormalStageCleared + 2,
                secondsFromResultToCamp = _homeSeconds.Most,
                secondsFromWakingToGate = _gateSeconds.Most,
                campMilliseconds = _campSteps.Most,
                calmCampStepBytes = new
                {
                    of99In100 = Sorted.At(_calmBytes, 0.99),
                    whenSaving = Sorted.At(_calmBytes, 1),
                },
                stepMilliseconds = _times.Summary,
                stepBytes = _bytes / _steps,
            }
        );
    }

    void Fight(bool isStrong)
    {
        var bot = new Bot(_driver, _chance);
        while (_game.CurrentState == GameManager.GameState.InRun && !IsResultOpen)
        {
            RoomController room = _game.CurrentRoom;
            _floors++;
            Until(() => CrossOn(room, bot, isStrong), $"{room.roomData.PrefabName} on floor {room.roomData.floor + 1}");
        }
    }

    /// <summary>Makes the player's next move. True once he has left the room or the run is over.</summary>
    bool CrossOn(RoomController room, Bot bot, bool isStrong)
    {
        if (isStrong)
            Bot.Strengthen(_game.ActivePlayer);
        if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
            _driver.Click(question.GiveUpButton);
        else if (!bot.IsAsked)
            // A blessing that a card has given is offered until it lies on the board.
            _visitor.Answer();
        if (bot.IsAsked || !_game.InGamePlayPauseCheck())
        {
            bot.Goal = WaysOn.Exit(room);
            bot.Step();
        }
        bool hasLeft = _game.CurrentRoom != room && _game.CurrentRoomPhase != GameManager.RoomPhase.None;
        return IsResultOpen || hasLeft;
    }

    /// <summary>
    /// Starts a run, and waits a moment on the way: nothing happens then, so steps should leave no garbage.
    /// </summary>
    void GoOut()
    {
        Until(WalkToGate, "the way to the gate");
        UIManager.Instance.CurrentOpenPopup?.Close();
        _driver.Run(3);
        for (int step = 0; step < CalmSteps; step++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            _driver.Game.Step();
            _calmBytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
        }
        Until(WalkToGate, "the gate");
        _driver.Run(0.5f);
        _driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
    }

    bool WalkToGate()
    {
        if (UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI { IsOpen: true })
            return true;
        // News aren't among the open popups, and stay until they are closed.
        if (
            PopupCanvasManager.InstanceOrNone is
            { IsTutorialContentsOpenPopupOpen: true, newContent.CloseButton: var read }
        )
        {
            _driver.Click(read);
            return false;
        }
        if (!_shopper.Step() || _game.InGamePlayPauseCheck())
            return false;
        _driver.KeyDown(Key.W);
        Step();
        _driver.KeyUp(Key.W);
        return false;
    }

    bool GoHome()
    {
        if (Results.WayOn(_driver) is { } goOn)
        {
            _hasWon = goOn == _driver.Find<TransitionCanvasManager>().resultPanel.victoryConfirmButton;
            _driver.Click(goOn);
        }
        return Whereabouts.IsHome;
    }

    void Until(Func<bool> happened, string what) => _driver.StepUntil(happened, LongestRoomSeconds, Step, what);

    void StepUntilDone(Task task)
    {
        while (!task.IsCompleted)
            Step();
    }

    void Step()
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        double taken = StepWork.Measure(_driver).Milliseconds;
        _times.Add(taken);
        // In the first camp of a game much is still being compiled.
        if (_homeSeconds.Most > 0 && _game.CurrentState == GameManager.GameState.Camp)
            _campSteps.Add(taken);
        _bytes += GC.GetAllocatedBytesForCurrentThread() - before;
        _steps++;
    }

    static bool IsResultOpen => TransitionCanvasManager.Instance.IsResultPanelVisible();
}
