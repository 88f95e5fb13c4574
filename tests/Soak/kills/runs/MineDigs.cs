using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot digs in the hidden mine. Between two blows it may leave, lose the connection, or the power fails. Each time
/// the floor must be as it was left, each floor must contain its stone, and in the end the server must have counted the
/// same.
/// </summary>
sealed class MineDigs(int floors, int seed) : PowerCuts(kills: 0, seed)
{
    GameDriver _driver;
    MineDigger _digger;
    int _done,
        _left,
        _cut,
        _blows;
    double _slowest;

    /// <summary>The floor as it was when the power failed, and what the player has in the end.</summary>
    string _before,
        _owned;

    [Trial(
        "--mine-floors",
        "digs floors of the hidden mine, leaving, killed and cut off, and compares what was found with the server"
    )]
    public static int Run(int floors = 5, int seed = 1) => new MineDigs(floors, seed).Try();

    protected override string Scene => "1.Game";
    protected override object Figures =>
        new
        {
            floors = _done,
            blows = _blows,
            left = _left,
            cut = _cut,
            slowestBlowMilliseconds = Math.Round(_slowest, 2),
            owned = _owned,
        };

    protected override bool HasDoneEnough => _done >= floors;
    protected override bool IsCompared => Life > 0;

    protected override void Begin(GameDriver driver)
    {
        _driver = driver;
        driver.SignIn();
        // After a month the server deletes guests who have never agreed to the terms nor played a run.
        driver.AgreeToTerms();
        driver.StepUntil(static () => Whereabouts.IsInCamp, 60);
        _digger = new MineDigger(driver, Chance);
        _digger.Enter();
    }

    protected override void Play(GameDriver driver)
    {
        do GoOn();
        while (_done < floors && !Disturb());
        // Bombs that are burning may still change the floor, and the save is on its way to the disk.
        driver.Run(2);
        _before = Layout();
        driver.FinishSaving();
        Device.Cut();
    }

    protected override void Compare(GameDriver driver)
    {
        Wrong.Expect(Layout() == _before, $"floor {_done}: {_before} became {Layout()} after a power cut");
        Wrong.TakeErrors(driver, $"floor {_done}");
        if (IsLast)
            _owned = Settle();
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

    /// <returns>Whether the power fails.</returns>
    bool Disturb()
    {
        switch (Chance.Next(60))
        {
            case 0:
                LeaveAndComeBack();
                break;
            case 1:
                return true;
            case 2:
                _driver.Server.IsCut = !_driver.Server.IsCut;
                _cut++;
                break;
            case 3:
                _driver.Server.LostAnswers = 1;
                break;
        }
        return false;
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
            Wall.Begin += TimeSpan.FromMinutes(1);
            _driver.Run(5);
            here = Owned();
            there = OnServer();
        }
        if (here != there)
            Wrong.Add($"here {here}, on the server {there}");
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
            Wall.Begin += TimeSpan.FromHours(1);
            // Enough to get a new proof of who plays and to use it. It lasts an hour, so the next one makes it old.
            _driver.Run(5);
        }
        Task read = HiddenMineLocalState.SyncFromServerAsync();
        _driver.StepUntil(() => read.IsCompleted, 30);
        // Otherwise the bag would be full at some time, and take no more stones.
        _driver.Ask(static _ => StoneManager.Instance.DisassembleBatchAsync(rarities: [0, 1, 2, 3, 4, 5]));
    }

    void LeaveAndComeBack()
    {
        // Bombs that are burning may still change the floor.
        _driver.Run(2);
        string before = Layout();
        _left++;
        GameManager.Instance.RequestExitSpecialModeToCampImmediate();
        _driver.StepUntil(static () => Whereabouts.IsInCamp, 60);
        _digger.Enter();
        Wrong.Expect(Layout() == before, $"floor {_done}: {before} became {Layout()} while he was away");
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
