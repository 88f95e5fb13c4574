using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// A game that finds, uses and is given things on a bad line, and is killed all the time. In the end the device must have what it
/// found, and the server the same.
/// </summary>
static class LootKills
{
    /// <summary>Of each kind of home that the account has for things.</summary>
    static readonly IReadOnlyList<ItemIDType> _things =
        [ItemIDType.StarSeed, ItemIDType.Chocolate, ItemIDType.FragmentBronik, ItemIDType.FragmentNiv, ItemIDType.EquipmentTicketRare, ItemIDType.StoneShard, ItemIDType.EquipmentFragmentNormal];

    const int Players = 4, ChangesEach = 40;

    public static async Task<int> Run(int kills)
    {
        Content content = ServerContent.Read();
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        economy.gains.Clear();
        economy.gains.Add(new() { aDay = int.MaxValue / 10 });
        await using GameServer server = await GameServer.Start(new() { Content = content });
        Books[] books = await Task.WhenAll(Enumerable.Range(0, Players).Select(player => Task.Run(() => Play(server.Address, player, kills / Players + 1))));
        Console.WriteLine(JsonSerializer.Serialize(new { kills = books.Sum(one => one.Kills), changes = books.Sum(one => one.Changes), lostSaves = books.Sum(one => one.LostSaves), setAside = books.Sum(one => one.SetAside), things = _things.Select(thing => $"{thing}"), books }));
        return books.All(one => one.Found.SequenceEqual(one.OnDevice) && one.Found.SequenceEqual(one.OnServer) && one.LostSaves + one.SetAside == 0) ? 0 : 1;
    }

    static Books Play(Uri server, int player, int kills)
    {
        string folder = Directory.CreateTempSubdirectory("soak-loot-").FullName;
        (int made, int killed, int lost) = (0, 0, 0);
        for (; killed < kills || made < kills * ChangesEach; killed++)
        {
            int finished = QueueKills.LiveOnce("--find", folder, server, made + ChangesEach, seed: killed * Players + player), found = QueueKills.Count(folder);
            if (found < Math.Max(made, finished)) lost++;
            made = found;
        }
        // The last thing may have been used just before the kill.
        if (Change(made).Amount < 0) made++;
        (int[] onDevice, int[] onServer) = Finish(folder, server, made - 1);
        int setAside = Directory.GetFiles(folder, "*.broken-*").Length + Directory.GetFiles(folder, "*deadletter*").Length;
        Directory.Delete(folder, recursive: true);
        return new(killed, made, lost, setAside, Found(made), onDevice, onServer);
    }

    public static int FindUntilKilled(string folder, Uri server, int seed)
    {
        var chance = new Random(seed);
        using Game game = QueueKills.Start(folder, server, out SaveLoadDataManager save);
        (ItemManager bag, PersistentItemManager items) = (ItemManager.Instance!, PersistentItemManager.Instance!); // Made by Start.
        ServerLine line = Game.Of<ServerConnection>().Line;
        Task<bool> saved = save.SaveToDisk();
        Task<bool>? use = null;
        for (int step = 0, finished = save.Local.runCount, first = save.Local.runCount; ; step++)
        {
            if (chance.Next(60) == 0) (line.IsCut, line.IsDouble, line.DelaySeconds) = (chance.Next(3) == 0, chance.Next(3) == 0, chance.Next(3) * 0.02);
            if (chance.Next(200) == 0) line.LostAnswers = 1;
            if (chance.Next(50) == 0) items.SyncInventoryAsync(forceRefresh: chance.Next(2) == 0).Watch("a look");
            int next = save.Local.runCount;
            if (use is { IsCompleted: true })
            {
                // Nobody knows whether it was used: it is asked for again under the same name.
                if (use.Result) save.Local.runCount++;
                use = null;
            }
            else if (use is null && next - first < ChangesEach * 2)
            {
                (ItemIDType thing, int amount) = Change(next);
                if (amount < 0) use = Use(next);
                else
                {
                    save.Local.runCount++;
                    // Found again in a run that is continued, it is the same thing.
                    for (int time = chance.Next(1, 3); time > 0; time--)
                        if (!bag.Gains.Give(thing, amount, "soak", $"soak|{next}#0")) return 1;
                }
            }
            if (saved.IsCompleted)
            {
                Console.WriteLine(finished);
                (finished, saved) = (save.Local.runCount, save.SaveToDisk());
            }
            game.Step();
            Thread.Sleep(chance.Next(3));
        }
    }

    /// <summary>What the n-th change is, in each life of the game: every ninth uses a shard, the others find something.</summary>
    static (ItemIDType Thing, int Amount) Change(int number) => number == 0 ? (ItemIDType.StoneShard, 10_000) : number % 9 == 8 ? (ItemIDType.StoneShard, -1) : (_things[number * 31 % 97 % _things.Count], 1 + number % 3);

    static Task<bool> Use(int number) => PersistentItemManager.Instance!.RequestAddItemsWithResultAsync("stone_shard", -1, "soak", $"use:{number}"); // There is one wherever this is asked.

    static int[] Found(int changes)
    {
        var counts = new int[_things.Count];
        for (int number = 0; number < changes; number++)
        {
            (ItemIDType thing, int amount) = Change(number);
            for (int i = 0; i < counts.Length; i++)
                if (_things[i] == thing) counts[i] += amount;
        }
        return counts;
    }

    /// <summary>What there is once the server knows all: here, and there.</summary>
    static (int[] OnDevice, int[] OnServer) Finish(string folder, Uri server, int last)
    {
        using Game game = QueueKills.Start(folder, server, out SaveLoadDataManager save);
        string uid = AuthRuntimeContext.Instance.FirebaseUid ?? "";
        while (DurableOutboundQueue.SnapshotForUid(uid).Count > 0) QueueKills.Step(game);
        if (Change(last).Amount < 0) Use(last).Watch("the last use");
        for (int i = 0; i < 1000; i++) QueueKills.Step(game);
        int[] onDevice = Counts();
        Task read = Read();
        while (!read.IsCompleted) QueueKills.Step(game);
        return (onDevice, Counts());

        int[] Counts() => [.. _things.Select(thing => thing switch
        {
            ItemIDType.StarSeed => save.Server.starSeed,
            // Ten of them have become a box.
            ItemIDType.EquipmentFragmentNormal => save.Server.equipmentFragmentNormal + 10 * save.Server.unknownEquipmentNormal,
            _ => ItemManager.Instance!.GetItemCount(thing), // Made by Start.
        })];

        async Task Read()
        {
            foreach (ItemIDType thing in _things) AccountCounts.TrySet(save.Server, thing, 0);
            save.Server.starSeed = 0;
            await PersistentItemManager.Instance!.SyncInventoryAsync(forceRefresh: true); // As above.
            await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: false);
            await UserCurrencyManager.Instance!.SyncBalancesAsync(silent: true);
        }
    }

    sealed record Books(int Kills, int Changes, int LostSaves, int SetAside, int[] Found, int[] OnDevice, int[] OnServer);
}
