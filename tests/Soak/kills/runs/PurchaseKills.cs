using Engine;
using OutGame.Backend;

/// <summary>
/// The power fails at random moments while a player buys from Hazel. After each restart his karma and his purchases
/// together must be worth what he began with, and the messages for the server must name what the account has got.
/// </summary>
static class PurchaseKills
{
    const int Karma = 25;

    [Trial(
        "--purchase-kills",
        "cuts the power while a player buys at Hazel's counter, and checks that he has paid for what he has"
    )]
    public static int Run(int kills = 3)
    {
        var chance = new Random(11);
        var wall = new WallClock();
        var wrong = new Findings();
        using var server = new OwnServer(wall);
        var device = new Device(chance, wall, server);
        int bought = 0;
        for (int kill = 0; kill <= kills; kill++)
            device.Live("ground", kill + 1, driver =>
            {
                Check(driver, wrong, kill);
                if (kill == kills)
                    return;
                Begin(driver.Find<SaveLoadDataManager>(), driver.Find<KarmaManager>());
                driver.FinishSaving();
                device.CutAt(chance.Next(1, 16));
                bought += Buy(driver, device, chance);
            });
        device.ExpectCuts(kills, wrong);
        return wrong.Tell(
            new
            {
                kills,
                cuts = device.Cuts,
                bought,
            }
        );
    }

    /// <summary>Checks that karma and goods are still worth what the player began with.</summary>
    static void Check(GameDriver driver, Findings wrong, int kill)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        KarmaManager karma = driver.Find<KarmaManager>();
        driver.Server.IsCut = true;
        driver.SignIn("soak");
        // Read before the game loads the save: a game that was closed at Hazel's counter begins in the camp, and drops
        // the karma that was left.
        int? left = KarmaOnDisk();
        save.InitializeFromLocal();
        int account = OfAccount(save, karma),
            told = Told(karma);
        wrong.Expect(
            kill == 0 || left >= 0 && left + Worth(save, karma) == Karma && told == account,
            $"kill {kill}: {left} karma and goods are worth {left + Worth(save, karma)}, "
                + $"{account} of it for the account, and the server will hear of {told}"
        );
    }

    /// <summary>The karma in the save; null when there is none.</summary>
    static int? KarmaOnDisk() =>
        (int?)LocalSaveWriter.Instance.Read(static json => new SaveText().Read(json))?.activeRun.runtimeKarmaPoints;

    /// <summary>Buys anything on the counter, until his karma is spent or the power fails.</summary>
    /// <returns>How often he has bought something.</returns>
    static int Buy(GameDriver driver, Device device, Random chance)
    {
        var counter = new KarmaCounter(driver.Find<KarmaManager>());
        int bought = 0;
        while (device.HasPower && driver.Find<SaveLoadDataManager>().Runtime.karmaLevelPoints > 0)
        {
            counter.Lay(places: 5);
            if (counter.TryBuy(counter.Offers[chance.Next(counter.Offers.Count)]))
                bought++;
            if (chance.Next(4) == 0)
                counter.Reroll(places: 5);
            for (int steps = chance.Next(4); steps > 0; steps--)
                driver.Step();
        }
        return bought;
    }

    static void Begin(SaveLoadDataManager save, KarmaManager karma)
    {
        karma.ClearSessionPermanents();
        save.ActiveRun.inventory.karmaShopPendingCurseRemovals = 0;
        save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount = 0;
        save.Server.starSeed = 0;
        save.Server.equipmentTicketNormal = 0;
        save.Server.unlockedBlessingItemIds.Clear();
        DurableOutboundQueue.RemoveWhere("soak", static _ => true);
        save.Runtime.karmaLevelPoints = Karma;
        karma.Gauge.Keep();
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    /// <summary>How much karma all his purchases have cost.</summary>
    static int Worth(SaveLoadDataManager save, KarmaManager karma)
    {
        RunInventory bought = save.ActiveRun.inventory;
        return OfAccount(save, karma)
            + karma.shopCatalog.statUpgrades.Sum(sold =>
                sold.levelCosts.Take(karma.GetShopPermanentLevel(sold.type)).Sum()
            )
            + Price(karma, KarmaShopConsumableType.Gold, bought.karmaShopGrantGold)
            + Price(karma, KarmaShopConsumableType.Key, bought.karmaShopGrantKeys)
            + Price(karma, KarmaShopConsumableType.Pickaxe, bought.karmaShopGrantPickaxes)
            + Price(karma, KarmaShopConsumableType.ResonanceStone, bought.karmaShopPendingResonanceStones)
            + Price(
                karma,
                KarmaShopConsumableType.CurseCount,
                bought.karmaShopPendingCurseRemovals + bought.karmaShopSessionCursesRemovedCount
            );
    }

    static int OfAccount(SaveLoadDataManager save, KarmaManager karma) =>
        Price(karma, KarmaShopConsumableType.StarSeed, save.Server.starSeed)
        + Price(karma, KarmaShopConsumableType.EquipmentGachaNormal, save.Server.equipmentTicketNormal)
        + save.Server.unlockedBlessingItemIds.Sum(Price);

    static int Told(KarmaManager karma) =>
        DurableOutboundQueue
            .SnapshotForUid("soak")
            .Sum(message =>
                message.type switch
                {
                    QueueItemType.WalletMutateCurrency => Price(
                        karma,
                        KarmaShopConsumableType.StarSeed,
                        Said<DurableOutboundQueue.WalletMutateCurrencyPayload>(message).delta
                    ),
                    QueueItemType.InventoryGrantItems => Price(
                        karma,
                        KarmaShopConsumableType.EquipmentGachaNormal,
                        Said<DurableOutboundQueue.InventoryGrantPayload>(message).amount
                    ),
                    QueueItemType.BlessSetUnlock => Price(
                        Said<DurableOutboundQueue.BlessSetUnlockPayload>(message).blessItemId
                    ),
                    _ => 0,
                }
            );

    static T Said<T>(QueueItem message)
        where T : class => Game.Own<WireJson>().Read<T>(message.payloadJson);

    static int Price(KarmaManager karma, KarmaShopConsumableType type, int count) =>
        karma.shopCatalog.consumables.Find(sold => sold.type == type) is { } sold
            ? count * sold.FirstCost / sold.levelQuantities[0]
            : 0;

    /// <summary>What a blessing costs. Those of the first tier are free.</summary>
    static int Price(int blessing) =>
        DataManager.Instance.ItemDB.GetItemByID(blessing) is Bless { unlockTier: > BlessUnlockTier.Tier1 and var tier }
            ? (int)tier
            : 0;
}
