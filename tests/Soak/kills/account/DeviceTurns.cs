using OutGame.Auth;

/// <summary>
/// One player switches between two devices, sometimes without a connection, and now and then the power fails. A run
/// must be paid once, wherever it ends; a cleared stage must stay open; and when he closed the game properly, the other
/// device must offer him the very floor where he stopped.
/// </summary>
sealed class DeviceTurns(int rounds, int seed, bool copied)
{
    const float LongestSeconds = 200;
    const int StepsBetweenPresses = 120,
        LastFloor = 9;

    /// <summary>What must have happened at least once in so many rounds. Otherwise the trial proves little.</summary>
    static readonly IReadOnlyList<(string What, int InRounds)> _needed =
    [
        ("cuts", 12),
        ("goneOn", 12),
        ("exchanged", 50),
        ("elsewhere", 100),
    ];

    readonly Random _chance = new(seed);
    readonly Left _left = new();

    /// <summary>How runs have ended. Those of this round wait until it is known whether the disk has them.</summary>
    readonly List<RunEnding> _ends = [],
        _endsOfRound = [];
    readonly Tally _done = new();
    readonly Findings _wrong = new();
    Device[] _used;
    int _steps,
        _round;

    /// <summary>The highest cleared stage on any device, and the highest of which the server has heard.</summary>
    int _cleared = -1,
        _clearedAtServer = -1;
    Devices _devices;
    bool _isCut;

    [Trial(
        "--turns",
        "lets a player switch between two devices, offline and with power cuts, and checks that nothing is "
            + "lost or paid twice"
    )]
    public static int Run(int rounds = 12, int seed = 1, bool copied = false) =>
        new DeviceTurns(rounds, seed, copied).Try();

    int Try()
    {
        using Devices devices = _devices = new();
        _used = [new(_devices.Add())];
        for (int round = 0; round < rounds; round++)
            PlayRound(round);
        _devices.Clock.Begin += TimeSpan.FromHours(1);
        long owned = 0;
        foreach (Device device in _used)
            owned = TellAll(device);
        ILookup<string, RunEnding> runs = _ends.ToLookup(static one => one.Run);
        int least = runs.Sum(static run =>
                run.Where(static one => one.IsKept).Select(static one => one.Reward).DefaultIfEmpty().Min()
            ),
            most = runs.Sum(static run => run.Max(static one => one.Reward));
        _wrong.Expect(
            owned >= least && owned <= most,
            $"{runs.Count} runs have paid {least} to {most} star seeds, and he has {owned}"
        );
        foreach ((string what, int inRounds) in _needed)
            _wrong.Expect(
                _done.GetValueOrDefault(what) >= rounds / inRounds,
                $"{what}: only {_done.GetValueOrDefault(what)} in {rounds} rounds"
            );
        return _wrong.Tell(
            new
            {
                rounds,
                seed,
                done = _done,
                cleared = _cleared + 1,
                starSeeds = owned,
                disputed = runs.Count(static run => run.Select(static one => one.IsVictory).Distinct().Count() > 1),
                sure = most == least,
            }
        );
    }

    /// <summary>Lets this device report everything that the server hasn't heard yet.</summary>
    /// <returns>How many star seeds the server counts after that.</returns>
    long TellAll(Device device)
    {
        GameDriver driver = _devices.Start(device.Disk, "dim");
        try
        {
            Until(driver, static () => AuthManager.Instance.IsServerSessionReady);
            Until(driver, () =>
            {
                // The game repeats for hours what the server refuses, so the clock runs faster here.
                _devices.Clock.Begin += TimeSpan.FromSeconds(1);
                return ServerView.KnowsAll;
            });
            return driver.Balance("StarSeed");
        }
        catch (TimeoutException problem)
        {
            _wrong.Add(problem.Message);
            return 0;
        }
        finally
        {
            _wrong.TakeErrors(driver, "the last reports");
            _devices.Stop(driver);
        }
    }

    void PlayRound(int round)
    {
        _round = round;
        // The second device gets either only the key of the account, or a copy of the whole disk.
        if (_round == 1)
            _used =
            [
                _used[0],
                new(_devices.Add(copied ? _used[0].Disk : null)) { Cleared = copied ? _used[0].Cleared : -1 },
            ];
        Device here = _used[_round == 0 ? 0 : _chance.Next(2)];
        _isCut = _round > 1 && _chance.Next(4) == 0;
        _devices.Clock.Begin += TimeSpan.FromHours(6);
        GameDriver driver = Begin(here);
        try
        {
            Play(driver, here);
        }
        catch (IOException) { } // The power is gone.
        catch (TimeoutException problem)
        {
            _wrong.Add(problem.Message);
        }
        End(driver, here);
    }

    GameDriver Begin(Device device)
    {
        for (int starts = 0; ; starts++)
        {
            GameDriver driver = _devices.Start(device.Disk);
            driver.Server.IsCut = _isCut;
            if (_isCut)
                _done.Add("offline");
            Until(driver, () =>
                driver.Game.Application.RestartScene is not null
                || Whereabouts.IsInCamp && (_isCut || AuthManager.Instance.IsServerSessionReady)
            );
            driver.Run(_isCut ? 4 : 2);
            if (driver.Game.Application.RestartScene is null)
                return driver;
            _done.Add("exchanged");
            _devices.Close(driver);
            if (starts == 3)
                throw new InvalidOperationException($"round {_round}: the game begins anew without end.");
        }
    }

    void Play(GameDriver driver, Device here)
    {
        GameManager game = driver.Find<GameManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        int cleared = save.Server.highestNormalStageCleared;
        _wrong.Expect(
            cleared >= (_isCut ? here.Cleared : Math.Max(here.Cleared, _clearedAtServer)),
            $"round {_round}: the highest stage is {cleared}, and was {here.Cleared} here and {_clearedAtServer} on "
                + "the server"
        );
        ContinuePopup question = Popups.Get<ContinuePopup>();
        Until(driver, () => question.IsOpen || !game.InGamePlayPauseCheck());
        CheckOffer(question.IsOpen ? save.Continues.Waiting?.activeRun : null, here);
        bool mayBeKilled = _chance.Next(3) == 0;
        if (question.IsOpen)
            GoOn(driver, question, isFromElsewhere: _left.At is { } last && last != here);
        if (game.CurrentState == GameManager.GameState.Camp)
            SetOut(driver, game);
        game.ActivePlayer?.HealthSystem.SetCheatImmortal(true);
        if (mayBeKilled)
            here.Disk.CallsLeft = _chance.Next(1, 60);
        for (int floors = _chance.Next(5); floors > 0 && save.CurrentFloorInStage < LastFloor - 1; floors--)
        {
            driver.Run(_chance.Next(5, 40));
            game.MoveToNextFloor();
            Until(driver, static () => Whereabouts.IsInRun);
        }
        // Half of the runs stay unfinished.
        if (_chance.Next(2) == 0)
            EndRun(driver, game, isVictory: _chance.Next(2) == 0);
        driver.Run(_chance.Next(8));
        if (here.Disk.CallsLeft > 0)
            here.Disk.CallsLeft = int.MaxValue;
    }

    void CheckOffer(ActiveRunData? offered, Device here)
    {
        if (_left.MustBeOffered(here, _isCut) is not { } expected)
            return;
        _wrong.Expect(
            offered is not null
                && (offered.runId != expected.Run || offered.progress.currentFloorInStage >= expected.Floor),
            $"round {_round}: floor {expected.Floor} of {expected.Run} was left "
                + $"{(_left.At == here ? "here" : "elsewhere")}, and floor {offered?.progress.currentFloorInStage} of "
                + $"\"{offered?.runId}\" is offered"
        );
    }

    void GoOn(GameDriver driver, ContinuePopup question, bool isFromElsewhere)
    {
        GameManager game = driver.Find<GameManager>();
        // The popup ignores presses while it opens.
        Until(driver, () =>
        {
            if (question.IsOpen && _steps % StepsBetweenPresses == 0)
                driver.Click(question.confirmButton);
            return !question.IsOpen && !game.InGamePlayPauseCheck();
        });
        if (game.CurrentState != GameManager.GameState.InRun)
            return;
        _done.Add("goneOn");
        if (isFromElsewhere)
            _done.Add("elsewhere");
    }

    void SetOut(GameDriver driver, GameManager game)
    {
        Until(driver, () => !game.InGamePlayPauseCheck());
        Task<bool> fed = driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
        Until(driver, () => fed.IsCompleted);
        game.OnStageClear();
        Until(driver, static () => Whereabouts.IsInRun);
        _done.Add("begun");
    }

    void EndRun(GameDriver driver, GameManager game, bool isVictory)
    {
        // The server doesn't believe in runs that were too fast.
        _devices.Clock.Begin += TimeSpan.FromMinutes(20);
        game.ActivePlayer?.HealthSystem.SetCheatImmortal(false);
        if (isVictory)
            driver.Find<SaveLoadDataManager>().Progress.currentFloorInStage = LastFloor;
        Note(isVictory);
        if (isVictory)
            game.OnStageClear();
        else
            game.GiveUpFromSettingsToKarmaShop();
        Until(driver, static () => Whereabouts.IsInCamp);
        _done.Add(isVictory ? "won" : "fallen");
    }

    void End(GameDriver driver, Device here)
    {
        bool isKilled = here.Disk.CallsLeft <= 0 || _chance.Next(5) == 0;
        if (isKilled)
            CutPower(driver, here);
        else
            Close(driver, here);
        // After a power cut it may be that only the server knows of the end of a run.
        _ends.AddRange(
            _endsOfRound.Select(one => one with { IsKept = !(isKilled && IsInProgress(here.Disk, one.Run)) })
        );
        _endsOfRound.Clear();
    }

    void Close(GameDriver driver, Device here)
    {
        Task closed = driver.Game.Application.Quit();
        Until(driver, () => closed.IsCompleted);
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        _left.Note(here, save, _isCut);
        here.Cleared = save.Server.highestNormalStageCleared;
        if (!_isCut && ServerView.KnowsAll)
            _clearedAtServer = Math.Max(_clearedAtServer, here.Cleared);
        _cleared = Math.Max(_cleared, here.Cleared);
        here.Disk.CallsLeft = int.MaxValue;
        _wrong.TakeErrors(driver, $"round {_round}");
        _devices.Stop(driver);
    }

    void CutPower(GameDriver driver, Device here)
    {
        _done.Add("cuts");
        _left.Forget();
        here.Disk.CallsLeft = 0;
        // Saves that fail without power are logged as errors.
        driver.Log.Errors.Clear();
        try
        {
            _devices.Stop(driver);
        }
        catch (InvalidOperationException) { } // The game says that the power is gone.
        here.Disk.Restart(_chance);
    }

    void Note(bool isVictory)
    {
        RunOutcome run = RunOutcome.Capture(SaveLoadDataManager.Instance, StageManager.Instance, isVictory);
        _endsOfRound.Add(
            new(
                run.PaidRunId,
                isVictory,
                StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale),
                IsKept: true
            )
        );
    }

    void Until(GameDriver driver, Func<bool> happened) =>
        driver.StepUntil(happened, LongestSeconds, () => Step(driver), $"What he waits for in round {_round}");

    void Step(GameDriver driver)
    {
        if (_used.Any(static device => device.Disk.CallsLeft <= 0))
            throw new IOException(ForgetfulFiles.NoPower);
        if (++_steps % StepsBetweenPresses == 0)
            Read(driver);
        driver.Step();
    }

    /// <summary>Closes whatever asks for an answer, so that play goes on.</summary>
    void Read(GameDriver driver)
    {
        PopupCanvasManager.InstanceOrNone?.CloseTutorialContentsOpenPopup();
        switch (UIManager.InstanceOrNone?.CurrentOpenPopup)
        {
            case ResurrectPopupUI { GiveUpButton: { isPressable: true } no }:
                Note(isVictory: false);
                driver.Click(no);
                break;
            // Without a connection satiety doesn't grow back, so after a few runs the gate asks him to eat.
            case SatietyChargePopupUI { AdFreeChargeButton: { isPressable: true } eat }:
                driver.Click(eat);
                break;
        }
        Results.Read(driver);
    }

    static bool IsInProgress(ForgetfulFiles disk, string run)
    {
        using GameDriver reader = GameDriver.Start("ground", files: disk);
        SaveLoadDataManager save = reader.Find<SaveLoadDataManager>();
        save.LoadGame();
        return save.ActiveRun.runInProgress && save.ActiveRun.runId == run;
    }

    /// <param name="IsKept">Whether the end of the run had reached the disk before the power failed.</param>
    sealed record RunEnding(string Run, bool IsVictory, int Reward, bool IsKept);

    sealed class Device(ForgetfulFiles disk)
    {
        public ForgetfulFiles Disk => disk;

        /// <summary>The highest cleared stage on this device when it was last closed.</summary>
        public int Cleared { get; set; } = -1;
    }

    /// <summary>The run of the last game that was closed properly.</summary>
    sealed class Left
    {
        (string Run, int Floor)? _run;
        bool _isTold;

        public Device? At { get; private set; }

        public void Note(Device here, SaveLoadDataManager save, bool isCut)
        {
            At = here;
            _isTold = !isCut;
            _run = Continues.MayGoOn(save.ActiveRun) ? (save.ActiveRun.runId, save.CurrentFloorInStage) : null;
        }

        public void Forget()
        {
            At = null;
            _run = null;
        }

        /// <summary>The run that this device must offer to continue; null when it can't know of one.</summary>
        public (string Run, int Floor)? MustBeOffered(Device here, bool isCut)
        {
            bool hearsOfIt = _isTold && !isCut;
            return here == At || hearsOfIt ? _run : null;
        }
    }
}
