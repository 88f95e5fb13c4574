/*
 * Simulates a player who changes between two devices, and checks what he keeps. Try runs the
 * rounds; each one starts a game in Begin, plays it in Play and closes or kills it in End, while
 * Until steps the game and answers its popups. What was expected lives between rounds in _left,
 * _told, _opened and each Device, and endings gather in _ended until End knows whether the disk
 * kept them. At the end both devices empty their queues, and the star seeds on the server are
 * compared with what the runs may have paid. One Random drives it all, so the order of its draws
 * matters for a seed.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// One player goes to and fro between two machines, sometimes without a line, and now and then the power goes. A run is
/// paid once, wherever it ends; a stage that is cleared stays open; and who left a run as he should finds the very
/// floor on the other machine.
/// </summary>
sealed class DeviceTurns(int rounds, int seed, bool copied)
{
    const double LongestSeconds = 200;

    /// <summary>
    /// Endings of the current round only. End moves them to _ends once it is known what the disk
    /// has kept.
    /// </summary>
    readonly List<RunEnding> _ended = [];
    readonly Random _chance = new(seed);
    readonly Left _left = new();
    readonly List<RunEnding> _ends = [];
    readonly List<string> _wrong = [];
    Device[] _devices;
    /// <summary>
    /// Counts the steps of Until over all games, and sets the pace of its presses.
    /// </summary>
    int _steps,
        _cuts,
        _offline,
        _begun,
        _goneOn,
        _elsewhere,
        _won,
        _fallen,
        _exchanged,
        _opened = -1,
        _told = -1,
        _round;
    Machines _machines;
    bool _isCut;

    [Trial(
        "--turns",
        "lets a player go to and fro between two machines, offline and with power cuts, and looks what he has lost "
            + "or got twice"
    )]
    public static int Run(int rounds = 5, int seed = 1, bool copied = false) =>
        new DeviceTurns(rounds, seed, copied).Try();

    int Try()
    {
        using Machines machines = _machines = new();
        // Only one device at first; PlayRound adds the second in round 1.
        _devices = [new(_machines.Add())];
        for (int round = 0; round < rounds; round++)
            PlayRound(round);
        // Both tell what they still have to tell.
        _machines.Clock.Now += TimeSpan.FromHours(1);
        long owned = 0;
        foreach (Device device in _devices)
        {
            GameDriver driver = _machines.Start(device.Disk, "dim");
            try
            {
                Until(driver, static () => AuthManager.Instance.IsServerSessionReady);
                // The condition is asked before each step, so the clock runs a second ahead each
                // time and retries that lie hours away come due soon.
                Until(driver, () =>
                {
                    // What the server refuses is tried for hours.
                    _machines.Clock.Now += TimeSpan.FromSeconds(1);
                    return DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0;
                });
                // The balance is asked only on the last device, when each one has had its turn to
                // empty its queue, or the server might not have heard of every run.
                if (device != _devices[^1])
                    continue;
                owned = driver
                    .Ask(static ct => BackendClients.Wallet.GetBalancesAsync(ct))
                    .entries.Single(static one => one.currency == "StarSeed")
                    .amount;
            }
            catch (TimeoutException problem)
            {
                _wrong.Add(problem.Message);
            }
            finally
            {
                driver.Log.Errors.Clear();
                _machines.Stop(driver);
            }
        }
        ILookup<string, RunEnding> runs = _ends.ToLookup(static one => one.Run);
        (int least, int most) = (
            runs.Sum(static run =>
                run.Where(static one => one.IsKept).Select(static one => one.Reward).DefaultIfEmpty().Min()
            ),
            runs.Sum(static run => run.Max(static one => one.Reward))
        );
        if (owned < least || owned > most)
            _wrong.Add($"{runs.Count} runs have paid {least} to {most} star seeds, and he has {owned}");
        foreach (string problem in _wrong.Take(40))
            Console.Error.WriteLine(problem);
        Trials.Tell(
            new
            {
                rounds,
                seed,
                cuts = _cuts,
                offline = _offline,
                exchanged = _exchanged,
                begun = _begun,
                goneOn = _goneOn,
                elsewhere = _elsewhere,
                won = _won,
                fallen = _fallen,
                cleared = _opened + 1,
                starSeeds = owned,
                disputed = runs.Count(static run => run.Select(static one => one.IsVictory).Distinct().Count() > 1),
                sure = most == least,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count == 0 ? 0 : 1;
    }

    void PlayRound(int round)
    {
        _round = round;
        // The second one gets the key of the first, or all that is there.
        if (_round == 1)
            _devices =
            [
                _devices[0],
                new(_machines.Add(copied ? _devices[0].Disk : null)) { Opened = copied ? _devices[0].Opened : -1 },
            ];
        // From round 1 on either device may be next, also the same one again. From round 2 on, one
        // round in four has no line.
        Device here = _devices[_round == 0 ? 0 : _chance.Next(2)];
        _isCut = _round > 1 && _chance.Next(4) == 0;
        _machines.Clock.Now += TimeSpan.FromHours(6);
        GameDriver driver = Begin(here, _isCut);
        try
        {
            Play(driver, here, _isCut);
        }
        catch (IOException) { } // The power is gone.
        catch (TimeoutException problem)
        {
            _wrong.Add(problem.Message);
        }
        // Also runs after a timeout or a power cut, since the driver must be stopped and the
        // endings settled before the next round.
        End(driver, here);
    }

    GameDriver Begin(Device device, bool isCut)
    {
        // The game may ask to be started anew, for instance right after it has signed in. Each
        // such request closes this game and starts another on the same disk; the fourth in a row
        // gives up.
        for (int starts = 0; ; starts++)
        {
            GameDriver driver = _machines.Start(device.Disk);
            driver.Server.IsCut = isCut;
            if (isCut)
                _offline++;
            GameManager game = driver.Find<GameManager>();
            // Waits for the restart or the quiet camp, whichever comes first. Without a line no
            // session can be expected, so the camp is enough.
            Until(driver, () =>
                driver.Game.Application.RestartScene is not null
                || game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
                    && (isCut || AuthManager.Instance.IsServerSessionReady)
            );
            // The request to restart may come only after the camp is reached, so it is looked at
            // again after these seconds.
            driver.Run(isCut ? 4 : 2);
            if (driver.Game.Application.RestartScene is null)
                return driver;
            _exchanged++;
            _machines.Close(driver);
            if (starts == 3)
                throw new InvalidOperationException($"round {_round}: the game begins anew without end.");
        }
    }

    void Play(GameDriver driver, Device here, bool isCut)
    {
        (GameManager game, SaveLoadDataManager save) = (driver.Find<GameManager>(), driver.Find<SaveLoadDataManager>());
        int cleared = save.Server.highestNormalStageCleared;
        // Without a line he can know only what this device knew. With one, he must also have what
        // the server was told: 2 here and 3 told demand at least 3.
        if (cleared < (isCut ? here.Opened : Math.Max(here.Opened, _told)))
            _wrong.Add(
                $"round {_round}: {cleared} stages are cleared, and it were {here.Opened} here and {_told} "
                    + $"on the server"
            );
        ContinuePopup question = Popups.Get<ContinuePopup>();
        Until(driver, () => question.IsOpen || !game.InGamePlayPauseCheck());
        ActiveRunData? offered = question.IsOpen ? save.Continues.Waiting?.activeRun : null;
        // Wrong if nothing is offered, or the same run on a lower floor: left on floor 4, floor 3
        // is an error and floor 5 isn't. A different run passes.
        if (
            _left.MustBeOffered(here, isCut) is { } expected
            && (
                !question.IsOpen
                || save.Continues.Waiting?.activeRun is { } waits
                    && waits.runId == expected.Run
                    && waits.progress.currentFloorInStage < expected.Floor
            )
        )
            _wrong.Add(
                $"round {_round}: floor {expected.Floor} of {expected.Run} was left "
                    + $"{(_left.At == here ? "here" : "elsewhere")}, and "
                    + $"{(offered is null ? "nothing" : $"{offered.progress.currentFloorInStage} of {offered.runId}")}"
                    + " is offered"
            );
        // Drawn here but used only once he is in a room, so that the power doesn't go while he
        // gets there.
        bool mayBeKilled = _chance.Next(3) == 0;
        if (question.IsOpen)
        {
            // Read before the answer, and counted only if that really leads back into a run.
            bool isFromElsewhere = _left.At != here;
            // It takes no press while it rises.
            Until(driver, () =>
            {
                if (question.IsOpen && _steps % 120 == 0)
                    driver.Click(question.confirmButton);
                return !question.IsOpen && !game.InGamePlayPauseCheck();
            });
            if (game.CurrentState == GameManager.GameState.InRun)
                (_goneOn, _elsewhere) = (_goneOn + 1, _elsewhere + (isFromElsewhere ? 1 : 0));
        }
        if (game.CurrentState == GameManager.GameState.Camp)
        {
            Until(driver, () => !game.InGamePlayPauseCheck());
            Task<bool> fed = driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
            Until(driver, () => fed.IsCompleted);
            // In the camp this call leads into a run; further down the same call ends one with a
            // victory.
            game.OnStageClear();
            Until(driver, () => InRoom(game));
            _begun++;
        }
        game.ActivePlayer?.HealthSystem.SetCheatImmortal(true);
        // The power goes within the next 1 to 59 changes of the disk, wherever the play is by
        // then. Until notices it and throws.
        if (mayBeKilled)
            here.Disk.CallsLeft = _chance.Next(1, 60);
        // Goes up at most four floors and stops at floor 8, so that the victory below can set the
        // ninth itself.
        for (int floors = _chance.Next(5); floors > 0 && save.CurrentFloorInStage < 8; floors--)
        {
            driver.Run(_chance.Next(5, 40));
            game.MoveToNextFloor();
            Until(driver, () => InRoom(game));
        }
        // 0 wins, 1 gives up, and 2 or 3 leave the run as it is, for a later round to continue.
        int end = _chance.Next(4);
        if (end < 2)
        {
            // Floors take their time, or the server wouldn't believe in them.
            _machines.Clock.Now += TimeSpan.FromMinutes(20);
            game.ActivePlayer?.HealthSystem.SetCheatImmortal(false);
            bool isVictory = end == 0;
            if (isVictory)
                save.Progress.currentFloorInStage = 9;
            // Noted while the run is still there to be read, and after the floor was set, because
            // the reward depends on the floors.
            Note(isVictory);
            if (isVictory)
                game.OnStageClear();
            else
                game.GiveUpFromSettingsToKarmaShop();
            Until(driver, () => game is { CurrentState: GameManager.GameState.Camp, onTransition: false });
            if (isVictory)
                _won++;
            else
                _fallen++;
        }
        driver.Run(_chance.Next(8));
        // If the power has held out, the countdown is called off, so that it can't strike while
        // the game is closed.
        if (here.Disk.CallsLeft > 0)
            here.Disk.CallsLeft = int.MaxValue;
    }

    void End(GameDriver driver, Device here)
    {
        // A power cut during play counts as killed, and one other round in five is killed here.
        bool isKilled = here.Disk.CallsLeft <= 0 || _chance.Next(5) == 0;
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        if (!isKilled)
        {
            Task closed = driver.Game.Application.Quit();
            Until(driver, () => closed.IsCompleted);
            _left.Note(here, save, _isCut);
            here.Opened = save.Server.highestNormalStageCleared;
            // The server surely knows of the stages only if there was a line and nothing waits in
            // the queue any more.
            if (!_isCut && DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0)
                _told = Math.Max(_told, here.Opened);
            _opened = Math.Max(_opened, here.Opened);
        }
        else
        {
            _cuts++;
            // After a cut nobody can say which floor the disk holds, so the next round expects no
            // offer.
            _left.Forget();
        }
        // Set before the game is stopped, so that a killed one can't write a last save.
        here.Disk.CallsLeft = isKilled ? 0 : int.MaxValue;
        // A game without power complains with good reason, so its errors are dropped; those of a
        // proper end count as wrong.
        string[] errors = isKilled ? [] : [.. driver.Log.Errors];
        driver.Log.Errors.Clear();
        try
        {
            _machines.Stop(driver);
        }
        catch (InvalidOperationException) when (isKilled) { } // It says that the power is gone.
        if (isKilled)
            here.Disk.Restart(_chance);
        // Only the server may have heard of it.
        _ends.AddRange(_ended.Select(one => one with { IsKept = !(isKilled && IsInProgress(here.Disk, one.Run)) }));
        _ended.Clear();
        foreach (string error in errors)
            _wrong.Add($"round {_round}: {error}");
    }

    void Note(bool isVictory)
    {
        // Works out the expected reward from the state of the game at this moment, so it has to be
        // called before the run is ended.
        RunOutcome run = RunOutcome.Capture(SaveLoadDataManager.Instance, StageManager.Instance, isVictory);
        _ended.Add(
            new(
                run.Name,
                run.Route?.stageIndex ?? run.ListedIndex ?? -1,
                isVictory,
                StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale),
                IsKept: true
            )
        );
    }

    void Until(GameDriver driver, Func<bool> happened)
    {
        GameManager? game = GameManager.InstanceOrNone;
        // Time is that of the game, counted anew for each call. The power is checked before every
        // step, and popups are answered at every 120th, which leaves them time to open and close
        // between presses.
        for (double latest = driver.Game.Clock.RealTime + LongestSeconds; !happened(); driver.Step())
            if (_devices.Any(static device => device.Disk.CallsLeft <= 0))
                throw new IOException(ForgetfulFiles.NoPower);
            // Whatever is new in the camp is told, and he reads it.
            else if (++_steps % 120 == 0)
            {
                PopupCanvasManager.InstanceOrNone?.CloseTutorialContentsOpenPopup();
                if (
                    UIManager.InstanceOrNone?.CurrentOpenPopup is ResurrectPopupUI
                    {
                        GiveUpButton: { isPressable: true } no
                    }
                )
                {
                    // He has fallen without the trial's doing. The defeat is noted before the
                    // click that ends the run.
                    Note(isVictory: false);
                    driver.Click(no);
                }
                // Without a line nothing grows back, and after a few runs he eats at the gate.
                if (
                    UIManager.InstanceOrNone?.CurrentOpenPopup is SatietyChargePopupUI
                    {
                        AdFreeChargeButton: { isPressable: true } eat
                    }
                )
                    driver.Click(eat);
                ResultPanel results = driver.Find<TransitionCanvasManager>().resultPanel;
                foreach (Button? goOn in (Button?[])[results.victoryConfirmButton, results.defeatConfirmButton])
                    if (goOn is { Object.IsActive: true, isPressable: true })
                        driver.Click(goOn);
            }
            else if (driver.Game.Clock.RealTime > latest)
            {
                // What still waits to be sent goes into the message, as a stuck queue is a likely
                // cause.
                IEnumerable<string> waiting = DurableOutboundQueue
                    .SnapshotForUid(AuthRuntimeContext.Uid)
                    .Select(static item => $"{item.type}:{item.retryCount}:{item.lastError}");
                throw new TimeoutException(
                    $"nothing more happens in {game?.CurrentState}, "
                        + $"popup={UIManager.InstanceOrNone?.CurrentOpenPopup?.Object.Name}, "
                        + $"transition={game?.onTransition}, stopped={game?.onGameStop}, "
                        + $"waiting={string.Join(" ", waiting)}"
                );
            }
    }

    /// <summary>
    /// The phase is asked too, because the run can have begun before its room has one.
    /// </summary>
    static bool InRoom(GameManager game) =>
        game is { CurrentState: GameManager.GameState.InRun, onTransition: false }
        && game.CurrentRoomPhase != GameManager.RoomPhase.None;

    static bool IsInProgress(ForgetfulFiles disk, string run)
    {
        using GameDriver reader = GameDriver.Start("ground", files: disk);
        // Loads the save in a game of its own, so that the answer comes from the disk and not from
        // what the killed game remembered.
        SaveLoadDataManager save = reader.Find<SaveLoadDataManager>();
        save.LoadGame();
        return save.ActiveRun.runInProgress && save.ActiveRun.runId == run;
    }

    /// <param name="IsKept">It was on the disk before the power went.</param>
    sealed record RunEnding(string Run, int Stage, bool IsVictory, int Reward, bool IsKept);

    sealed class Device(ForgetfulFiles disk)
    {
        public ForgetfulFiles Disk => disk;
        /// <summary>
        /// Stages cleared when this device was last closed properly; -1 until then, which any value
        /// satisfies.
        /// </summary>
        public int Opened { get; set; } = -1;
    }

    /// <summary>The run that he left as he should, with a line or without.</summary>
    sealed class Left
    {
        (string Run, int Floor)? _run;
        /// <summary>
        /// Whether he left with a line. Only then can the other device be expected to offer the
        /// run, and only if it has a line itself; the device where he left must offer it in any
        /// case.
        /// </summary>
        bool _isTold;

        public Device? At { get; private set; }

        /// <summary>
        /// Keeps no run if the save has none that may go on, and then no offer is demanded
        /// anywhere.
        /// </summary>
        public void Note(Device here, SaveLoadDataManager save, bool isCut) =>
            (At, _isTold, _run) = (
                here,
                !isCut,
                Continues.MayGoOn(save.ActiveRun) ? (save.ActiveRun.runId, save.CurrentFloorInStage) : null
            );

        /// <summary>
        /// Without At neither device matches, so _isTold may keep its old value.
        /// </summary>
        public void Forget() => (At, _run) = (null, null);

        /// <summary>Null when nobody can know.</summary>
        public (string Run, int Floor)? MustBeOffered(Device here, bool isCut) =>
            here == At || _isTold && !isCut && At is not null ? _run : null;
    }
}
