/*
 * Gives each player a server and a device of his own, and lets the device live several times, with
 * many run ends in a life. End pays for a run, sets it up near its finish, ends it over a
 * disturbed line and times the result against one shown without a run. The last life ends no runs:
 * it waits until the server knows all, and Compare sets both counts side by side. Until also comes
 * back when the power is gone, so whoever relies on what it waited for must ask HasPower first.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// One run after another ends on a line that loses, delays and doubles, and now and then the power goes. Each result
/// must come at most a second later than without a server, no stage that was open may close, and in the end device and
/// server must count the same.
/// </summary>
sealed class RunEnds(int ends, int seed, int players)
{
    const int Floors = 10,
        EndsOfLife = 25,
        LongestWaitSeconds = 1800;
    /// <summary>
    /// Together they allow 1.05 seconds: a result 0.9 seconds later than usual passes, and one 1.1
    /// seconds later is noted as wrong.
    /// </summary>
    const double LongestDelaySeconds = 1,
        PictureSeconds = 0.05;

    readonly Findings _wrong = new();
    readonly Spread _later = new();
    int _won,
        _lost,
        _cuts,
        _answered,
        _player;
    /// <summary>
    /// PlayOne sets the chance, the wall clock, the device and the earnings for a player, and Live
    /// sets the rest for each life. Nothing below works before both have run.
    /// </summary>
    Random _chance;
    WallClock _wall;
    Device _device;
    /// <summary>
    /// Star seeds of this player's runs over all his lives, counted before each end, so also for
    /// those that the power cuts off.
    /// </summary>
    long _earned;
    GameDriver _driver;
    GameManager _game;
    SaveLoadDataManager _save;
    TransitionCanvasManager _covers;

    [Trial("--run-ends", "ends so many runs over a bad line, and compares what device and server count")]
    public static int Play(int ends = 50, int seed = 1, int players = 1) => new RunEnds(ends, seed, players).Try();

    int Try()
    {
        for (int player = 0; player < players; player++)
            PlayOne(player);
        Trials.Tell(
            new
            {
                ends = _won + _lost,
                won = _won,
                lost = _lost,
                cuts = _cuts,
                answered = _answered,
                millisecondsLater = _later.Summary,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count == 0 ? 0 : 1;
    }

    void PlayOne(int player)
    {
        _player = player;
        // Keeps the players of neighbouring seeds apart: seed 1 has 1000, 1001 and so on, and seed
        // 2 starts at 2000.
        _chance = new Random(seed * 1000 + _player);
        _wall = new WallClock();
        using var server = new OwnServer(_wall);
        _device = new Device(_chance, _wall, server) { Hears = _wrong.Hear };
        _earned = 0;
        // Whole numbers, so the ends are rounded: 60 for one player make 2 lives of 25, and 10
        // still make one life of 25. The loop adds one more life for the comparison.
        int lives = Math.Max(1, ends / players / EndsOfLife);
        for (int life = 0; life <= lives; life++)
            _device.Live("1.Game", life + 1, driver => Live(driver, isLast: life == lives));
        _cuts += _device.Cuts;
    }

    void Live(GameDriver driver, bool isLast)
    {
        _driver = driver;
        _game = _driver.Find<GameManager>();
        _save = _driver.Find<SaveLoadDataManager>();
        _covers = _driver.Find<TransitionCanvasManager>();
        _driver.SignIn();
        Until(static () => Whereabouts.IsHome);
        // An earlier life may have stopped in the middle of a run. That run is given up first, and
        // nothing goes on until saving is possible again.
        if (_save.Continues.Waiting is not null)
        {
            Until(static () => Popups.Get<ContinuePopup>().IsOpen);
            _driver.GiveUpOldRun();
            Until(() => _save.CanSave);
        }
        // Shows a result without ending a run, so this is the time that the picture alone takes.
        // End subtracts it from what it measures.
        double usual = TimeResult(() => _covers.ShowResultWithTransition(isVictory: true, [], null));
        if (isLast)
        {
            Until(static () => ServerView.KnowsAll);
            _driver.Run(5);
            Compare();
            return;
        }
        // In about one life of three the power goes on the way. The loop below then stops early,
        // so fewer runs may end than were asked for.
        if (_chance.Next(3) == 0)
            _device.CutAt(_chance.Next(20, 600));
        for (int end = 0; end < EndsOfLife && _device.HasPower; end++)
            End(usual);
        if (_device.HasPower && _chance.Next(2) == 0)
            _driver.FinishSaving();
    }

    void End(double usual)
    {
        Eat();
        Trouble(_driver.Server, _chance);
        int open = _save.Server.highestNormalStageCleared;
        // Two of three runs are won. A win ends on floor index 9, the last of ten, and a loss on
        // any from 0 to 9.
        bool isWon = _chance.Next(3) > 0;
        if (!_device.HasPower)
            return;
        SetOut(floor: isWon ? Floors - 1 : _chance.Next(Floors));
        // Taken before the run ends, while the save still describes it, to work out what the
        // server may pay at most.
        RunOutcome run = RunOutcome.Capture(_save, StageManager.Instance, isWon);
        _earned += StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale);
        long answers = Game.Of<ServerConnection>().Answers;
        // A lost run also shows the hero's fall, which is no delay, so its seconds are taken off
        // as well.
        double took =
            TimeResult(isWon ? _game.RunEnd.Win : _game.RunEnd.Lose) - usual - (isWon ? 0 : RunEnd.SecondsToFall);
        // The power went before the result was shown.
        if (!_device.HasPower)
            return;
        if (Game.Of<ServerConnection>().Answers > answers)
            _answered++;
        _later.Add(took * 1000);
        if (took > LongestDelaySeconds + PictureSeconds)
            _wrong.Add($"player {_player}: a result came {took:F2} s later");
        if (_save.Server.highestNormalStageCleared < open)
            _wrong.Add($"player {_player}: stage {open + 1} has closed again");
        if (_save.ActiveRun.runInProgress)
            _wrong.Add($"player {_player}: the run is still there");
        if (isWon)
            _won++;
        else
            _lost++;
        // Nobody walks home here: state and transition are set back by hand, so that the next run
        // can set out.
        _game.SetState(GameManager.GameState.Camp);
        _game.onTransition = false;
    }

    /// <summary>
    /// Lets the time of a run pass, and more while the satiety that grows back doesn't pay for the next one.
    /// </summary>
    void Eat()
    {
        _wall.Begin += TimeSpan.FromMinutes(55);
        while (_save.Server.satiety < RunEntry.Price && _device.HasPower)
        {
            // The line may still be cut from the last end, and then the wait for the server might
            // not finish. End disturbs it again after the meal.
            _wall.Begin += TimeSpan.FromHours(1);
            BadLine.Calm(_driver.Server);
            Until(static () => ServerView.KnowsAll);
            Task<bool> fed = _driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
            Until(() => fed.IsCompleted);
        }
    }

    void SetOut(int floor)
    {
        // Eat must have come before, or the satiety may not suffice. No floor is played: the
        // progress is simply set to where the run shall end.
        if (!_game.RunEntry.TryPay())
            throw new InvalidOperationException("Nobody pays for the run.");
        _save.BeginRun();
        _save.Progress.currentStage = StageManager.Instance.GetUpcomingRunStartStage();
        _save.Progress.currentFloorInStage = floor;
        _game.SetState(GameManager.GameState.InRun);
        _game.RunEnd.Forget();
    }

    /// <summary>
    /// Takes the time before it hides the result, so hiding doesn't count, but returns only once
    /// the panel is gone and the next can be shown. If the power goes, it returns too, with a
    /// number that means nothing.
    /// </summary>
    double TimeResult(Action show)
    {
        double start = _driver.Game.Clock.RealTime;
        ResultPanel panel = _covers.resultPanel;
        show();
        Until(() =>
            panel.resultVictoryGO is { Object.IsActive: true } || panel.resultDefeatGO is { Object.IsActive: true }
        );
        double took = _driver.Game.Clock.RealTime - start;
        bool isOpen = false;
        _covers.HideResultWithTransition(postAction: () => isOpen = true);
        Until(() => isOpen);
        return took;
    }

    void Compare()
    {
        // Each sign-in takes over what the server counts, so this does too.
        ServerSnapshot.Apply(_driver.Ask(_ => ServerSnapshot.FetchAsync()), appliesHighest: true, owner: null);
        if (!_driver.Ask(_ => _driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true)))
            throw new InvalidOperationException("The server doesn't tell the purse.");
        // Asked afresh, so that the device is held against the server's own answer. Star seeds
        // come from the wallet, the other counts from the save.
        SaveSnapshotServerFields told = _driver.Ask(BackendClients.Save.GetSnapshotAsync).serverFields;
        WalletBalancesResponse purse = _driver.Ask(BackendClients.Wallet.GetBalancesAsync);
        (int Stage, long Seeds, int Deaths, int Clears) here = (
            _save.Server.highestNormalStageCleared,
            _save.Server.starSeed,
            _save.Server.deathCount,
            _save.Server.clearCount
        );
        (int Stage, long Seeds, int Deaths, int Clears) there = (
            told.highestNormalStageCleared,
            purse.entries.Find(static one => one.currency == "StarSeed").amount,
            told.runStats.deathCount,
            told.runStats.clearCount
        );
        if (here != there)
            _wrong.Add($"player {_player}: the device counts {here}, and the server {there}");
        // The server may have paid less: it never hears of an end that didn't reach the disk.
        if (there.Seeds > _earned)
            _wrong.Add($"player {_player}: {there.Seeds} star seeds were paid for {_earned}");
        Console.Error.WriteLine($"player {_player}: {there}, earned {_earned}");
    }

    /// <summary>Steps until it has happened, or until the power is gone.</summary>
    void Until(Func<bool> happened) => _device.Until(() => happened() || !_device.HasPower, LongestWaitSeconds);

    static void Trouble(SteppedLine line, Random chance)
    {
        // Sets all five anew, so nothing stays from the end before. The delay is 0, 0.4, 0.8 or
        // 1.2 seconds; the last is more than a result may be late, so a game that waited for the
        // answer would be found out.
        line.IsDouble = chance.Next(4) == 0;
        line.DelaySeconds = chance.Next(4) * 0.4;
        line.LostAnswers = chance.Next(4) == 0 ? chance.Next(1, 4) : 0;
        line.LostRequests = chance.Next(8) == 0 ? 1 : 0;
        line.IsCut = chance.Next(10) == 0;
    }
}
