/*
 * Changes the blessing board of a live hero at random and compares a text of his numbers with that
 * of a second hero loaded from a snapshot. Play makes one bot per board size; a pass is Change,
 * then Differs, and after each 250th also Restart, which compares him across a new game. The
 * managers are singletons that both heroes share, so Differs has to hand the board back to the
 * first hero before the next change. Any difference makes the exit code 1; the times and bytes
 * from FillAndRest are only reported.
 */
using System.Diagnostics;

/// <summary>
/// A bot gives, moves, curses, cleanses and takes blessings, saves and loads. After each change the hero must be as
/// strong as one who is built anew from the save: nothing may remain of a blessing that was lost.
/// </summary>
sealed class Boards : IDisposable
{
    /// <summary>
    /// With the default of 300 changes each size restarts once, after change 250; with fewer than
    /// 250 it never does.
    /// </summary>
    const int ChangesToRestart = 250;

    readonly Random _chance;
    /// <summary>
    /// Outlives the driver: Start gives the same files to each new game, which is how a restarted
    /// one finds the save.
    /// </summary>
    readonly ForgetfulFiles _files = new();
    readonly Bless[] _known;
    GameDriver _driver;
    Player _hero;

    Boards(BingoSize size, int seed)
    {
        _chance = new Random(seed);
        (_driver, _hero) = Start();
        // These two keep something that isn't in the save: what a blood pack has gained, and where a horn was.
        _known =
        [
            .. _driver
                .Content.All<Bless>()
                .Where(blessing => blessing.buffEffect is not (BloodPackBuff or DestroyerHornBuff)),
        ];
        // Set here and not in Start, so after Restart nothing in this class sets the size or the
        // stage again.
        Board.SetBoardSize(size);
        Save.ActiveRun.runInProgress = true;
        Save.Progress.currentStage = StageType.Prison;
        Save.Progress.currentStageData = new(1, [RoomType.CombatNoSecret], 5);
    }

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static BingoManager Board => BingoManager.Instance;
    static BlessManager Blessings => BlessManager.Instance;

    [Trial(
        "--boards",
        "changes boards of both sizes that often, and compares the hero with one who is built anew from the save"
    )]
    public static int Play(int changes = 300, int seed = 1)
    {
        int differences = 0,
            restarts = 0;
        List<double> milliseconds = [],
            bytes = [];
        foreach (BingoSize size in Enum.GetValues<BingoSize>())
        {
            using var bot = new Boards(size, seed);
            for (int i = 1; i <= changes; i++)
            {
                string done = bot.Change();
                if (bot.Differs(done))
                    differences++;
                if (i % ChangesToRestart > 0)
                    continue;
                if (!bot.Restart())
                    differences++;
                restarts++;
            }
            if (size == BingoSize.Size4x4)
                bot.FillAndRest(milliseconds, bytes);
        }
        milliseconds.Sort();
        bytes.Sort();
        // The total of changes counts on BingoSize having two values.
        Trials.Tell(
            new
            {
                changes = 2 * changes,
                restarts,
                differences,
                fullBoardMilliseconds = Sorted.Summary(milliseconds),
                calmStepBytes = new { median = Sorted.At(bytes, 0.5), of99In100 = Sorted.At(bytes, 0.99) },
            }
        );
        return differences == 0 ? 0 : 1;
    }

    public void Dispose() => _driver.Dispose();

    (GameDriver, Player) Start()
    {
        GameDriver driver = GameDriver.Start("ground", files: _files);
        Save.InitializeFromLocal();
        Save.Checkpoints.OpenGateway();
        Player hero = driver.Put<Player>("warrior", 4, 4);
        driver.Manager<EventManager>().OnPlayerSpawned?.Invoke(hero);
        return (driver, hero);
    }

    string Change()
    {
        // Both slots are drawn even when only one is used. Calls that want two coordinates get the
        // slot split by the width: on a board 4 wide, slot 6 becomes 6 % 4 = 2 and 6 / 4 = 1.
        int from = _chance.Next(Board.TotalSlots),
            to = _chance.Next(Board.TotalSlots);
        // Of twelve draws five give, three move, and one each curses, cleanses, converts or takes.
        // Empty slots and a move onto the same slot aren't ruled out.
        switch (_chance.Next(12))
        {
            case < 5:
                Give(to);
                return "give";
            case < 8:
                Board.MoveBlessing(
                    from % Board.BoardDimension,
                    from / Board.BoardDimension,
                    to % Board.BoardDimension,
                    to / Board.BoardDimension
                );
                return "move";
            case 8:
                Board.Curses.CurseSlot(from);
                Board.Curses.ResolveCursedSlotsWithBlessings();
                return "curse";
            case 9:
                Board.Curses.CleanseSlot(from);
                return "cleanse";
            case 10:
                // An empty slot has nothing to convert. The instance is changed directly and not
                // through the board, so the grades are refreshed here.
                Board.GetCurrentBoardState().At(from)?.ConvertToOblivion();
                Board.RefreshBingoGradesAndNotify();
                return "convert";
            default:
                Board.RemoveBlessingFromBoard(from % Board.BoardDimension, from / Board.BoardDimension);
                return "take";
        }
    }

    /// <summary>Gives a blessing, which replaces the one in that slot.</summary>
    void Give(int slot)
    {
        var given = new BlessInstance(_known[_chance.Next(_known.Length)], 1);
        BlessInstance?[,] board = Board.GetCurrentBoardState();
        // Read before Put overwrites it, since the placement is confirmed with both the new
        // blessing and the one it replaces, null for an empty slot.
        BlessInstance? before = board.At(slot);
        board.Put(slot, given);
        Blessings.ConfirmBlessingPlacement(_hero, given, before, board);
        Board.Curses.ResolveCursedSlotsWithBlessings();
    }

    bool Differs(string done)
    {
        // Some blessings depend on the health that is left.
        _hero.HealthSystem.RestoreFullHealth();
        // Taken first, because the steps below load the save anew and load the managers for
        // another hero.
        string now = Describe(_hero);
        Save.RestoreGameDataSnapshot(Save.CreateGameDataSnapshot(), validate: true);
        Save.Live.Load();
        Player other = _driver.Put<Player>("warrior", 1, 1);
        Blessings.LoadFromRuntime(other);
        Board.LoadFromRuntime(other);
        other.HealthSystem.RestoreFullHealth();
        string anew = Describe(other);
        GameManager.AllPlayers.Remove(other);
        other.GridClear();
        other.Object.Destroy();
        // The board was last loaded for the other hero; the next change has to reach this one.
        Board.RegisterPlayer(_hero);
        if (now == anew)
            return false;
        Console.Error.WriteLine($"after {done}:\n  {now}\n  {anew}");
        return true;
    }

    /// <summary>Starts the game again. False when the hero isn't the same then.</summary>
    bool Restart()
    {
        string before = Describe(_hero);
        Save.SaveRuntimeCheckpointAtGateway(immediate: true);
        // Saving must have ended before the driver goes, or the next game could read an older
        // state.
        _driver.FinishSaving();
        _driver.Dispose();
        (_driver, _hero) = Start();
        if (Describe(_hero) == before)
            return true;
        Console.Error.WriteLine($"after a restart:\n  {before}\n  {Describe(_hero)}");
        return false;
    }

    /// <summary>
    /// Measures how long each change of a full board takes, and how much garbage a step leaves in which nothing
    /// happens.
    /// </summary>
    void FillAndRest(List<double> milliseconds, List<double> bytes)
    {
        Board.Curses.InitializeCursedSlots([]);
        for (int slot = 0; slot < Board.TotalSlots; slot++)
            Give(slot);
        for (int i = 0; i < 1000; i++)
        {
            BlessInstance?[,] board = Board.GetCurrentBoardState();
            int from = _chance.Next(Board.TotalSlots),
                to = _chance.Next(Board.TotalSlots);
            // Both are read before either is written. The same slot may come twice; then the board
            // stays as it was but is still timed.
            BlessInstance? first = board.At(from),
                second = board.At(to);
            board.Put(from, second);
            board.Put(to, first);
            long start = Stopwatch.GetTimestamp();
            Board.UpdateBoardState(board);
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        // By then all animations of these changes have ended.
        _driver.Run(10);
        for (int i = 0; i < 1000; i++)
        {
            // The list grows only after the second reading, so its own memory isn't counted. Only
            // allocations of this thread are.
            long before = GC.GetAllocatedBytesForCurrentThread();
            _driver.Game.Step();
            bytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
        }
    }

    /// <summary>
    /// Numbers are rounded to three decimals, so 1.0004 and 1 both read 1 and tiny rounding errors
    /// don't count as a difference.
    /// </summary>
    static string Describe(Player hero)
    {
        AttributeSystem stats = hero.AttributeSystem;
        IEnumerable<string> numbers = Enum.GetValues<StatType>()
            .Select(stat => FormattableString.Invariant($"{stats.GetCalculateStat(stat):0.###}"));
        return $"{hero.currentPlayerBlesses.MyArtifacts.Count} blessings, "
            + $"{hero.ConditionHandler.GetStatModifyingEffects().Count()} conditions: {string.Join(' ', numbers)}";
    }
}
