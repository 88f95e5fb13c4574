using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;
using static ClaimContent;

/// <summary>
/// Kills games again and again while they take mails and daily gifts, exchange, eat and spend over a bad line. In the
/// end device and server must count the same, and nothing may have been paid twice. The gems that the player sees are
/// checked in every step.
/// </summary>
static class ClaimKills
{
    /// <summary>
    /// Changes come in rounds of ten: five mails, three exchanges, a gem that is spent, and a daily gift.
    /// </summary>
    const int Round = 10,
        MailsOfRound = 5,
        Spending = 8;

    /// <summary>The file in which a game that will be killed leaves what it has seen go wrong.</summary>
    const string Spoken = "wrong.txt";

    static readonly IReadOnlyList<string> _claims =
    [
        "gameMailClaimMail",
        "dailyClaimReward",
        "gameShopExecuteExchange",
        "walletUseChocolate",
    ];

    [Trial(
        "--claims",
        "takes, exchanges and eats on a line that loses, delays, doubles and refuses, kills the game meanwhile, and "
            + "compares what device and server count"
    )]
    public static async Task<int> Run(int kills = 4)
    {
        await using GameServer server = await GameServer.Start(
            new() { Content = ClaimContent.Read(mails: (KilledGames.KillsOfOne(kills) + 1) * KilledGames.ChangesEach) }
        );
        KilledPlayer<Books>[] players = await KilledGames.PlayAll("--take", server.Address, kills, (folder, _) =>
            Settle(folder, server.Address)
        );
        Trials.Tell(
            new
            {
                kills = players.Sum(one => one.Kills),
                changes = players.Sum(one => one.Changes),
                bites = players.Sum(one => one.End.Bites),
                lostSaves = players.Sum(one => one.LostSaves),
                wrong = players.Sum(one => one.End.Wrong.Count),
            }
        );
        foreach (string wrong in players.SelectMany(one => one.End.Wrong).Take(20))
            Console.Error.WriteLine(wrong);
        return players.All(one => one.LostSaves + one.End.Wrong.Count == 0) ? 0 : 1;
    }

    [Trial("--take", "is the game that --claims kills")]
    public static int TakeUntilKilled(string folder, Uri server, int seed)
    {
        var chance = new Random(seed);
        using Game game = Start(folder, server, out SaveLoadDataManager save);
        var line = new RefusingLine();
        Game.Of<ServerConnection>().Line = line;
        var watch = new GemWatch(
            save,
            () => line.Mails * GemsOfMail,
            problem => File.AppendAllText(Path.Combine(folder, Spoken), $"seed {seed}: {problem}\n")
        );
        var saving = new EndlessSave(save);
        int last = save.Local.runCount + KilledGames.ChangesEach * 2;
        // The player either makes changes or eats, since a chocolate is eaten only once the server knows of all
        // changes.
        bool isHungry = false;
        while (true)
        {
            Disturb(line, chance);
            if (chance.Next(80) == 0)
                UserCurrencyManager.Instance.SyncBalancesAsync(silent: true).Watch("a look");
            if (chance.Next(isHungry ? 200 : 30) == 0)
                isHungry = !isHungry;
            if (isHungry && !TimedChocolateService.IsBusy)
                TimedChocolateService.UseAsync(1, null, discard: false).Watch("a bite");
            if (!isHungry && chance.Next(3) == 0 && save.Local.runCount < last)
            {
                Change(save.Local.runCount);
                save.Local.runCount++;
                DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid).Watch("telling the server");
            }
            saving.Step();
            KilledGames.Step(game);
            watch.Look();
        }
    }

    static void Disturb(RefusingLine line, Random chance)
    {
        if (chance.Next(60) == 0)
        {
            line.IsRefusing = chance.Next(6) == 0;
            // The server may refuse claims, but not what the player has already earned or spent.
            line.Troubled = line.IsRefusing ? _claims : null;
            line.IsCut = chance.Next(4) == 0;
            line.IsDouble = chance.Next(3) == 0;
            line.DelaySeconds = chance.Next(3) * 0.02;
        }
        if (chance.Next(80) == 0)
            line.LostAnswers = 1;
    }

    /// <summary>Makes the change of that number, which is the same in each life of the game.</summary>
    static void Change(int number)
    {
        (int round, int kind) = Math.DivRem(number, Round);
        string uid = AuthRuntimeContext.Uid;
        if (kind < MailsOfRound)
        {
            int mail = round * MailsOfRound + kind;
            List<QuestRewardEntryFb> gifts = [new() { itemId = "StarGem", count = GemsOfMail }];
            if (mail % MailsForChocolate == 0)
                gifts.Add(new() { itemId = "timed_chocolate", count = ChocolatesOfMail });
            ClaimPendingOverlay.EnqueueMailSingleClaim(uid, $"m{mail}", gifts).Watch("a mail");
        }
        else if (kind < Spending)
            Exchange(uid, number, isCrystal: kind == MailsOfRound).Watch("an exchange");
        else if (kind == Spending)
            UserCurrencyManager.Instance.TryModifyCurrencyLocalFirst("StarGem", -1, "soak", $"spend:{number}");
        else if (round < Seasons)
            ClaimPendingOverlay.EnqueueDailyGiftClaim(uid, $"s{round}", 0).Watch("a daily gift");
    }

    /// <summary>The gems of a player who has got all mails and daily gifts of that many changes.</summary>
    public static int MostGems(int changes) =>
        Gems
        - Spent(changes)
        + (changes / Round * MailsOfRound + Math.Min(changes % Round, MailsOfRound)) * GemsOfMail
        + Math.Min(changes / Round, Seasons) * GemsOfDay;

    /// <summary>How many gems that many changes have cost.</summary>
    public static int Spent(int changes) => changes / Round + (changes % Round > Spending ? 1 : 0);

    static Task<bool> Exchange(string uid, int number, bool isCrystal) =>
        ExchangePendingOverlay.EnqueueExchange(
            uid,
            $"shop_exchange:{number}",
            new()
            {
                exchangeId = isCrystal ? Crystal : Shard,
                pageId = "soak",
                quantity = 1,
                costItemKey = "universalFragment",
                totalCost = isCrystal ? CrystalPrice : ShardPrice,
                costItemIdType = (int)ItemIDType.UniversalFragment,
                rewardItemKey = isCrystal ? "CrystalStone" : "stone_shard",
                totalReward = isCrystal ? 1 : ShardsOfOne,
                rewardItemIdType = (int)(isCrystal ? ItemIDType.CrystalStone : ItemIDType.StoneShard),
            }
        );

    static Game Start(string folder, Uri server, out SaveLoadDataManager save)
    {
        Game game = KilledGames.Open(folder, server, out save);
        // Reads from the server what every start of the game reads.
        KilledGames.Finish(game, ReadAll());
        return game;
    }

    static async Task ReadAll()
    {
        await UserCurrencyManager.Instance.SyncBalancesAsync(silent: true);
        await UserCurrencyManager.Instance.RefreshSatietyFromCloudAsync(showLoading: false);
        await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
        await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
        await TimedChocolateService.RefreshAsync();
    }

    /// <summary>Waits until the server has heard of everything, and compares.</summary>
    static Books Settle(string folder, Uri server)
    {
        string spoken = Path.Combine(folder, Spoken);
        List<string> wrong = [.. File.Exists(spoken) ? File.ReadAllLines(spoken) : []];
        using Game game = Start(folder, server, out SaveLoadDataManager save);
        for (int calm = 0; calm < 1000; calm++)
        {
            if (DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count > 0 || TimedChocolateService.IsBusy)
                calm = 0;
            KilledGames.Step(game);
        }
        wrong.AddRange(FindOnItsWay());
        Dictionary<string, long> here = CountOnDevice(save);
        Task<Balance> asked = Ask(save.Local.runCount);
        KilledGames.Finish(game, asked);
        Balance balance = asked.Result;
        foreach ((string what, long count) in balance.There)
            if (here[what] != count)
                wrong.Add($"{here[what]} {what} on the device and {count} on the server");
        foreach ((string what, long count) in balance.Due)
            if (balance.There[what] != count)
                wrong.Add($"{balance.There[what]} {what} on the server, and what it has granted comes to {count}");
        wrong.AddRange(Directory.GetFiles(folder, "*.broken-*"));
        return new(balance.Eaten, wrong);
    }

    /// <summary>Everything that still seems to be on its way, though the server has answered.</summary>
    static IEnumerable<string> FindOnItsWay()
    {
        foreach (
            ItemIDType item in (ItemIDType[])
                [ItemIDType.UniversalFragment, ItemIDType.CrystalStone, ItemIDType.StoneShard]
        )
            if (
                ExchangePendingOverlay.GetPendingCostReservation(item)
                    + ExchangePendingOverlay.GetPendingRewardGrant(item)
                != 0
            )
                yield return $"{item} is still set aside or on its way";
        if (ClaimPendingOverlay.GetPendingStarGem() != 0 || TimedChocolateService.HasPendingRequest)
            yield return "something is still on its way";
    }

    static Dictionary<string, long> CountOnDevice(SaveLoadDataManager save) =>
        new()
        {
            ["gems"] = save.Server.starGem,
            ["crystals"] = save.Server.crystalStones,
            ["fragments"] = save.Server.universalFragment,
            ["shards"] = ItemManager.Instance.GetItemCount(ItemIDType.StoneShard),
            ["chocolates"] = save.Server.chocolate,
            ["timed chocolates"] = TimedChocolateService.Count,
            ["stamina"] = save.Server.satiety,
        };

    static async Task<Balance> Ask(int changes)
    {
        CancellationToken never = CancellationToken.None;
        Dictionary<string, long> purse = (await BackendClients.Wallet.GetBalancesAsync(never)).entries.ToDictionary(
            entry => entry.currency,
            entry => entry.amount
        );
        WalletPersistentStateResponse collected = await BackendClients.Wallet.GetPersistentStateAsync(never);
        InventoryResponse bag = await FirebaseHttpClient.Instance.GetAsync<InventoryResponse>(
            "inventoryGetInventory",
            never
        );
        int stamina = (await BackendClients.Wallet.GetSatietyAsync(never)).satiety,
            timed = bag.timedChocolateBatches.Sum(batch => batch.count);
        Dictionary<string, long> there = new()
        {
            ["gems"] = purse["StarGem"],
            ["crystals"] = purse["CrystalStone"],
            ["fragments"] = collected.universalFragment,
            ["shards"] = bag.entries.Find(entry => entry.itemId == "stone_shard")?.count ?? 0,
            ["chocolates"] = collected.chocolate,
            ["timed chocolates"] = timed,
            ["stamina"] = stamina,
        };
        List<MailboxBackendEntry> taken = (await BackendClients.Mail.ListMailboxAsync(never)).entries.FindAll(mail =>
            mail.status == "claimed"
        );
        int days = (await BackendClients.Daily.GetOverviewAsync(never)).seasons.Sum(season =>
            season.claimedIndices.Count
        );
        Dictionary<string, int> made = (await BackendClients.Shop.GetExchangeShopConfigAsync(forceRefresh: true, never))
            .pages[0]
            .costItems.ToDictionary(cost => cost.exchangeId, cost => cost.purchasedCount);
        int given = taken.Sum(mail =>
                mail.rewards.Where(reward => reward.id == "timed_chocolate").Sum(reward => reward.count)
            ),
            eaten = Chocolates + given - collected.chocolate - timed;
        return new(
            there,
            new()
            {
                ["gems"] = Gems - Spent(changes) + taken.Count * GemsOfMail + days * GemsOfDay,
                ["crystals"] = FirstCrystals + made[Crystal],
                ["fragments"] = Fragments - made[Crystal] * CrystalPrice - made[Shard] * ShardPrice,
                ["shards"] = made[Shard] * ShardsOfOne,
                ["stamina"] = FirstStamina + eaten * StaminaOfChocolate,
            },
            eaten
        );
    }

    /// <param name="There">What the server counts.</param>
    /// <param name="Due">
    /// What that must be after all that it has granted. How much chocolate was eaten shows in the stamina.
    /// </param>
    sealed record Balance(Dictionary<string, long> There, Dictionary<string, long> Due, int Eaten);

    /// <param name="Bites">How many chocolates the player has eaten.</param>
    sealed record Books(int Bites, List<string> Wrong);

    sealed class RefusingLine : ServerLine
    {
        const double LossSeconds = 0.1;

        int _mails;

        /// <summary>How many claims of mails the line has refused.</summary>
        public int Mails => Volatile.Read(ref _mails);

        protected override HttpResponseMessage Refuse(string function)
        {
            if (function == _claims[0])
                Interlocked.Increment(ref _mails);
            return base.Refuse(function);
        }

        /// <summary>
        /// Reports a lost answer soon. Otherwise each game would spend its whole life waiting for one.
        /// </summary>
        protected override async Task Wait(HttpRequestMessage request, double seconds, CancellationToken ct)
        {
            await base.Wait(request, double.IsFinite(seconds) ? seconds : LossSeconds, ct);
            if (!double.IsFinite(seconds))
                throw new HttpRequestException("The answer was lost.");
        }
    }
}
