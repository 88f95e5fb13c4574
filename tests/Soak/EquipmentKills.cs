/*
 * Plays one account through several lives on a device whose power can go, against a server that
 * outlives them. Each life loads the save, signs in, waits until the equipment is synchronised and
 * runs Compare; then Provide hands out currency and pieces, and Change is called again and again
 * with random steps between. Run keeps a ledger of the pieces, stones and grindstones handed out,
 * which Provide raises and Compare sets against the server's answers. The text in worn carries
 * what he wore into the next life.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Wears, merges, protects and raises at random while answers are late, lost or doubled, until the power goes. After
/// each restart the device must have what the server has, nothing may have been won, lost or paid twice, and who wore
/// something still wears it.
/// </summary>
static class EquipmentKills
{
    const int Found = 200,
        RunCost = 10,
        Slots = 4;

    // What each step is made of, in plain pieces and phantasm stones.
    static readonly IReadOnlyList<(int Pieces, int Stones)> _worth =
    [
        (1, 0),
        (3, 0),
        (9, 0),
        (27, 2),
        (54, 4),
        (108, 8),
        (216, 26),
        (432, 52),
        (648, 78),
        (864, 104),
    ];

    /// <summary>
    /// With kills = 3 the loop makes four lives, numbered 0 to 3, and the last one ends after its
    /// comparison. The choices come from one Random, which Device shares, so a new call on chance
    /// shifts those after it. Returns 0 only if no expectation failed and no error was heard.
    /// </summary>
    [Trial(
        "--equipment",
        "cuts the power while somebody changes his equipment over a bad line, and looks whether all of it is still "
            + "there"
    )]
    public static int Run(int kills = 3, int changes = 40, int seed = 1)
    {
        var (chance, wall, wrong, errors) = (new Random(seed), new RestedClock(), new Findings(), new Findings());
        using var server = new OwnServer(wall);
        var device = new Device(chance, wall, server) { Hears = errors.Hear };
        (int made, int merged, int raised, int wornChecked) = (0, 0, 0, 0);
        (int pieces, int stones, int grindstones) = (0, 0, 0);
        // Null means that nothing certain is known of what he wears, so Compare leaves that check
        // out. An empty text means that he wore nothing, and is checked.
        string? worn = null;
        for (int kill = 0; kill <= kills; kill++)
        {
            wall.Rest(TimeSpan.FromHours(5));
            // Stays null unless the life reaches its last line, so one that is torn away earlier
            // leaves nothing to check in the next.
            string? left = null;
            device.Live("ground", seed + kill, driver =>
            {
                SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                save.InitializeFromLocal();
                driver.SignIn();
                EquipmentManager equipment = driver.Find<EquipmentManager>();
                Player hero = driver.Put<Player>("warrior", 4, 4);
                equipment.Initialize();
                // The synchronising goes on after Initialize returns. Comparing before its task is
                // complete would set a half loaded device against the server.
                driver.StepUntil(() => equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 300);
                Compare(kill, driver, equipment, hero);
                if (kill == kills)
                    return;
                Provide(driver, equipment, kill);

                // What is merged may have been worn. Whoever doesn't merge must find all as he left it.
                bool merges = chance.Next(3) > 0;
                int cut = chance.Next(changes);
                bool isCutWithin = false;
                for (int change = 0; change < changes; change++, made++)
                {
                    if (change == cut && chance.Next(3) > 0)
                        device.CutAt(chance.Next(1, 40));
                    BadLine.Vary(driver.Server, chance);
                    bool hasPower = device.HasPower;
                    Change(equipment, driver.Find<EquipmentMergeManager>(), merges);
                    // Of what the disk was just writing nobody knows whether it is there.
                    isCutWithin |= hasPower && !device.HasPower;
                    // One time in three up to 399 steps pass, otherwise at most 9, so some changes
                    // can meet earlier ones still under way and others find them settled.
                    for (int steps = chance.Next(3) == 0 ? chance.Next(400) : chance.Next(10); steps > 0; steps--)
                        driver.Step();
                }
                left = merges || isCutWithin ? null : Worn(equipment);
            });
            worn = left;
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    seed,
                    changes = made,
                    merged,
                    raised,
                    wornChecked,
                    wrong = wrong.Count,
                    errors = errors.Count,
                }
            )
        );
        return wrong.Count + errors.Count == 0 ? 0 : 1;

        void Compare(int kill, GameDriver driver, EquipmentManager equipment, Player hero)
        {
            EquipmentStateResponse told = driver.Ask(ct => BackendClients.Equipment.GetStateAsync(ct));
            List<EquipmentEntryFb> items = told.items;
            // One line for each piece. Both sides are sorted, since the order in which they list
            // their pieces doesn't matter.
            string here = string.Join(
                '\n',
                equipment
                    .Inventory.Concat(equipment.EquippedItems.Values)
                    .Select(piece =>
                        $"{piece.InstanceID} {piece.Data.itemID} {piece.IsProtected} "
                        + $"{equipment.EquippedItems.Values.Contains(piece)}"
                    )
                    .Order(StringComparer.Ordinal)
            );
            string there = string.Join(
                '\n',
                items
                    .Select(static piece =>
                        $"{piece.instanceId} {piece.itemId} {piece.isProtected} {piece.equippedSlot.Length > 0}"
                    )
                    .Order(StringComparer.Ordinal)
            );
            Expect(here == there, $"the device has\n{here}\nand the server\n{there}");
            // The order must be the one in which Enum.GetValues gives EquipmentType, because
            // SequenceEqual compares place by place.
            int[] levels =
            [
                told.slotLevels.Earring,
                told.slotLevels.Necklace,
                told.slotLevels.Ring,
                told.slotLevels.Bracelet,
            ];
            Expect(
                levels.SequenceEqual(Enum.GetValues<EquipmentType>().Select(equipment.GetEquipmentSlotLevel)),
                $"the slots are at {string.Join(" ", levels)}, and the device has others"
            );
            // Overwritten in each life rather than added up, since the levels already hold what
            // was raised before.
            raised = levels.Sum();

            EquipmentGrowth growth = driver.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName);
            EquipmentSlotUpgradeCostConfig costs = driver.Content.Get<EquipmentSlotUpgradeCostConfig>(
                EquipmentSlotUpgradeCostConfig.ResourceName
            );
            (int Pieces, int Stones)[] worth =
            [
                .. items
                    .Select(piece => EquipmentKind.Of(piece.itemId))
                    .Select(kind => _worth[growth.IndexOf(kind.Rarity, kind.Tier)]),
            ];
            Dictionary<string, long> purse = driver
                .Ask(ct => BackendClients.Wallet.GetBalancesAsync(ct))
                .entries.ToDictionary(static entry => entry.currency, static entry => entry.amount);
            // Merging may change which pieces there are, but not how many plain pieces they are
            // made of. Three pieces worth 1 and one worth 3 count 6, and if the three become
            // another worth 3, the sum is still 6.
            Expect(
                worth.Sum(static one => one.Pieces) == pieces,
                $"{pieces} plain pieces went in, and {worth.Sum(static one => one.Pieces)} are there"
            );
            // Stones leave the purse when a merge uses them and reappear in the worth of its
            // result. If two pieces worth 8 stones each became one worth 26, 10 would have to come
            // from the purse, and the sum would stay the same.
            Expect(
                worth.Sum(static one => one.Stones) + purse["PhantasmStone"] == stones,
                $"{stones} phantasm stones were found, {purse["PhantasmStone"]} are left, and "
                    + $"{worth.Sum(static one => one.Stones)} were of use"
            );
            // Levels are turned back into what they cost from 0 upwards, so a slot paid twice or
            // raised for nothing shows as a difference.
            Expect(
                levels.Sum(level => costs.GetTotalCostForSteps(0, level)) + purse["Grindstone"] == grindstones,
                $"{grindstones} grindstones were found, {purse["Grindstone"]} are left, and the slots are at "
                    + $"{string.Join(" ", levels)}"
            );
            if (worn is not null)
            {
                wornChecked++;
                Expect(worn == Worn(equipment), $"he wore {worn}, and now {Worn(equipment)}");
            }

            // The values he got in play are kept before he is cleared, initialised and given his
            // equipment again. If an effect had been applied twice or left out on the way, the
            // rebuilt hero would differ.
            string before = Stats(hero);
            hero.GridClear();
            hero.PlayerInitializeFromRuntime(driver[4, 4], preserveCombatVitals: false);
            equipment.RefreshActivePlayerEquipmentEffects();
            hero.HealthSystem?.RestoreFullHealth();
            Expect(before == Stats(hero), $"the hero had {before}, and made anew he has {Stats(hero)}");

            void Expect(bool isRight, string problem) => wrong.Expect(isRight, $"kill {kill}: {problem}");
        }

        // Fills the account for the life to come and adds it to the ledger. It waits for its
        // answers and runs before this life's first BadLine.Vary, as Compare needs an exact
        // ledger.
        void Provide(GameDriver driver, EquipmentManager equipment, int kill)
        {
            if (kill == 0)
                driver.Ask(async _ =>
                {
                    await server.MarkDeveloper(AuthRuntimeContext.Instance.FirebaseUid);
                    return true;
                });
            UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
            driver.Ask(ct =>
                BackendClients.Wallet.SpendSatietyAsync(
                    new()
                    {
                        amount = RunCost,
                        clientRunId = $"run {kill}",
                        clientRunSeed = 1,
                        clientKarmaRngSeed = 1,
                        idempotencyKey = $"run {kill}",
                    },
                    ct
                )
            );
            wall.Rest(TimeSpan.FromMinutes(2));
            // The ledger grows only when the change reports success. Counting a refused one would
            // make Compare miss 200 stones that never existed.
            if (driver.Ask(_ => purse.Currencies.Change("PhantasmStone", Found, "found", showLoading: false, null)))
                stones += Found;
            if (driver.Ask(_ => purse.Currencies.Change("Grindstone", Found, "found", showLoading: false, null)))
                grindstones += Found;
            List<EquipmentItem?> given = [];
            for (int i = 0; i < 16; i++)
            {
                var kind = new EquipmentKind(
                    i < 12 ? (ItemRarity)chance.Next(3) : ItemRarity.Unique,
                    (EquipmentType)chance.Next(Slots),
                    0,
                    i < 12 ? 1 : chance.Next(4, 8)
                );
                given.Add(driver.Find<DataManager>().ItemDB.GetItemByID(kind.ItemId) as EquipmentItem);
            }
            driver.Ask(async _ =>
            {
                await equipment.AddEquipmentBatchAsync(given);
                return true;
            });
            // Every entry must be equipment that ItemDB knows, since its rarity is read here. The
            // rarity's number is the index into _worth: rarity 2 counts 9 plain pieces and no
            // stones.
            foreach (EquipmentItem? item in given)
            {
                (int Pieces, int Stones) worth = _worth[(int)item.baseRarity];
                (pieces, stones) = (pieces + worth.Pieces, stones + worth.Stones);
            }
        }

        // Starts one random change; those that return a task are only watched, so several can be
        // under way at once. With merges the draw is 0 to 9, where 7 is a batch and 8 and 9 are
        // single merges. Without, it ends at 6.
        void Change(EquipmentManager equipment, EquipmentMergeManager merger, bool merges)
        {
            // Null when the inventory is empty, and handed on as it is, so the calls below are
            // tried with nothing, too.
            EquipmentInstance? any =
                equipment.Inventory.Count == 0 ? null : equipment.Inventory[chance.Next(equipment.Inventory.Count)];
            switch (chance.Next(merges ? 10 : 7))
            {
                case < 3:
                    equipment.Equip(any);
                    break;
                case 3:
                    equipment.Unequip((EquipmentType)chance.Next(Slots));
                    break;
                case 4:
                    equipment.SetProtectedAsync(any, chance.Next(4) == 0).Watch("protecting");
                    break;
                case 5:
                    equipment
                        .TryUpgradeEquipmentSlotServerAsync((EquipmentType)chance.Next(Slots), chance.Next(1, 3))
                        .Watch("raising");
                    break;
                case 6:
                    equipment.LoadFromRuntime();
                    break;
                case 7:
                    merger.Run(merger.BatchSynthesizeRoutine(Count));
                    break;
                default:
                    Merge(equipment, merger, any).Watch("merging");
                    break;
            }
        }

        // Looks for materials that fit the main piece and asks for the merge only if the device
        // can predict its result. The predicted item and rarity go with the request.
        async Task Merge(EquipmentManager equipment, EquipmentMergeManager merger, EquipmentInstance? main)
        {
            List<EquipmentInstance> parts =
            [
                .. equipment
                    .Inventory.Where(piece => piece != main && merger.CanUseMaterial(main, piece))
                    .Take(merger.GetRequiredMaterialCount(main)),
            ];
            if (main is not null && merger.TryPredictMerge(main, parts, out EquipmentInstance? result, out _))
                Count(
                    await equipment.MergeEquipmentAsync(
                        [main.InstanceID, .. parts.Select(static piece => piece.InstanceID)],
                        result.Data.itemID,
                        result.CurrentRarity,
                        main.InstanceID
                    )
                );
        }

        // Reads merged after the answer has come. An await to the right of += would read the old
        // value before the wait, and merges that end meanwhile would be lost from the count.
        void Count(bool isMerged) => merged += isMerged ? 1 : 0;
    }

    /// <summary>
    /// The ids stand in the order in which EquippedItems lists them, so two texts agree only if
    /// that order does, too.
    /// </summary>
    static string Worn(EquipmentManager equipment) =>
        string.Join(' ', equipment.EquippedItems.Values.Select(static piece => piece.InstanceID));

    /// <summary>In plain pieces and phantasm stones.</summary>
    internal static (int Pieces, int Stones) WorthOf(EquipmentInstance piece) =>
        _worth[
            Game.Of<Content>()
                .Get<EquipmentGrowth>(EquipmentGrowth.ResourceName)
                .IndexOf(piece.Data.baseRarity, piece.Data.tier)
        ];

    /// <summary>
    /// Stat values are rounded to three decimals, so that tiny differences in floating point don't
    /// count as a change.
    /// </summary>
    internal static string Stats(Player hero) =>
        string.Join(
            ' ',
            Enum.GetValues<StatType>()
                .Select(stat =>
                    FormattableString.Invariant($"{stat}={hero.AttributeSystem?.GetCalculateStat(stat):0.###}")
                )
        ) + $" shield={hero.CurrentShield}";
}
