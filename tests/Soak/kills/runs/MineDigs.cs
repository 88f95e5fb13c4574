using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot digs in the hidden mine. Between two blows it may leave, lose the connection, or the power fails. Each time
/// the floor must be as it was left, each floor must contain its stone, and in the end the server must have counted the
/// same.
/// </summary>
sealed class MineDigs(int floors, int seed)
{
    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    readonly Findings _wrong = new();
    Device _device;
    GameDriver _driver;
    MineDigger _digger;
    int _done,
        _left,
        _killed,
        _cut,
        _blows;
    double _slowest;

    [Trial(
        "--mine-floors",
        "digs floors of the hidden mine, leaving, killed and cut off, and compares what was found with the server"
    )]
    public static int Run(int floors = 5, int seed = 1) => new MineDigs(floors, seed).Try();

    int Try()
    {
        using var server = new OwnServer(_wall);
        _device = new Device(_chance, _wall, server);
        Start();
        while (_done < floors)
        {
            try
            {
                GoOn();
                Disturb();
            }
            catch (Exception problem) when (problem is TimeoutException or InvalidOperationException)
            {
                _wrong.Add($"floor {_done}: {problem.Message}");
                Restart();
            }
            _wrong.TakeErrors(_driver, $"floor {_done}");
        }
        string owned = Settle();
        _device.End();
        return _wrong.Tell(
            new
            {
                floors = _done,
                seed,
                blows = _blows,
                left = _left,
                killed = _killed,
                cut = _cut,
                slowestBlowMilliseconds = Math.Round(_slowest, 2),
                owned,
            }
        );
    }

    /// <summary>Goes down once the stone is found. Until then it digs, or sleeps when it has no pickaxe left.</summary>
    void GoOn()
    {
        if (HiddenMineLocalState.StoneObtainedThisFloor)
        {
            _digger.GoDown();
            _done++;
        }
        else if (HiddenMineLocalState.GoldenPickaxe < 1)
            Sleep();
        else
        {
            _slowest = Math.Max(_slowest, _digger.Dig());
            _blows++;
        }
    }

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
            case 2:
                _driver.Server.IsCut = !_driver.Server.IsCut;
                _cut++;
                break;
            case 3:
                _driver.Server.LostAnswers = 1;
                break;
        }
    }

    /// <summary>
    /// Waits until the server has heard of everything, and compares what the player owns on both sides.
    /// </summary>
    string Settle()
    {
        _driver.Server.IsCut = false;
        string here = Owned(),
            there = "";
        // Some finds may still be on their way to the server.
        for (int i = 0; i < 60 && here != there; i++)
        {
            _wall.Begin += TimeSpan.FromMinutes(1);
            _driver.Run(5);
            here = Owned();
            there = OnServer();
        }
        if (here != there)
            _wrong.Add($"here {here}, on the server {there}");
        return here;
    }

    void Sleep()
    {
        _driver.Server.IsCut = false;
        // In these hours the game repeats everything that was lost on the line.
        for (
            int hours = 0;
            hours < 11
                || DurableOutboundQueue.HasPending(AuthRuntimeContext.Uid, QueueItemType.StoneHiddenMineSpendPickaxe);
            hours++
        )
        {
            if (hours > 50)
                throw new TimeoutException("the server never heard of all blows");
            _wall.Begin += TimeSpan.FromHours(1);
            _driver.Run(1);
        }
        Task read = HiddenMineLocalState.SyncFromServerAsync();
        _driver.StepUntil(() => read.IsCompleted, 30);
        // Otherwise the bag would be full at some time, and take no more stones.
        _driver.Ask(static _ => StoneManager.Instance.DisassembleBatchAsync(rarities: [0, 1, 2, 3, 4, 5]));
    }

    void ComeBack(bool isKilled)
    {
        // Bombs that are burning may still change the floor.
        _driver.Run(2);
        string before = Layout();
        if (isKilled)
        {
            // The save is on its way to the disk.
            _driver.FinishSaving();
            _killed++;
            Restart();
        }
        else
        {
            _left++;
            GameManager.Instance.RequestExitSpecialModeToCampImmediate();
            _driver.StepUntil(static () => Whereabouts.IsInCamp, 60);
            _digger.Enter();
        }
        if (Layout() != before)
            _wrong.Add($"floor {_done}, {(isKilled ? "killed" : "left")}: {before} became {Layout()}");
    }

    void Restart()
    {
        _wrong.TakeErrors(_driver, $"floor {_done}");
        _device.BreakOff();
        Start();
    }

    void Start()
    {
        _driver = _device.Begin("1.Game", _chance.Next());
        _driver.SignIn();
        // After a month the server deletes guests who have never agreed to the terms nor played a run.
        _driver.AgreeToTerms();
        _driver.StepUntil(static () => Whereabouts.IsInCamp, 60);
        _digger = new MineDigger(_driver, _chance);
        _digger.Enter();
    }

    static string Layout()
    {
        IEnumerable<string> rocks = MineDigger
            .Field.Rocks.Select(static rock => $"{rock.Cell.x},{rock.Cell.y}:{(int)rock.SpecialContent}")
            .Order();
        return $"{HiddenMineLocalState.DisplayFloor} {HiddenMineLocalState.StoneObtainedThisFloor} "
            + string.Join(' ', rocks);
    }

    static string Owned() =>
        $"{HiddenMineLocalState.FloorProgress} floors, {HiddenMineLocalState.GoldenPickaxe} pickaxes, "
        + $"{SaveLoadDataManager.Instance.Server.grindstone} grindstone";

    string OnServer()
    {
        HiddenMineStateResponse mine = _driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync);
        long grindstone = _driver.Balance("Grindstone");
        return $"{mine.floorProgress} floors, {mine.goldenPickaxe} pickaxes, {grindstone} grindstone";
    }
}
