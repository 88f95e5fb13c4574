using Engine;
using OutGame.Backend;

/// <summary>
/// The power fails at random moments while a player buys from Hazel. After each restart his karma and his purchases
/// together must be worth what he began with, and the messages for the server must name what the account has got.
/// </summary>
sealed class PurchaseKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int Karma = 25;

    int _bought;

    [Trial(
        "--purchase-kills",
        "cuts the power while a player buys at Hazel's counter, and checks that he has paid for what he has"
    )]
    public static int Run(int kills = 3, int seed = 11) => new PurchaseKills(kills, seed).Try();

    protected override object Figures => new { bought = _bought };
    protected override bool IsCompared => true;

    protected override void Begin(GameDriver driver)
    {
        driver.Server.IsCut = true;
        driver.SignIn("soak");
    }

    protected override void Compare(GameDriver driver)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        KarmaManager karma = driver.Find<KarmaManager>();
        // Read before the game loads the save, which keeps karma only for a hero who stands in her shop.
        int? left = KarmaOnDisk();
        save.InitializeFromLocal();
        int account = OfAccount(save, karma),
            told = Told(karma);
        Wrong.Expect(
            Life == 0 || left >= 0 && left + Worth(save, karma) == Karma && told == account,
            $"life {Life}: {left} karma and goods are worth {left + Worth(save, karma)}, "
                + $"{account} of it for the account, and the server will hear of {told}"
        );
    }

    /// <summary>Buys anything on the counter, until his karma is spent or the power fails.</summary>
    protected override void Play(GameDriver driver)
    {
        KarmaManager karma = driver.Find<KarmaManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        GiveKarma(save, karma);
        driver.FinishSaving();
        Device.CutAt(Chance.Next(1, 16));
        var counter = new KarmaCounter(karma);
        while (Device.HasPower && save.Runtime.karmaLevelPoints > 0)
        {
            counter.Lay(places: 5);
            if (counter.TryBuy(counter.Offers[Chance.Next(counter.Offers.Count)]))
                _bought++;
            if (Chance.Next(4) == 0)
                counter.Reroll(places: 5);
            for (int steps = Chance.Next(4); steps > 0; steps--)
                driver.Step();
        }
    }

    /// <summary>The karma in the save; null when there is none.</summary>
    static int? KarmaOnDisk() =>
        (int?)LocalSaveWriter.Instance.Read(static json => new SaveText().Read(json))?.activeRun.runtimeKarmaPoints;

    /// <summary>Forgets all that he has bought, and gives him karma anew.</summary>
    static void GiveKarma(SaveLoadDataManager save, KarmaManager karma)
    {
        karma.ClearSessionPermanents();
        save.ActiveRun.inventory.karmaShopPendingResonanceStones = 0;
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
