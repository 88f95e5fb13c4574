/*
 * Alternates late-game saves that are also copied to a server with saves that aren't, and compares
 * what they cost the game. Run starts the server and hands its address to Measure, which fills the
 * save, signs a guest in and takes each watched step through Step. Two Spreads collect the costs,
 * and the difference of their medians decides the exit code together with the number of copies
 * sent. Packed only adds the size of the save to the report.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// What it costs the game that its saves go to a server elsewhere too: the longest step after a late-game save, with a
/// copy and without.
/// </summary>
static class CopyTimes
{
    const int StepsEach = 31 * Clock.StepsPerSecond,
        WatchedSteps = 60;

    [Trial("--copy-times", "measures what a step costs more when a late-game save goes to the server")]
    public static async Task<int> Run(int copies)
    {
        await using GameServer server = await GameServer.Start(new());
        // Measure blocks its thread for the whole trial, so it gets one from the pool, and the
        // server is disposed only once it has returned.
        return await Task.Run(() => Measure(server.Address, copies));
    }

    static int Measure(Uri server, int copies)
    {
        const double MostMilliseconds = 0.5;
        using GameDriver driver = GameDriver.Start("dim", server: new SocketsHttpHandler());
        Game game = driver.Game;
        game.Enter();
        Game.Of<ServerConnection>().Line = new();
        BackendEndpoints.SetRuntimeOverride($"{server}");
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        LateGame.Fill(save);
        Task entry = GuestEntry.SignInAsync();
        while (!entry.IsCompleted)
            Step();
        (Spread with, Spread without) = (new(), new());
        for (int i = 0; i < copies * 2; i++)
        {
            // Even rounds ask for a copy and odd ones don't, so a drift of the machine's speed
            // hits both alike. Ten rounds are dropped below: with 6 copies, only rounds 10 and 11
            // count, one of each kind.
            bool isCopied = i % 2 == 0;
            double longest = 0,
                before = WorkTime.Milliseconds;
            if (isCopied)
                save.Copies.Want();
            save.SaveGame();
            double saving = WorkTime.Milliseconds - before;
            for (int steps = 0; steps < WatchedSteps; steps++)
                longest = Math.Max(longest, Step());
            // The first ones compile code.
            if (i >= 10)
                (isCopied ? with : without).Add(saving + longest);
            for (int steps = 0; steps < StepsEach; steps++)
                game.Step();
        }
        int sent = save.Local.serverCopy.number;
        game.Leave();
        double more = Math.Round(with.At(0.5) - without.At(0.5), 2);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    copies,
                    sent,
                    packedBytes = Packed(save),
                    with = new { median = with.At(0.5), of99In100 = with.At(0.99) },
                    without = new { median = without.At(0.5), of99In100 = without.At(0.99) },
                    more,
                }
            )
        );
        // Too few copies fail as well, because a low cost proves nothing if they weren't sent.
        return more < MostMilliseconds && sent >= copies ? 0 : 1;

        double Step()
        {
            double before = WorkTime.Milliseconds;
            game.Step();
            // Read before the sleep, so that the waiting isn't counted as work.
            double worked = WorkTime.Milliseconds - before;
            // The disk and the server answer meanwhile.
            Thread.Sleep(1);
            return worked;
        }
    }

    static int Packed(SaveLoadDataManager save)
    {
        var text = new System.Buffers.ArrayBufferWriter<byte>();
        new SaveText().Write(save.CurrentGameData, text);
        return PackedText.Pack(text.WrittenSpan).Length;
    }
}
