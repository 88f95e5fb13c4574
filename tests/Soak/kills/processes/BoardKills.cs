/*
 * Tests that a run's list of blessings and its board stay in step on the disk when the process
 * dies. Run has KilledGames start this program with --board, which lands in ChangeUntilKilled, and
 * kill it; then it opens the same folder and inspects the save. The two processes share only that
 * folder and the printed numbers, with starGem serving as the count of changes.
 */
using Engine;

/// <summary>
/// Kills a game at random moments while it exchanges and moves blessings without pause, and saves in the middle of each
/// change too. Each restart must find five blessings, each in one slot.
/// </summary>
static class BoardKills
{
    const int Blessings = 5;

    [Trial("--board-kills", "kills a game that changes its board, and checks each time that no half change was saved")]
    public static int Run(int times = 3)
    {
        string folder = Directory.CreateTempSubdirectory("soak-boards-").FullName;
        var chance = new Random(23);
        int finished = 0,
            writes = 0,
            half = 0,
            older = 0;
        for (int kill = 0; kill < times; kill++)
        {
            (int last, int written) = KilledGames.SaveOnce("--board", folder, chance, []);
            // The folder outlives each kill and starGem goes on from the saved value, so the
            // highest number printed so far is the least that a later save may hold.
            finished = Math.Max(finished, last);
            writes += written;
            using Game game = KilledGames.Open(folder, out SaveLoadDataManager save);
            // A save may be newer than the last printed number, because printing follows writing.
            // With 7 printed, 8 is fine and 6 is too old. At zero no change was saved yet, so the
            // board isn't judged.
            if (save.Server.starGem < finished)
                older++;
            else if (save.Server.starGem > 0 && !IsWhole(save.Runtime))
                half++;
        }
        Directory.Delete(folder, recursive: true);
        Trials.Tell(
            new
            {
                kills = times,
                finishedChanges = writes,
                half,
                older,
            }
        );
        return half + older == 0 ? 0 : 1;
    }

    [Trial("--board", "is the game that --board-kills kills")]
    public static int ChangeUntilKilled(string folder)
    {
        using GameDriver driver = GameDriver.Start("ground", files: new FolderFiles(folder));
        SaveLoadDataManager save = driver.Manager<SaveLoadDataManager>();
        BingoManager board = driver.Find<BingoManager>();
        EventManager events = driver.Manager<EventManager>();
        save.InitializeFromLocal();
        save.ActiveRun.runInProgress = true;
        save.Progress.currentStageData = new(1, [RoomType.CombatNoSecret], 5);
        Player hero = driver.Put<Player>("warrior", 4, 4);
        events.OnPlayerSpawned?.Invoke(hero);
        var chance = new Random();
        // Does nothing when five slots are already taken.
        for (int slot = TakenSlots(board).Length; slot < Blessings; slot++)
            Exchange(driver, hero, slot, chance);
        // Hooked up only after the board is filled, so these handlers never see a board that is
        // still being filled.
        events.OnBoardUpdated += _ => Save();
        events.OnStatsRecalculated += Save;
        hero.currentPlayerBlesses.OnBlessingCountChanged += _ => Save();
        while (true)
        {
            // Counted before the change, so that any save made during it already carries its
            // number.
            save.Server.starGem++;
            int[] taken = TakenSlots(board);
            int from = taken[chance.Next(taken.Length)],
                to = chance.Next(board.TotalSlots);
            Exchange(driver, hero, from, chance);
            // Slots are numbered row by row: on a board three wide, slot 5 is column 2, row 1.
            board.MoveBlessing(
                from % board.BoardDimension,
                from / board.BoardDimension,
                to % board.BoardDimension,
                to / board.BoardDimension
            );
            Save();
            Task<bool> written = save.SaveToDisk();
            while (!written.IsCompleted)
                driver.Step();
            // A failed write ends the game before its number is printed, so the parent doesn't
            // expect it.
            if (!written.Result)
                return 1;
            // How long these saves take isn't measured.
            Console.WriteLine($"{save.Server.starGem} 0");
        }

        void Save() => save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    static int[] TakenSlots(BingoManager board) =>
        [.. Enumerable.Range(0, board.TotalSlots).Where(slot => board.GetCurrentBoardState().At(slot) is not null)];

    static void Exchange(GameDriver driver, Player hero, int slot, Random chance)
    {
        Bless[] known = [.. driver.Content.All<Bless>()];
        BlessInstance?[,] now = driver.Find<BingoManager>().GetCurrentBoardState();
        BlessInstance? before = now.At(slot);
        var next = new BlessInstance(known[chance.Next(known.Length)], 1);
        now.Put(slot, next);
        driver.Manager<BlessManager>().ConfirmBlessingPlacement(hero, next, before, now);
    }

    /// <summary>
    /// Both sides are sorted because list and board differ in order. An id in two slots gives six
    /// ids against five and fails.
    /// </summary>
    static bool IsWhole(SaveLoadDataManager.RunRuntime run) =>
        run.blessings.Count == Blessings
        && run.blessings.Select(blessing => blessing.instanceId)
            .Order()
            .SequenceEqual(run.bingo3x3.Where(id => !string.IsNullOrEmpty(id)).Order());
}
