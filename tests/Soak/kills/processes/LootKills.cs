using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Kills games again and again while they find and use things over a bad line. In the end the device must have
/// everything that was found, and the server the same.
/// </summary>
static class LootKills
{
    /// <summary>One thing from each place where the account keeps any.</summary>
    static readonly IReadOnlyList<ItemIDType> _things =
    [
        ItemIDType.StarSeed,
        ItemIDType.Chocolate,
        ItemIDType.FragmentBronik,
        ItemIDType.FragmentNiv,
        ItemIDType.EquipmentTicketRare,
        ItemIDType.StoneShard,
        ItemIDType.EquipmentFragmentNormal,
    ];

    [Trial(
        "--loot-kills",
        "finds and uses things on a bad line, kills the game meanwhile, and compares what device and server count"
    )]
    public static async Task<int> Run(int kills = 3)
    {
        Content content = ServerContent.Read();
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        economy.gains.Clear();
        economy.gains.Add(new() { aDay = int.MaxValue });
        await using GameServer server = await GameServer.Start(new() { Content = content });
        KilledPlayer<Things>[] players = await KilledGames.PlayAll("--find", server.Address, kills, (folder, made) =>
            Settle(folder, server.Address, made)
        );
        Trials.Tell(
            new
            {
                kills = players.Sum(one => one.Kills),
                changes = players.Sum(one => one.End.Changes),
                lostSaves = players.Sum(one => one.LostSaves),
                setAside = players.Sum(one => one.SetAside),
                things = _things.Select(thing => $"{thing}"),
                players = players.Select(one => one.End),
            }
        );
        return players.All(one => one.End.Agree && one.LostSaves + one.SetAside == 0) ? 0 : 1;
    }

    [Trial("--find", "is the game that --loot-kills kills")]
    public static int FindUntilKilled(string folder, Uri server, int seed)
    {
        var chance = new Random(seed);
        using Game game = KilledGames.Open(folder, server, out SaveLoadDataManager save);
        ServerLine line = Game.Of<ServerConnection>().Line;
        var saving = new EndlessSave(save);
        int last = save.Local.runCount + KilledGames.ChangesEach * 2;
        Task<bool>? use = null;
        while (true)
        {
            BadLine.MayChange(line, chance);
            if (chance.Next(50) == 0)
                PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: chance.Next(2) == 0).Watch("a look");
            int next = save.Local.runCount;
            if (use is { IsCompleted: true })
            {
                // Without an answer it is unknown whether the shard was used, so the same use is asked for again.
                if (use.Result)
                    save.Local.runCount++;
                save.SaveAccountSoon();
                use = null;
            }
            else if (use is null && next < last && Change(next).Amount < 0)
                use = Use(next);
            else if (use is null && next < last)
            {
                save.Local.runCount++;
                if (!FindOnceOrTwice(next, chance))
                    return 1;
            }
            saving.Step();
            game.Step();
            Thread.Sleep(chance.Next(3));
        }
    }

    /// <summary>
    /// What the change of that number is, the same in each life of the game: every ninth uses a shard, the others find
    /// something. The factors only mix the things.
    /// </summary>
    static (ItemIDType Thing, int Amount) Change(int number) =>
        number == 0 ? (ItemIDType.StoneShard, 10_000)
        : number % 9 == 8 ? (ItemIDType.StoneShard, -1)
        : (_things[number * 31 % 97 % _things.Count], 1 + number % 3);

    /// <summary>Finds a thing up to twice, as a continued run does. It must count once.</summary>
    static bool FindOnceOrTwice(int number, Random chance)
    {
        for (int times = chance.Next(1, 3); times > 0; times--)
            if (!Find(number))
                return false;
        return true;
    }

    static bool Find(int number) =>
        Game.Own<FoundThings>().Give(Change(number).Thing, Change(number).Amount, "soak", $"soak|{number}#0");

    static Task<bool> Use(int number) =>
        PersistentItemManager.Instance.RequestAddItemsWithResultAsync("stone_shard", -1, "soak", $"use:{number}");

    static int[] Found(int changes)
    {
        var counts = new int[_things.Count];
        for (int number = 0; number < changes; number++)
        {
            (ItemIDType thing, int amount) = Change(number);
            for (int i = 0; i < counts.Length; i++)
                if (_things[i] == thing)
                    counts[i] += amount;
        }
        return counts;
    }

    /// <summary>What device and server count once the server knows all.</summary>
    static Things Settle(string folder, Uri server, int made)
    {
        // Some uses came just before the kill and aren't on the disk: they are asked for again.
        int all = made + KilledGames.ChangesEach * 3;
        using Game game = KilledGames.Open(folder, server, out SaveLoadDataManager save);
        StepThrough(MakeLastChanges());
        int[] onDevice = Counts();
        StepThrough(ReadAnew());
        return new(all, Found(all), onDevice, Counts());

        void StepThrough(Task task)
        {
            while (!task.IsCompleted || DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count > 0)
                KilledGames.Step(game);
            for (int i = 0; i < 500; i++)
                KilledGames.Step(game);
        }

        async Task MakeLastChanges()
        {
            for (int number = made; number < all; number++)
                if (Change(number).Amount > 0)
                    Find(number);
                else
                    while (!await Use(number))
                        await Task.Yield();
        }

        int[] Counts() =>
            [
                .. _things.Select(thing =>
                    thing switch
                    {
                        ItemIDType.StarSeed => save.Server.starSeed,
                        // Ten fragments turn into a box.
                        ItemIDType.EquipmentFragmentNormal => save.Server.equipmentFragmentNormal
                            + 10 * save.Server.unknownEquipmentNormal,
                        _ => ItemManager.Instance.GetItemCount(thing),
                    }
                ),
            ];

        // Forgets what the device counts, so that only what the server has comes back.
        async Task ReadAnew()
        {
            foreach (ItemIDType thing in _things)
                AccountItems.TrySetCount(save.Server, thing, 0);
            save.Server.starSeed = 0;
            await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
            await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: false);
            await UserCurrencyManager.Instance.SyncBalancesAsync(silent: true);
        }
    }

    sealed record Things(int Changes, int[] Found, int[] OnDevice, int[] OnServer)
    {
        public bool Agree => Found.SequenceEqual(OnDevice) && Found.SequenceEqual(OnServer);
    }
}
