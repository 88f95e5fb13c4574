/*
 * Keeps one server, one wall clock and one set of files while games come and go on top of them.
 * The loop in Try goes down, sleeps or digs, depending on the state of the mine, and then lets
 * Disturb interfere. ComeBack compares the floor before and after an absence, and Settle compares
 * the final holdings with the server. Driver and digger belong together, so Restart replaces both.
 * Every finding goes through Wrong, and one is enough to fail the trial.
 */
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot digs in the hidden mine. Between two blows it may leave, lose the line, or the power goes. Each time the floor
/// must lie there as it was left, each floor must have its stone, and in the end the server must have counted the same.
/// </summary>
sealed class MineDigs(int floors, int seed)
{
    /// <summary>
    /// Shared with the digger, the files and the seed of each new game, so the order of draws is
    /// part of what a seed repeats.
    /// </summary>
    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    readonly ForgetfulFiles _files = new();
    OwnServer _server;
    GameDriver _driver;
    MineDigger _digger;
    int _done,
        _wrong,
        _left,
        _killed,
        _cut;

    [Trial(
        "--mine-floors",
        "digs floors of the hidden mine, leaving, killed and cut off, and compares what was found with the server"
    )]
    public static int Run(int floors = 5, int seed = 1) => new MineDigs(floors, seed).Try();

    /// <summary>
    /// The server must be set before Start, which wraps it for the game.
    /// </summary>
    int Try()
    {
        using OwnServer server = _server = new(_wall);
        _driver = Start();
        _digger = new MineDigger(_driver, _chance);
        int blows = 0;
        double slowest = 0;
        _digger.Enter();
        while (_done < floors)
        {
            // A timeout or an invalid operation costs one finding and a new start, and the digging
            // goes on. Any other exception ends the trial.
            try
            {
                // The stone is looked for first, so a floor that has given it is left without
                // another blow, even when pickaxes remain.
                if (HiddenMineLocalState.StoneObtainedThisFloor)
                {
                    _digger.GoDown();
                    // Counted after the way down has succeeded; if GoDown throws, the floor isn't
                    // done.
                    _done++;
                }
                else if (HiddenMineLocalState.GoldenPickaxe < 1)
                    Sleep();
                else
                {
                    // Keeps the longest of the values that Dig returns, for the report; it has no
                    // part in the verdict.
                    slowest = Math.Max(slowest, _digger.Dig());
                    blows++;
                }
                Disturb();
            }
            catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
            {
                Wrong(problem.Message);
                Restart();
            }
            CountErrors();
            _driver.Log.Warnings.Clear();
        }
        // Needs a living game, so it comes before Dispose.
        string owned = Settle();
        _driver.Dispose();
        Trials.Tell(
            new
            {
                floors = _done,
                seed,
                wrong = _wrong,
                blows,
                left = _left,
                killed = _killed,
                cut = _cut,
                slowestBlowMs = Math.Round(slowest, 2),
                owned,
            }
        );
        return _wrong == 0 ? 0 : 1;
    }

    /// <summary>
    /// Four of sixty draws do something, so about one turn in fifteen is disturbed, whether he dug,
    /// slept or went down in it.
    /// </summary>
    void Disturb()
    {
        switch (_chance.Next(60))
        {
            case 0:
                ComeBack(isKilled: false);
                break;
            case 1:
                ComeBack(isKilled: true);
                break;
            // The same draw cuts the line and brings it back, and both are counted: a count of 3
            // means cut, back and cut again.
            case 2:
                (_driver.Server.IsCut, _cut) = (!_driver.Server.IsCut, _cut + 1);
                break;
            case 3:
                _driver.Server.LostAnswers = 1;
                break;
        }
    }

    /// <summary>What he owns at last, here and on the server.</summary>
    string Settle()
    {
        // With the line cut the two sides could not come together. The server's side starts as an
        // empty text, so that at least one round is run and the server is really asked.
        _driver.Server.IsCut = false;
        string here = Owned(),
            there = "";
        // What was told to nobody yet is on its way.
        for (int i = 0; i < 60 && here != there; i++)
        {
            // The game runs on for a short while only, but the wall clock jumps a minute each
            // round, up to an hour in all, so what waits for a later time becomes due.
            _wall.Now += TimeSpan.FromMinutes(1);
            _driver.Run(5);
            (here, there) = (Owned(), OnServer());
        }
        if (here != there)
            Wrong($"here {here}, on the server {there}");
        return here;
    }

    void Wrong(string what)
    {
        _wrong++;
        Console.Error.WriteLine($"floor {_done}: {what}");
    }

    /// <summary>
    /// Called when no pickaxe is left. He sleeps at least 11 hours, and longer while spent pickaxes
    /// still wait in the queue, so the state read afterwards already knows of them.
    /// </summary>
    void Sleep()
    {
        _driver.Server.IsCut = false;
        // Meanwhile all becomes due that the line has lost.
        for (
            int hours = 0;
            hours < 11
                || DurableOutboundQueue.HasPending(AuthRuntimeContext.Uid, QueueItemType.StoneHiddenMineSpendPickaxe);
            hours++
        )
        {
            // Caught in Try, where it counts as a finding and leads to a new start.
            if (hours > 50)
                throw new TimeoutException("the server never heard of all blows");
            _wall.Now += TimeSpan.FromHours(1);
            _driver.Run(1);
        }
        Task read = HiddenMineLocalState.SyncFromServerAsync();
        _driver.StepUntil(() => read.IsCompleted, 30);
        // A full bag would take no more.
        _driver.Ask(static _ => StoneManager.Instance.DisassembleBatchAsync([0, 1, 2, 3, 4, 5]));
    }

    /// <summary>
    /// The floor is written down after the bombs have burst and before he goes, since a rock that
    /// breaks in between would look like a loss. Both ways end inside the mine again, where the
    /// second look is taken.
    /// </summary>
    void ComeBack(bool isKilled)
    {
        // What was lit still bursts.
        _driver.Run(2);
        string before = Layout();
        if (isKilled)
        {
            // The save is on its way to the disk.
            _driver.FinishSaving();
            _killed++;
            // Starts the game anew and also enters the mine, so nothing more is needed here.
            Restart();
        }
        else
        {
            _left++;
            GameManager.Instance.RequestExitSpecialModeToCampImmediate();
            _driver.StepUntil(IsHome, 60);
            _digger.Enter();
        }
        if (Layout() != before)
            Wrong($"{(isKilled ? "killed" : "left")}: {before} became {Layout()}");
    }

    /// <summary>
    /// Clears the log afterwards, so an error is counted once although this is called on each turn
    /// and before each restart.
    /// </summary>
    void CountErrors()
    {
        foreach (string error in _driver.Log.Errors)
            Wrong(error);
        _driver.Log.Errors.Clear();
    }

    /// <summary>
    /// The order matters: the errors are read while the old game still has its log, the game is
    /// closed before its files are restarted, and the new one starts on what these files have kept.
    /// </summary>
    void Restart()
    {
        CountErrors();
        _driver.Dispose();
        _files.Restart(_chance);
        _driver = Start();
        _digger = new(_driver, _chance);
        _digger.Enter();
    }

    /// <summary>
    /// Each game gets a new wrapper around the same server, with the same files and wall clock, so
    /// the account lives on from one game to the next.
    /// </summary>
    GameDriver Start()
    {
        GameDriver game = GameDriver.Start(
            "1.Game",
            seed: _chance.Next(),
            files: _files,
            server: new LastingServer(_server),
            wallClock: _wall
        );
        game.SignIn();
        // Whoever has never done that, and never played a run, is forgotten after a month.
        game.Ask(static ct =>
            BackendClients.Auth.AcceptTermsAsync(new() { acceptedTermsVersion = "1", acceptedPrivacyVersion = "1" }, ct)
        );
        game.StepUntil(IsHome, 60);
        return game;
    }

    static bool IsHome() => GameManager.Instance is { CurrentState: GameManager.GameState.Camp, onTransition: false };

    /// <summary>
    /// Floor, whether the stone was found, then each rock as cell and content, for example "3 False
    /// 1,2:0 4,5:1". The rocks are sorted, so the order in which they were made again makes no
    /// difference.
    /// </summary>
    static string Layout()
    {
        IEnumerable<string> rocks = MineDigger
            .Field.Rocks.Select(static rock => $"{rock.Cell.x},{rock.Cell.y}:{(int)rock.SpecialContent}")
            .Order();
        return $"{HiddenMineLocalState.DisplayFloor} {HiddenMineLocalState.StoneObtainedThisFloor} "
            + string.Join(' ', rocks);
    }

    /// <summary>
    /// Must read letter for letter like the text of OnServer, because Settle compares the two as
    /// strings.
    /// </summary>
    static string Owned() =>
        $"{HiddenMineLocalState.FloorProgress} floors, {HiddenMineLocalState.GoldenPickaxe} pickaxes, "
        + $"{SaveLoadDataManager.Instance.Server.grindstone} grindstone";

    /// <summary>
    /// Asks the server directly instead of reading the local state, which is what gives the
    /// comparison its worth.
    /// </summary>
    string OnServer()
    {
        HiddenMineStateResponse mine = _driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync);
        long grindstone = _driver
            .Ask(BackendClients.Wallet.GetBalancesAsync)
            .entries.Find(static entry => entry.currency == "Grindstone")
            .amount;
        return $"{mine.floorProgress} floors, {mine.goldenPickaxe} pickaxes, {grindstone} grindstone";
    }
}
