/*
 * Ends game runs against a server of its own while the line delays, doubles and loses messages,
 * and checks every result that is shown. Try takes the players in turn, and PlayOne gives each a
 * new clock, server and device, which then lives several lives. In a life, Live calls End again
 * and again until the power fails or the life has had its share; the last life plays no runs but
 * compares the counts of device and server. The fields hold the state of the current player, so
 * players can't be played side by side. Problems gather in _wrong, whose Tell gives the exit code.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// Ends one run after the other over a bad line, and now and then the power fails. The server may delay a result by a
/// second at most, no open stage may close again, and in the end device and server must count the same.
/// </summary>
sealed class RunEnds(int ends, int seed, int players)
{
    const int Floors = 10,
        EndsOfLife = 25,
        LongestWaitSeconds = 1800;
    /// <summary>
    /// The second constant is a tolerance for measuring: a result 1.04 s later still passes, one
    /// 1.06 s later is reported.
    /// </summary>
    const double LongestDelaySeconds = 1,
        PictureSeconds = 0.05;

    readonly Findings _wrong = new();
    readonly Spread _later = new();
    /// <summary>
    /// Won and lost count results that were shown; an end during which the power failed is in
    /// neither. Answered counts those during which at least one answer of the server arrived before
    /// the result was there.
    /// </summary>
    int _won,
        _lost,
        _cuts,
        _answered,
        _player;
    Random _chance;
    WallClock _wall;
    Device _device;
    /// <summary>
    /// The most star seeds that the server may have paid to the current player, the upper limit in
    /// Compare.
    /// </summary>
    long _earned;
    GameDriver _driver;

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static TransitionCanvasManager Covers => TransitionCanvasManager.Instance;

    [Trial("--run-ends", "ends so many runs over a bad line, and compares what device and server count")]
    public static int Run(int ends = 50, int seed = 1, int players = 1) => new RunEnds(ends, seed, players).Try();

    int Try()
    {
        for (int player = 0; player < players; player++)
            PlayOne(player);
        return _wrong.Tell(
            new
            {
                ends = _won + _lost,
                won = _won,
                lost = _lost,
                cuts = _cuts,
                answered = _answered,
                millisecondsLater = _later.Summary,
            }
        );
    }

    void PlayOne(int player)
    {
        _player = player;
        // The same seed draws the same numbers again, and the players get different ones: seed 1
        // gives player 0 the seed 1000 and player 1 the seed 1001.
        _chance = new Random(seed * 1000 + _player);
        _wall = new WallClock();
        using var server = new OwnServer(_wall);
        _device = new Device(_chance, _wall, server) { Hears = _wrong.Hear };
        _earned = 0;
        // By default 50 / 1 / 25 = 2 lives with runs, and the loop adds one more for the
        // comparison. The number of ends is thus rounded to whole lives: 60 ends give 50 at most,
        // and 10 ends up to 25.
        int lives = Math.Max(1, ends / players / EndsOfLife);
        for (int life = 0; life <= lives; life++)
            _device.Live("1.Game", life + 1, driver => Live(driver, isLast: life == lives));
        _cuts += _device.Cuts;
    }

    void Live(GameDriver driver, bool isLast)
    {
        _driver = driver;
        _driver.SignIn();
        Until(static () => Whereabouts.IsHome);
        // A run that the previous life left behind must be given up first, and saving be possible
        // again, before new runs can start.
        if (Save.Continues.Waiting is not null)
        {
            Until(static () => Popups.Get<ContinuePopup>().IsOpen);
            _driver.GiveUpOldRun();
            Until(() => Save.CanSave);
        }
        // Shows a result with no run behind it, to learn how long the transition alone takes. End
        // subtracts this, so that what remains is the delay caused by ending a run.
        double usual = TimeResult(() => Covers.ShowResultWithTransition(isVictory: true, [], null));
        if (isLast)
        {
            // Changes still on their way to the server would make the two counts differ without
            // anything being wrong.
            Until(static () => ServerView.KnowsAll);
            _driver.Run(5);
            Compare();
            return;
        }
        // This comes after the measurement above, so that the cut can't spoil it.
        if (_chance.Next(3) == 0)
            _device.CutAt(_chance.Next(20, 600));
        for (int end = 0; end < EndsOfLife && _device.HasPower; end++)
            End(usual);
        if (_device.HasPower && _chance.Next(2) == 0)
            _driver.FinishSaving();
    }

    void End(double usual)
    {
        // Eat may calm the line, so the trouble for this end has to be set after it.
        Eat();
        Trouble(_driver.Server, _chance);
        int open = Save.Server.highestNormalStageCleared;
        bool isWon = _chance.Next(3) > 0;
        // Until also returns when the power fails, so Eat can come back without enough satiety.
        if (!_device.HasPower)
            return;
        // Floors count from 0: a win ends on floor 9, the last of 10, and a defeat on any from 0
        // to 9.
        SetOut(floor: isWon ? Floors - 1 : _chance.Next(Floors));
        // Read while the run still exists, since none is in progress after its end. The reward is
        // added before the result is shown, so that it is also counted if the power fails in
        // between.
        RunOutcome run = RunOutcome.Capture(Save, StageManager.Instance, isWon);
        _earned += StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale);
        long answers = Game.Of<ServerConnection>().Answers;
        // A victory shown after 1.9 s, where the transition alone takes 1.2 s, came 0.7 s later. A
        // defeat also has the time of the fall taken off.
        double took =
            TimeResult(isWon ? Play.RunEnd.Win : Play.RunEnd.Lose) - usual - (isWon ? 0 : RunEnd.SecondsToFall);
        // The power failed before the result was shown.
        if (!_device.HasPower)
            return;
        if (Game.Of<ServerConnection>().Answers > answers)
            _answered++;
        _later.Add(took * 1000);
        Expect(took <= LongestDelaySeconds + PictureSeconds, $"a result came {took:F2} s later");
        // If stage index 4 was cleared before and it is 3 afterwards, stage 5 is reported.
        Expect(Save.Server.highestNormalStageCleared >= open, $"stage {open + 1} has closed again");
        Expect(!Save.ActiveRun.runInProgress, "the run is still there");
        if (isWon)
            _won++;
        else
            _lost++;
        Play.SetState(GameManager.GameState.Camp);
        Play.onTransition = false;
    }

    /// <summary>Lets the time of a run pass, and more when the satiety isn't enough for the next one.</summary>
    void Eat()
    {
        _wall.Begin += TimeSpan.FromMinutes(55);
        // Every pass lets another hour go by, waits until the server knows all changes, and then
        // fetches the satiety from it, until that pays for a run or the power fails.
        while (Save.Server.satiety < RunEntry.Price && _device.HasPower)
        {
            _wall.Begin += TimeSpan.FromHours(1);
            BadLine.Calm(_driver.Server);
            Until(static () => ServerView.KnowsAll);
            Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
            Until(() => fed.IsCompleted);
        }
    }

    void SetOut(int floor)
    {
        // Eat has seen to it that the satiety suffices, so a refusal stops the trial instead of
        // being counted as a finding.
        if (!Play.RunEntry.TryPay())
            throw new InvalidOperationException("Nobody pays for the run.");
        Save.BeginRun();
        // The floors aren't played: the progress is put straight to the place where the run will
        // end.
        Save.Progress.currentStage = StageManager.Instance.GetUpcomingRunStartStage();
        Save.Progress.currentFloorInStage = floor;
        Play.SetState(GameManager.GameState.InRun);
        Play.RunEnd.Forget();
    }

    /// <summary>
    /// Gives the seconds on the game's clock from the call until one of the two result panels is
    /// active. The result is closed again before returning, which isn't included. If the power
    /// fails, the number means nothing, so End checks for power before using it.
    /// </summary>
    double TimeResult(Action show)
    {
        double start = _driver.Game.Clock.RealTime;
        ResultPanel panel = Covers.resultPanel;
        show();
        Until(() =>
            panel.resultVictoryGO is { Object.IsActive: true } || panel.resultDefeatGO is { Object.IsActive: true }
        );
        double took = _driver.Game.Clock.RealTime - start;
        bool isOpen = false;
        Covers.HideResultWithTransition(postAction: () => isOpen = true);
        Until(() => isOpen);
        return took;
    }

    void Compare()
    {
        // Takes over what the server counts, as each sign-in does.
        ServerSnapshot.Apply(_driver.Ask(_ => ServerSnapshot.FetchAsync()), appliesHighest: true, owner: null);
        if (!_driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true)))
            throw new InvalidOperationException("The server doesn't tell the purse.");
        SaveSnapshotServerFields told = _driver.Ask(BackendClients.Save.GetSnapshotAsync).serverFields;
        WalletBalancesResponse purse = _driver.Ask(BackendClients.Wallet.GetBalancesAsync);
        (int Stage, long Seeds, int Deaths, int Clears) here = (
            Save.Server.highestNormalStageCleared,
            Save.Server.starSeed,
            Save.Server.deathCount,
            Save.Server.clearCount
        );
        (int Stage, long Seeds, int Deaths, int Clears) there = (
            told.highestNormalStageCleared,
            purse.entries.Find(static one => one.currency == "StarSeed").amount,
            told.runStats.deathCount,
            told.runStats.clearCount
        );
        // Both sides are compared as a whole, so a difference in one of the four counts is enough.
        Expect(here == there, $"the device counts {here}, and the server {there}");
        // The server may have paid less: it never hears of a run whose end didn't reach the disk.
        Expect(there.Seeds <= _earned, $"{there.Seeds} star seeds were paid for {_earned}");
        Console.Error.WriteLine($"player {_player}: {there}, earned {_earned}");
    }

    void Expect(bool isRight, string problem) => _wrong.Expect(isRight, $"player {_player}: {problem}");

    /// <summary>Plays on until it has happened or the power has failed.</summary>
    void Until(Func<bool> happened) => _device.Until(() => happened() || !_device.HasPower, LongestWaitSeconds);

    /// <summary>
    /// Draws new trouble for one end. The delay is 0, 0.4, 0.8 or 1.2 s, and the last is more than
    /// the 1.05 s allowed, so a result that waited for such a message would be noticed. A quarter
    /// of the ends lose one to three answers, one in eight loses a request, and one in ten has the
    /// line cut.
    /// </summary>
    static void Trouble(SteppedLine line, Random chance)
    {
        line.IsDouble = chance.Next(4) == 0;
        line.DelaySeconds = chance.Next(4) * 0.4;
        line.LostAnswers = chance.Next(4) == 0 ? chance.Next(1, 4) : 0;
        line.LostRequests = chance.Next(8) == 0 ? 1 : 0;
        line.IsCut = chance.Next(10) == 0;
    }
}
