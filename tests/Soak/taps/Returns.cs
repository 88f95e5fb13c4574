/*
 * Soaks the way home from a run: Try starts one game and repeats ComeBack, which sets out, leaves
 * the run by a random road, waits for the camp and tries to walk. Waiting for a state goes through
 * Until, whose Step lets the trouble act, presses away what has opened and only then steps the
 * game. A TimeoutException marks a return as stuck, and the game is restarted so that the next
 * return begins from the camp. The exit code is 0 only without stuck returns, errors and lost
 * boards.
 */
using Engine;

/// <summary>
/// Ends runs in every possible way, and on the way home steps of the arrival, listeners, shops and covers fail or
/// interfere. Afterwards the hero must be in the camp and able to walk, and after a visit to another mode his blessings
/// must be where he had put them.
/// </summary>
sealed class Returns(int returns, int seed)
{
    /// <summary>
    /// Limit in seconds for a single Until, not for a whole return.
    /// </summary>
    const float LongestSeconds = 200;

    readonly Random _chance = new(seed);
    /// <summary>
    /// Shared with the driver, so that SetOut can move the date forward without the game having to
    /// run for hours.
    /// </summary>
    readonly WallClock _wall = new();
    readonly Spread _wait = new();
    readonly Tally _roads = new();
    readonly Findings _stuck = new(),
        _exceptions = new();
    GameDriver _driver;
    GameManager _game;
    CampArrivalFlowManager _queue;
    TransitionCanvasManager _covers;
    Trouble _trouble;
    int _lost,
        _cutShort;

    [Trial(
        "--returns",
        "ends runs in every possible way, disturbs the way home, and checks that the hero is in the camp and can walk"
    )]
    public static int Play(int returns = 5, int seed = 1) => new Returns(returns, seed).Try();

    int Try()
    {
        using GameDriver driver = _driver = GameDriver.Start("1.Game", seed: seed, wallClock: _wall);
        _wall.Follow(_driver.Game);
        _game = _driver.Find<GameManager>();
        _queue = _driver.Find<CampArrivalFlowManager>();
        _covers = _driver.Find<TransitionCanvasManager>();
        // Has to exist before the first Until, because Step calls it.
        _trouble = new Trouble(_driver, _chance);
        _driver.SignIn();
        // Outside the try of ComeBack: a timeout here ends the whole trial instead of counting as
        // a stuck return.
        Until(IsHome, "the start");
        for (int i = 0; i < returns; i++)
            ComeBack(i);
        Trials.Tell(
            new
            {
                returns,
                seed,
                stuck = _stuck.Count,
                exceptions = _exceptions.Count,
                boardsLost = _lost,
                cutShort = _cutShort,
                troubles = _trouble.Made,
                roads = _roads,
                secondsToCamp = new { median = _wait.At(0.5), most = _wait.Most },
            }
        );
        // Returns that were cut short are only reported. They don't make the trial fail.
        return _stuck.Count + _exceptions.Count + _lost == 0 ? 0 : 1;
    }

    void ComeBack(int number)
    {
        // Stays empty when the way out already fails, and is then tallied under the empty name.
        string road = "";
        try
        {
            if (_chance.Next(3) == 0)
                WonBlessing.Lay(_driver, _chance);
            // Board and snapshot are taken in the camp, before SetOut, which may lay one more
            // blessing during the run. The later comparison therefore shows whether the snapshot
            // was put back, not merely whether nothing happened.
            string board = Board();
            bool comesBack = _chance.Next(3) == 0;
            SaveLoadDataManager.HubPreparationSnapshot? left = comesBack
                ? _driver.Find<SaveLoadDataManager>().CreateHubPreparationSnapshot(includeBlessings: true)
                : null;
            SetOut();
            // Only other modes leave something there.
            _game.Home.LeftBehind = left;
            // Begins only after the way out, so that a failure belongs to the way home.
            _trouble.Begin();
            road = Leave(mustBeStraight: comesBack);
            // A return that was cut short skips the board and the walk, as the arrival may still
            // be going on. The finally block runs all the same.
            if (!ArriveForGood(road, isLast: number == returns - 1))
                return;
            if (comesBack && Board() != board)
            {
                _lost++;
                Console.Error.WriteLine($"return {number}, {road}: {board} became {Board()}");
            }
            Walk();
        }
        catch (TimeoutException problem)
        {
            _stuck.Add($"return {number}: {problem.Message}");
            // The trouble ends first, so that it can't disturb the recovery. Then popups and stop
            // flags are cleared, and the run restarts. A second timeout in the wait below isn't
            // caught here and ends the trial.
            _trouble.End();
            UIManager.Instance.ForceCloseAll();
            _game.onTransition = _game.onGameStop = false;
            _game.RestartRun(CampHub.Lobby);
            Until(IsHome, "a new start");
        }
        finally
        {
            _roads.Add(road);
            // Errors made on purpose must go before the rest is taken as findings, or the trial
            // would fail by its own disturbances.
            _driver.Log.Errors.RemoveAll(Trouble.IsOnPurpose);
            _exceptions.TakeErrors(_driver, $"return {number}, {road}");
        }
    }

    void SetOut()
    {
        // After that time the satiety is full again.
        _wall.Begin += TimeSpan.FromHours(12);
        Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
        // The task needs game steps to get on, so it is polled rather than awaited. A failed task
        // counts as completed too.
        Until(() => fed.IsCompleted, "the meal");
        _game.OnStageClear();
        Until(() => _game is { CurrentState: GameManager.GameState.InRun, onTransition: false }, "the way out");
        if (_chance.Next(2) == 0)
            WonBlessing.Lay(_driver, _chance);
    }

    /// <returns>False when he sets out again before the camp has shown all its news.</returns>
    bool ArriveForGood(string road, bool isLast)
    {
        double start = _driver.Game.Clock.RealTime;
        // The chance is drawn before isLast is looked at, so the last return uses up as many
        // random numbers as the others. It is never cut short, because nothing would follow it.
        bool isCutShort = _chance.Next(4) == 0 && !isLast;
        // When cut short, the lobby without a transition is enough; news may still be queued.
        Until(() => isCutShort ? IsInLobby() && !_game.onTransition : IsHome(), road);
        _trouble.End();
        // Only full arrivals enter the waiting times, since shortened ones would pull the median
        // down.
        if (isCutShort)
            _cutShort++;
        else
            _wait.Add(_driver.Game.Clock.RealTime - start);
        return !isCutShort;
    }

    /// <summary>
    /// A missing room or player makes the pattern false instead of throwing, so this can be asked
    /// in the middle of a change of rooms.
    /// </summary>
    bool IsInLobby() =>
        _game
            is {
                CurrentState: GameManager.GameState.Camp,
                CurrentRoom.roomData.roomType: RoomType.Lobby,
                ActivePlayer.ThisGrid: not null
            }
        && !_covers.IsCovered;

    /// <summary>
    /// Needs more than the lobby: no queued news, hold, pause or popup. GoOn has to close popups
    /// meanwhile, or this might not come true.
    /// </summary>
    bool IsHome() =>
        IsInLobby()
        && _queue.IsIdle
        && !_game.Arrival.Hold.IsHeld
        && !_game.InGamePlayPauseCheck()
        && UIManager.Instance.CurrentOpenPopup is null;

    string Leave(bool mustBeStraight)
    {
        // Next(4) gives 0 to 3, and 0 goes to the default branch, as does a return from another
        // mode. Only that branch takes the flag for such a return.
        switch (mustBeStraight ? 0 : _chance.Next(4))
        {
            case 1:
                _game.RunEnd.GiveUp();
                return "given up";
            case 2:
                _game.RunEnd.Win();
                return "won";
            case 3:
                _game.RoomFailure.Abort(0, 1, null, "on purpose");
                return "room missing";
            default:
                _game.ReturnToCamp(
                    mustBeStraight,
                    _chance.Next(2) == 0,
                    _chance.Next(2) == 0 ? _trouble.MayFail : null,
                    restoreEventModePopup: _chance.Next(2) == 0
                );
                // Sometimes asks a second time before the game has made a step. The board is still
                // compared after a visit to another mode, although this call asks for no
                // restoring.
                if (_chance.Next(4) == 0)
                    _game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
                return mustBeStraight ? "from another mode" : "straight";
        }
    }

    void Until(Func<bool> happened, string what) => _driver.StepUntil(happened, LongestSeconds, Step, what);

    void Step()
    {
        _trouble.Step();
        GoOn();
        _driver.Step();
    }

    /// <summary>Closes everything that opens, like a player who only wants to set out again.</summary>
    void GoOn()
    {
        Results.WayOn(_driver)?.Press();
        // One chance in 60 per step leaves a popup open for about 60 steps on average, so arrivals
        // also go on underneath it.
        if (UIManager.Instance is { IsTransitioning: false, CurrentOpenPopup: { } popup } && _chance.Next(60) == 0)
        {
            // This popup asks a question, so it is answered by giving up instead of being closed.
            if (popup is ResurrectPopupUI question)
                question.GiveUpButton.Press();
            else
                popup.Close();
        }
        // News about the camp have a screen of their own.
        if (PopupCanvasManager.InstanceOrNone is { IsTutorialContentsOpenPopupOpen: true } hub && _chance.Next(60) == 0)
            hub.CloseTutorialContentsOpenPopup();
        // The shop counts as camp but isn't the lobby, so IsInLobby would stay false until he
        // moves on.
        if (
            _game is { CurrentState: GameManager.GameState.Camp, CurrentRoom.roomData.roomType: RoomType.KarmaShop }
            && !_game.InGamePlayPauseCheck()
        )
            _game.MoveToNextFloor();
    }

    void Walk()
    {
        Grid? from = _game.ActivePlayer?.ThisGrid;
        // Walls may block some ways, so one step to another grid in any of the four is enough.
        foreach (Key way in new[] { Key.W, Key.A, Key.S, Key.D })
        {
            // The last disturbance may still be under way.
            Until(IsHome, "the first step");
            _driver.Press(way, 0.1f);
            _driver.Run(0.4f);
            if (_game.ActivePlayer?.ThisGrid != from)
                return;
        }
        // The same exception as for a wait that takes too long, so ComeBack records it as stuck
        // and restarts.
        throw new TimeoutException(
            $"the hero doesn't walk from {from}: popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}, "
                + $"paused={_game.InGamePlayPauseCheck()}"
        );
    }

    /// <summary>
    /// One number per cell, with 0 for an empty one: 12, nothing and 7 become "12 0 7". A blessing
    /// that has moved therefore counts as a difference too.
    /// </summary>
    string Board() =>
        string.Join(
            ' ',
            _driver
                .Find<BingoManager>()
                .GetCurrentBoardState()
                .Cast<BlessInstance?>()
                .Select(one => one?.BaseData.itemID ?? 0)
        );
}
