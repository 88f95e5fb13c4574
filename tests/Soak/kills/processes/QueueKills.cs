/*
 * Checks that no spent gem is lost or counted twice when a game dies. Run starts one server and
 * hands the "--spend" games and Settle to KilledGames.PlayAll. A game keeps two numbers in its
 * save, the changes in runCount and the gems left, while the server keeps its own balance. Settle
 * opens a player's folder again, lets the waiting messages go out and puts the three numbers into
 * a Purse, which tells whether they agree.
 */
using System.Diagnostics;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Kills games again and again while they spend gems over a bad line: at random moments, and right between a change and
/// its message to the server. In the end save and server must count the same changes. Several players are tried at
/// once, to save time.
/// </summary>
static class QueueKills
{
    /// <summary>
    /// Device and server must begin with the same balance, because changes are counted as Gems
    /// minus what is left: 999,970 gems left mean 30 changes.
    /// </summary>
    const int Gems = 1_000_000;

    [Trial("--queue", "spends gems on a bad line, kills the game meanwhile, and compares what device and server count")]
    public static async Task<int> Run(int kills = 4)
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarGem"] = Gems;
        await using GameServer server = await GameServer.Start(new() { Content = content });
        KilledPlayer<Purse>[] players = await KilledGames.PlayAll("--spend", server.Address, kills, (folder, _) =>
            Settle(folder, server.Address)
        );
        Trials.Tell(
            new
            {
                kills = players.Sum(one => one.Kills),
                changesOnDevice = players.Sum(one => one.End.Changes),
                changesOnServer = players.Sum(one => Gems - one.End.GemsOnServer),
                disagreeing = players.Count(one => !one.End.Agrees),
                lostSaves = players.Sum(one => one.LostSaves),
                setAside = players.Sum(one => one.SetAside),
                secondsForTheRest = Math.Round(players.Max(one => one.End.SecondsForTheRest), 1),
            }
        );
        return players.All(one => one.End.Agrees && one.LostSaves + one.SetAside == 0) ? 0 : 1;
    }

    [Trial("--spend", "is the game that --queue kills")]
    public static int SpendUntilKilled(string folder, Uri server, int seed)
    {
        var chance = new Random(seed);
        using Game game = Open(folder, server, out SaveLoadDataManager save);
        ServerLine line = Game.Of<ServerConnection>().Line;
        MayDieAfterChange(save, chance);
        var saving = new EndlessSave(save);
        for (int step = 0; ; step++)
        {
            BadLine.MayChange(line, chance);
            // Up to three changes a step, and only in the first ChangesEach steps. After that the
            // game just steps and saves until it is killed.
            for (int changes = step < KilledGames.ChangesEach ? chance.Next(4) : 0; changes > 0; changes--)
            {
                // Must be raised before the gems change: the handler in MayDieAfterChange ignores
                // a gem change that comes with an unchanged runCount.
                save.Local.runCount++;
                if (!UserCurrencyManager.Instance.TryModifyCurrencyLocalFirst("StarGem", -1, "soak", null))
                    return 1;
            }
            saving.Step();
            game.Step();
            Thread.Sleep(chance.Next(3));
        }
    }

    /// <summary>
    /// Lets every other game kill itself right after a change of the gems, before there is a message to the server.
    /// </summary>
    static void MayDieAfterChange(SaveLoadDataManager save, Random chance)
    {
        // With null the game never kills itself, since no count equals null. If ChangesEach were
        // 100, the others would let 100 to 199 changes pass and die at the next one, if they get
        // that far.
        int? changesToLive =
            chance.Next(2) == 0 ? KilledGames.ChangesEach + chance.Next(KilledGames.ChangesEach) : null;
        int last = 0,
            seen = 0;
        UserCurrencyManager.Instance.OnStarGemChanged += _ =>
        {
            // The answers of the server change the gems too.
            if (last == save.Local.runCount)
                return;
            last = save.Local.runCount;
            if (chance.Next(3) == 0)
                save.SaveGame();
            if (seen == changesToLive)
            {
                save.SaveGame();
                // Varies the time between save and death by 0 to 39 ms. The thread that raised the
                // event waits here too.
                Thread.Sleep(chance.Next(40));
                Process.GetCurrentProcess().Kill();
            }
            seen++;
        };
    }

    static Purse Settle(string folder, Uri server)
    {
        const int LongestMinutes = 5;
        long start = Stopwatch.GetTimestamp();
        using Game game = Open(folder, server, out SaveLoadDataManager save);
        string uid = AuthRuntimeContext.Uid;
        // When the time is up, the wait ends without an error, and changes that the server still
        // lacks make the Purse disagree.
        while (
            DurableOutboundQueue.SnapshotForUid(uid).Count > 0
            && Stopwatch.GetElapsedTime(start).TotalMinutes < LongestMinutes
        )
            KilledGames.Step(game);
        double seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        Task<WalletBalancesResponse> told = BackendClients.Wallet.GetBalancesAsync(CancellationToken.None);
        KilledGames.Finish(game, told);
        return new(
            save.Local.runCount,
            save.Server.starGem,
            (int)told.Result.entries.Single(entry => entry.currency == "StarGem").amount,
            seconds
        );
    }

    static Game Open(string folder, Uri server, out SaveLoadDataManager save)
    {
        // A runCount of zero means that the save holds no change yet, so the purse may be filled.
        // Filling it later would give back gems already spent.
        Game game = KilledGames.Open(folder, server, out save);
        // These games never ask the server for them.
        if (save.Local.runCount == 0)
            save.Server.starGem = Gems;
        return game;
    }

    sealed record Purse(int Changes, int GemsOnDevice, int GemsOnServer, double SecondsForTheRest)
    {
        public bool Agrees => Changes == Gems - GemsOnServer && GemsOnDevice == GemsOnServer;
    }
}
