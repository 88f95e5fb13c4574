using System.Diagnostics;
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
            (int last, int written) = KilledGames.SaveOnce("--save", folder, chance, saveMilliseconds);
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
        using Game game = KilledGames.Open(folder, out SaveLoadDataManager save);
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

    /// <summary>The number of the save; null when none was found whole.</summary>
    static int? Load(string folder)
    {
        using Game game = KilledGames.Open(folder, out SaveLoadDataManager save);
        bool isWhole =
            save.Server.starGem > 0
            && save.Local.runCount == save.Server.starGem
            && save.Server.equipment.Count == LateGame.Pieces
            && save.Runtime.inventory.items.Count == LateGame.Things;
        return isWhole ? save.Server.starGem : null;
    }
}
