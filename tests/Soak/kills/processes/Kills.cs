using System.Diagnostics;
using System.Globalization;
using Engine;

/// <summary>
/// Kills a game at random moments while it saves without pause. Each restart must find a complete save that is no older
/// than the last one that was finished.
/// </summary>
static class Kills
{
    [Trial("--kills", "kills a game that saves without pause, and checks its save each time")]
    public static int Run(int times = 20)
    {
        string folder = Directory.CreateTempSubdirectory("soak-kills-").FullName;
        var chance = new Random(17);
        var saveMilliseconds = new List<double>();
        int finished = 0,
            writes = 0,
            lost = 0,
            older = 0;
        for (int kill = 0; kill < times; kill++)
        {
            (int last, int written) = KillOne("--save", folder, chance, saveMilliseconds);
            finished = Math.Max(finished, last);
            writes += written;
            int? found = Load(folder);
            // The first game may die before it has saved anything.
            if (found is null && finished > 0)
                lost++;
            else if (found < finished)
                older++;
            finished = Math.Max(finished, found ?? 0);
        }
        int setAside = Directory.GetFiles(folder, "*.broken-*").Length;
        long bytes = new FileInfo(Path.Combine(folder, "gameSave.json")).Length;
        Directory.Delete(folder, recursive: true);
        saveMilliseconds.Sort();
        Trials.Tell(
            new
            {
                kills = times,
                finishedSaves = writes,
                lost,
                older,
                setAside,
                fileBytes = bytes,
                saveMilliseconds = new
                {
                    median = Sorted.At(saveMilliseconds, 0.5),
                    of99In100 = Sorted.At(saveMilliseconds, 0.99),
                },
            }
        );
        return lost + older + setAside == 0 ? 0 : 1;
    }

    [Trial("--save", "is the game that --kills kills")]
    public static int SaveUntilKilled(string folder)
    {
        using Game game = Start(folder, out SaveLoadDataManager save);
        if (save.Server.equipment.Count == 0)
            LateGame.Fill(save);
        while (true)
        {
            // The same number stands at the beginning and at the end of the file: half a save has only one of them.
            save.Server.starGem++;
            save.Local.runCount = save.Server.starGem;
            long start = Stopwatch.GetTimestamp();
            save.SaveRuntimeCheckpointAtGateway(immediate: true);
            double milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            Task<bool> written = save.SaveToDisk();
            while (!written.IsCompleted)
                game.Step();
            if (!written.Result)
                return 1;
            Console.WriteLine(FormattableString.Invariant($"{save.Server.starGem} {milliseconds}"));
        }
    }

    /// <param name="command">Starts a game that prints the number of each finished save, and how long it took.</param>
    public static (int Last, int Written) KillOne(
        string command,
        string folder,
        Random chance,
        List<double> saveMilliseconds
    )
    {
        using Process saving = Process.Start(
            new ProcessStartInfo(Environment.ProcessPath ?? "Soak", [command, folder]) { RedirectStandardOutput = true }
        ) ?? throw new InvalidOperationException("The game that saves could not be started.");
        int last = 0,
            written = 0;
        // Mostly the game dies while it saves, sometimes while it still loads.
        if (chance.Next(8) > 0)
            Read(saving.StandardOutput.ReadLine());
        Thread.Sleep(chance.Next(0, 300));
        saving.Kill();
        while (saving.StandardOutput.ReadLine() is { } line)
            Read(line);
        saving.WaitForExit();
        return (last, written);

        void Read(string? line)
        {
            // The last line may have been cut off in the middle.
            if (line?.Split(' ') is not [string number, string milliseconds] || !int.TryParse(number, out int save))
                return;
            last = Math.Max(last, save);
            written++;
            // The first saves are slow because their code is still being compiled.
            if (written > 3 && double.TryParse(milliseconds, CultureInfo.InvariantCulture, out double took))
                saveMilliseconds.Add(took);
        }
    }

    /// <summary>The number of the save; null when none was found whole.</summary>
    static int? Load(string folder)
    {
        using Game game = Start(folder, out SaveLoadDataManager save);
        bool isWhole =
            save.Server.starGem > 0
            && save.Local.runCount == save.Server.starGem
            && save.Server.equipment.Count == LateGame.Pieces
            && save.Runtime.inventory.items.Count == LateGame.Things;
        return isWhole ? save.Server.starGem : null;
    }

    /// <param name="clock">Without one, time passes only with the steps of the game.</param>
    public static Game Start(string folder, out SaveLoadDataManager save, TimeProvider? clock = null)
    {
        var game = new Game(clock);
        game.Add<IFiles>(new FolderFiles(folder));
        game.Add(new KeyValueStore(Game.Of<IFiles>()));
        game.Add<IChance>(new FreeChance());
        save = new SceneObject("Save").Add<SaveLoadDataManager>();
        SleepingManagers.Add();
        save.InitializeFromLocal();
        return game;
    }
}
