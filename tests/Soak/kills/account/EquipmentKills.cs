/*
 * Plays random equipment changes through several lives of a device and, after each restart,
 * compares the device with the server. `Begin` puts a hero in place and waits for the first sync.
 * `Play` then hands out currency and pieces, makes the changes and may arm a power cut among them.
 * `Provide` adds all it hands out to running totals that span the lives, and `Compare` turns what
 * the server lists back into plain pieces, stones and grindstones, which must match those totals.
 * The worn pieces pass from `Play` to the next `Compare` through `_worn`, which stays null when
 * nothing certain can be said.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player equips, merges, protects and upgrades pieces at random over a bad line, until the power fails. After each
/// restart the device must have what the server has, nothing may have been won, lost or paid twice, and he must still
/// wear what he wore.
/// </summary>
sealed class EquipmentKills(int kills, int changes, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Each life brings `Found` of both currencies and 12 + 4 = 16 pieces. `Slots` bounds the
    /// random numbers that are cast to `EquipmentType`, so they run from 0 to 3.
    /// </summary>
    const int Found = 200,
        PlainPieces = 12,
        UniquePieces = 4,
        Slots = 4;

    readonly Tally _done = new();

    /// <summary>
    /// Everything that the player was ever given. A merged piece counts as the plain ones that it is made of.
    /// </summary>
    int _pieces,
        _stones,
        _grindstones;
    /// <summary>
    /// `_raised` is set anew by each comparison, because the slot levels already hold the upgrades
    /// of all lives; `_made` goes on counting from life to life.
    /// </summary>
    int _raised,
        _made;
    Player _hero;

    /// <summary>What he wore when the power failed last; null when that is uncertain.</summary>
    string? _worn;

    [Trial(
        "--equipment",
        "cuts the power while a player changes his equipment over a bad line, and checks that all of it is still there"
    )]
    public static int Run(int kills = 8, int changes = 40, int seed = 1) =>
        new EquipmentKills(kills, changes, seed).Try();

    protected override object Figures =>
        new
        {
            changes = _made,
            done = _done,
            raised = _raised,
        };

    protected override bool IsCompared => true;

    protected override void BetweenLives() => Wall.Begin += TimeSpan.FromHours(5);

    protected override void Hear(string error, bool hasPower) => Wrong.Hear(error, hasPower);

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        EquipmentManager equipment = driver.Find<EquipmentManager>();
        _hero = driver.Put<Player>("warrior", 4, 4);
        // Put there, he hasn't come as in the game, where his equipment takes effect then.
        equipment.RefreshActivePlayerEquipmentEffects();
        equipment.Initialize();
        // The sync task moves on only while the game is stepped, so it is stepped here until the
        // task has ended. Otherwise the first changes would mix with the initial sync.
        driver.StepUntil(() => equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 300);
    }

    protected override void Play(GameDriver driver)
    {
        // Cleared first, so that a `Play` that is left early by an exception doesn't leave an
        // older list for `Compare`.
        _worn = null;
        EquipmentManager equipment = driver.Find<EquipmentManager>();
        Provide(driver, equipment);

        // A merge may use up worn pieces. In games without merges he must still wear everything afterwards.
        bool merges = Chance.Next(3) > 0;
        // With 40 changes this is one of 0 to 39. When that change comes, a cut is armed in two of
        // three cases, so some lives pass without one from here.
        int cut = Chance.Next(changes);
        bool isCutWithin = false;
        for (int change = 0; change < changes; change++, _made++)
        {
            if (change == cut && Chance.Next(3) > 0)
                Device.CutAt(Chance.Next(1, 40));
            BadLine.Vary(driver.Server, Chance);
            // Read before the change, so that only power that fails within `Change` itself sets
            // the flag below. If it was already gone, `hasPower` is false and the flag stays as it
            // was.
            bool hasPower = Device.HasPower;
            Change(equipment, driver.Find<EquipmentMergeManager>(), merges);
            // It is uncertain whether the change that was just being written has reached the disk.
            isCutWithin |= hasPower && !Device.HasPower;
            // One pause in three may last up to 399 steps, the others at most 9. After a short
            // one, or none, the next change starts while earlier requests may still be under way.
            for (int steps = Chance.Next(3) == 0 ? Chance.Next(400) : Chance.Next(10); steps > 0; steps--)
                driver.Step();
        }
        if (!merges && !isCutWithin)
            _worn = Worn(equipment);
    }

    protected override void Compare(GameDriver driver)
    {
        EquipmentManager equipment = driver.Find<EquipmentManager>();
        EquipmentStateResponse told = driver.Ask(ct => BackendClients.Equipment.GetStateAsync(ct));
        ComparePieces(equipment, told.items);
        int[] levels =
        [
            told.slotLevels.Earring,
            told.slotLevels.Necklace,
            told.slotLevels.Ring,
            told.slotLevels.Bracelet,
        ];
        // Compared place by place, so the array above must list the slots in the order of the
        // values of `EquipmentType`.
        Expect(
            levels.SequenceEqual(Enum.GetValues<EquipmentType>().Select(equipment.GetEquipmentSlotLevel)),
            $"the slots are at {string.Join(" ", levels)}, and the device has others"
        );
        _raised = levels.Sum();
        CompareCosts(driver, told.items, levels);
        if (_worn is not null)
        {
            _done.Add("wornChecked");
            Expect(_worn == Worn(equipment), $"he wore {_worn}, and now {Worn(equipment)}");
        }
        if (MadeAnew.Difference(driver, _hero) is { } difference)
            Wrong.Add($"life {Life}: {difference}");
    }

    void ComparePieces(EquipmentManager equipment, List<EquipmentEntryFb> told)
    {
        // Each piece becomes one line, and sorting makes the order of both lists irrelevant. A
        // piece that was both in the bag and worn would give two lines here against one on the
        // server, and so be reported.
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
            told.Select(static piece =>
                    $"{piece.instanceId} {piece.itemId} {piece.isProtected} {piece.equippedSlot.Length > 0}"
                )
                .Order(StringComparer.Ordinal)
        );
        Expect(here == there, $"the device has\n{here}\nand the server\n{there}");
    }

    /// <summary>Compares everything that he was ever given with what he still has or has used.</summary>
    void CompareCosts(GameDriver driver, List<EquipmentEntryFb> told, int[] levels)
    {
        EquipmentSlotUpgradeCostConfig costs = driver.Content.Get<EquipmentSlotUpgradeCostConfig>(
            EquipmentSlotUpgradeCostConfig.ResourceName
        );
        (int Pieces, int Stones)[] worth =
        [
            .. told.Select(static piece => EquipmentKind.Of(piece.itemId))
                .Select(static kind => EquipmentWorth.Of(kind.Rarity, kind.Tier)),
        ];
        int pieces = worth.Sum(static one => one.Pieces),
            stones = worth.Sum(static one => one.Stones),
            stonesLeft = Device.Balance("PhantasmStone"),
            grindstonesLeft = Device.Balance("Grindstone");
        // Merging must not change this sum. If a step takes two plain pieces as material, the
        // result is worth 1 + 2 × 1 = 3, just what the three pieces counted before.
        Expect(pieces == _pieces, $"{_pieces} plain pieces went in, and {pieces} are there");
        // Stones move from the purse into pieces: if 200 were found and merges took 30, then 170
        // are left and the pieces are worth 30.
        Expect(
            stones + stonesLeft == _stones,
            $"{_stones} phantasm stones were found, {stonesLeft} are left, and {stones} were of use"
        );
        Expect(
            levels.Sum(level => costs.GetTotalCostForSteps(0, level)) + grindstonesLeft == _grindstones,
            $"{_grindstones} grindstones were found, {grindstonesLeft} are left, and the slots are at "
                + $"{string.Join(" ", levels)}"
        );
    }

    void Expect(bool isRight, string problem) => Wrong.Expect(isRight, $"life {Life}: {problem}");

    /// <summary>
    /// `Play` calls this before it arms a cut, and `driver.Ask` waits for each answer, so the
    /// totals grow only after the gift has been answered.
    /// </summary>
    void Provide(GameDriver driver, EquipmentManager equipment)
    {
        if (Life == 0)
            driver.Ask(_ => Server.MarkDeveloper(AuthRuntimeContext.Uid));
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(ct =>
            BackendClients.Wallet.SpendSatietyAsync(
                new()
                {
                    amount = RunEntry.Price,
                    clientRunId = $"run {Life}",
                    clientRunSeed = 1,
                    clientKarmaRngSeed = 1,
                    idempotencyKey = $"run {Life}",
                },
                ct
            )
        );
        Wall.Begin += TimeSpan.FromMinutes(2);
        if (driver.Ask(_ => purse.Currencies.Change(ItemIDType.PhantasmStone, Found, "found", key: null)))
            _stones += Found;
        if (driver.Ask(_ => purse.Currencies.Change(ItemIDType.Grindstone, Found, "found", key: null)))
            _grindstones += Found;
        List<EquipmentItem> given = [];
        for (int i = 0; i < PlainPieces + UniquePieces; i++)
        {
            bool isPlain = i < PlainPieces;
            var kind = new EquipmentKind(
                isPlain ? (ItemRarity)Chance.Next(3) : ItemRarity.Unique,
                (EquipmentType)Chance.Next(Slots),
                0,
                isPlain ? 1 : Chance.Next(4, 8)
            );
            given.Add((EquipmentItem)driver.Find<DataManager>().ItemDB.GetItemByID(kind.ItemId));
        }
        driver.Ask(_ => equipment.AddEquipmentBatchAsync(given));
        foreach (EquipmentItem item in given)
        {
            (int Pieces, int Stones) worth = EquipmentWorth.Of(item.baseRarity, item.tier);
            // Counted with the same table as in `CompareCosts`. A piece above the plainest step
            // adds all that it would take to make it, so the total can grow by more than 16 in a
            // life.
            _pieces += worth.Pieces;
            _stones += worth.Stones;
        }
    }

    /// <summary>
    /// Without merges the draw ends at 6, which leaves out the last two cases. With them, equipping
    /// has 3 chances in 10 and merging a single piece 2. The tasks are watched and not awaited, so
    /// that the power can fail and other changes can begin while they run.
    /// </summary>
    void Change(EquipmentManager equipment, EquipmentMergeManager merger, bool merges)
    {
        EquipmentInstance? any =
            equipment.Inventory.Count == 0 ? null : equipment.Inventory[Chance.Next(equipment.Inventory.Count)];
        switch (Chance.Next(merges ? 10 : 7))
        {
            case < 3:
                equipment.Equip(any);
                break;
            case 3:
                equipment.Unequip((EquipmentType)Chance.Next(Slots));
                break;
            case 4:
                equipment.SetProtectedAsync(any, Chance.Next(4) == 0).Watch("protecting");
                break;
            case 5:
                equipment
                    .TryUpgradeEquipmentSlotServerAsync((EquipmentType)Chance.Next(Slots), Chance.Next(1, 3))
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

    async Task Merge(EquipmentManager equipment, EquipmentMergeManager merger, EquipmentInstance? main)
    {
        List<EquipmentInstance> parts =
        [
            .. equipment
                .Inventory.Where(piece => piece != main && merger.CanUseMaterial(main, piece))
                .Take(merger.GetRequiredMaterialCount(main)),
        ];
        // `main` is null when the bag was empty, and then nothing is sent. `Take` may also find
        // fewer parts than required, so the prediction decides whether to ask the server, and
        // supplies the item and rarity that the request names.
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

    void Count(bool isMerged)
    {
        if (isMerged)
            _done.Add("merged");
    }

    /// <summary>
    /// The ids stand in the order in which `EquippedItems` yields them, so two results are equal
    /// only if that order is the same too.
    /// </summary>
    static string Worn(EquipmentManager equipment) =>
        string.Join(' ', equipment.EquippedItems.Values.Select(static piece => piece.InstanceID));
}
