using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>
/// How long saving keeps the game's thread from going on, from the first save of a process to the last.
/// </summary>
static class SaveTimes
{
    [Trial("--saves", "measures how long late-game saves keep the game waiting")]
    public static int Run(int saves)
    {
        string folder = Directory.CreateTempSubdirectory("soak-saves-").FullName;
        using (Game first = Kills.Start(folder, out SaveLoadDataManager full))
        {
            LateGame.Fill(full);
            full.SaveRuntimeCheckpointAtGateway(immediate: true);
            Finish(first, full);
        }
        // The first save of a game that was just started is the slowest one, so it is measured in a process of its own.
        using Process measured = Process.Start(Environment.ProcessPath ?? "Soak", ["--saves-of", folder, $"{saves}"]);
        measured.WaitForExit();
        Directory.Delete(folder, recursive: true);
        return measured.ExitCode;
    }

    [Trial("--saves-of", "is the game that --saves measures")]
    public static int Measure(string folder, int saves)
    {
        using Game game = Kills.Start(folder, out SaveLoadDataManager save);
        // What the title shows before anything is saved.
        for (long start = Stopwatch.GetTimestamp(); Stopwatch.GetElapsedTime(start).TotalSeconds < 1; Thread.Sleep(8))
            game.Step();
        var milliseconds = new List<double>();
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        int collections = GC.CollectionCount(2);
        for (int i = 0; i < saves; i++)
        {
            save.Server.starGem++;
            long start = Stopwatch.GetTimestamp();
            save.SaveRuntimeCheckpointAtGateway(immediate: true);
            milliseconds.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            Finish(game, save);
        }
        double first = milliseconds[0];
        milliseconds.Sort();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    saves,
                    firstMilliseconds = Math.Round(first, 2),
                    median = Kills.At(milliseconds, 0.5),
                    of99In100 = Kills.At(milliseconds, 0.99),
                    slowest = Kills.At(milliseconds, 1),
                    bytesEach = (GC.GetAllocatedBytesForCurrentThread() - bytes) / saves,
                    fullCollections = GC.CollectionCount(2) - collections,
                }
            )
        );
        return 0;
    }

    static void Finish(Game game, SaveLoadDataManager save)
    {
        Task<bool> written = save.SaveToDisk();
        for (; !written.IsCompleted; Thread.Sleep(1))
            game.Step();
        if (!written.Result)
            throw new IOException("The save could not be written.");
    }
}
