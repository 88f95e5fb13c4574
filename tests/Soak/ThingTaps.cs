/*
 * Plays a number of random taps against a server of its own and then does the books. Run gives the
 * account a fixed stock, settles what is pending and notes the counts; each tap then uses or
 * throws away, merges, raises or closes, while the line changes now and then. Afterwards the line
 * is mended and everything settled again, and the screen, the game's counts and the server's
 * answer are compared. What is gone must also match what was got for it: pieces, merges, slot
 * levels and fullness. Differences are collected in one list, which together with logged errors
 * decides the result.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Somebody uses, throws away, merges and raises whatever comes into his hands, over a line that is cut, late, lossy
/// and double, and closes screens meanwhile. At the end screens, save and server must count the same, and nothing may
/// have been made, lost or paid twice.
/// </summary>
static class ThingTaps
{
    /// <summary>
    /// FoodFills and ChocolateFills are what one of each adds to satiety. Three foods and two
    /// chocolates gone must have filled him by 3 * 50 + 2 * 10 = 170.
    /// </summary>
    const int Pieces = 60,
        FoodFills = 50,
        ChocolateFills = 10;

    /// <summary>
    /// This is also the list of what is counted. Counts makes a dictionary of it, so an item may
    /// stand here only once, and whatever is given to Lost, including all of _thrown, has to be
    /// here or the lookup throws.
    /// </summary>
    static readonly IReadOnlyList<(ItemIDType Item, int Count)> _given =
    [
        (ItemIDType.PhantasmStone, 400),
        (ItemIDType.Grindstone, 70_000),
        (ItemIDType.PreservedFood, 3000),
        (ItemIDType.Chocolate, 3000),
        (ItemIDType.UnknownEquipmentNormal, 2000),
        (ItemIDType.EquipmentFragmentNormal, 9),
        (ItemIDType.StarSeed, 5000),
        (ItemIDType.GoldenKey, 2000),
        (ItemIDType.EventCoin, 2000),
        (ItemIDType.FragmentBronik, 2000),
        (ItemIDType.FragmentRumey, 2000),
        (ItemIDType.EquipmentTicketEpic, 2000),
        (ItemIDType.StoneShard, 2000),
        (ItemIDType.CrystalFragment, 2000),
    ];

    /// <summary>What the others become is counted too, so nobody throws them away.</summary>
    static readonly IReadOnlyList<ItemIDType> _thrown =
    [
        ItemIDType.StarSeed,
        ItemIDType.GoldenKey,
        ItemIDType.EventCoin,
        ItemIDType.FragmentBronik,
        ItemIDType.FragmentRumey,
        ItemIDType.EquipmentTicketEpic,
        ItemIDType.StoneShard,
        ItemIDType.CrystalFragment,
    ];

    /// <summary>
    /// Using these leaves something that can be checked: boxes become pieces, and the two foods
    /// raise satiety.
    /// </summary>
    static readonly IReadOnlyList<ItemIDType> _used =
    [
        ItemIDType.PreservedFood,
        ItemIDType.Chocolate,
        ItemIDType.UnknownEquipmentNormal,
    ];

    /// <summary>What waits for an answer. What the game does by itself is never refused to an honest player.</summary>
    static readonly IReadOnlyCollection<string> _refused =
    [
        "equipmentMerge",
        "equipmentMergeBatch",
        "equipmentUpgrade",
        "inventoryConsumeItems",
        "walletUseChocolate",
        "walletSpendKey",
        "gachaOpenUnknownEquipment",
    ];

    /// <summary>
    /// Returns 0 only if no comparison failed and the log has no errors. The seed goes to both the
    /// game and the choice of taps, so a failing run can be tried again with the same numbers.
    /// </summary>
    [Trial(
        "--thing-taps",
        "uses, throws away, merges and raises that often over a bad line, and looks whether all counts agree at the end"
    )]
    public static int Run(int taps = 100, int seed = 1)
    {
        var server = new OwnServer();
        using GameDriver driver = GameDriver.Start("ground", seed: seed, server: server);
        var chance = new Random(seed);
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.SignIn();
        driver.Put<Player>("warrior", 4, 4);
        EquipmentManager equipment = driver.Find<EquipmentManager>();
        equipment.Initialize();
        // The first sync has to be done before pieces are added, or its answer could come in the
        // midst of the stock being made up.
        driver.StepUntil(() => equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 20);
        driver.Ask(async _ =>
        {
            await server.MarkDeveloper(AuthRuntimeContext.Instance.FirebaseUid);
            return true;
        });
        // A gift that fails ends the run here, since with a stock half given the later sums would
        // say nothing about the taps.
        foreach ((ItemIDType item, int count) in _given)
            if (!driver.Ask(_ => ItemManager.GrantRewardAsync(item, count, "tryout", null)))
                throw new InvalidOperationException($"Nobody gives {item}.");
        EquipmentItem[] plain =
        [
            .. driver
                .Find<DataManager>()
                .ItemDB.GetItemsByCategory(ItemCategory.Equipment)
                .OfType<EquipmentItem>()
                .Where(static item => item.baseRarity <= ItemRarity.Unique && item.tier == 0),
        ];
        driver.Ask(async _ =>
        {
            // Steps of seven mix the kinds: of 20 plain ones the places 0, 7, 14, 1, 8 and so on
            // are taken, and 60 pieces hold each kind three times. Several alike are needed for
            // merges to find material.
            await equipment.AddEquipmentBatchAsync(
                Enumerable.Range(0, Pieces).Select(number => plain[number * 7 % plain.Length])
            );
            return true;
        });
        // Whatever the gifts left pending must be through before the counts are noted, or it would
        // later look like the work of a tap.
        Settle();
        // Lost subtracts from these counts. For each thrown item, asked gathers the most that may
        // be gone at the end.
        Dictionary<ItemIDType, int> before = Counts(),
            asked = _thrown.ToDictionary(static item => item, static _ => 0);
        (int pieces, int stones, int levels, int fullness) = (
            Worth().Pieces,
            Worth().Stones,
            0,
            driver.Find<SaveLoadDataManager>().Server.satiety
        );

        PopupCanvasManager hub = driver.Find<PopupCanvasManager>();
        (int closed, int merges, int raises, int uses, int throws) = (0, 0, 0, 0, 0);
        for (int tap = 0; tap < taps; tap++)
        {
            // The line changes on about one tap in twelve and stays so until the next change, so
            // several actions in a row meet the same trouble. One change in eight also makes the
            // server refuse, and then Troubled limits that to the names in _refused.
            if (chance.Next(12) == 0)
            {
                BadLine.Vary(driver.Server, chance);
                driver.Server.IsRefusing = chance.Next(8) == 0;
                driver.Server.Troubled = driver.Server.IsRefusing ? _refused : null;
            }
            switch (chance.Next(4))
            {
                case 0:
                    UseOrThrow();
                    break;
                case 1:
                    Merge();
                    break;
                case 2:
                    Raise();
                    break;
                default:
                    Close();
                    break;
            }
            // Mostly less than 0.3 passes, so the next tap often comes while an answer is still
            // under way. One time in eight it may be up to 3, which lets slower answers in
            // between.
            driver.Run((float)chance.NextDouble() * (chance.Next(8) == 0 ? 3 : 0.3f));
        }
        (
            driver.Server.IsCut,
            driver.Server.IsDouble,
            driver.Server.IsRefusing,
            driver.Server.LostAnswers,
            driver.Server.LostRequests,
            driver.Server.DelaySeconds,
            driver.Server.Troubled
        ) = (false, false, false, 0, 0, 0, null);
        // Until nobody waits for an answer any more, and the server has heard of everything.
        driver.Run(150);
        // Taken in the same settled state as the counts at the start, so the two can be
        // subtracted.
        Settle();

        var wrong = new List<string>();
        // These are the game's own counts, before the server is asked again. Lost, Compare and the
        // look at the screen rely on them, so this has to come before any of the three.
        Dictionary<ItemIDType, int> own = Counts();
        CollectionUI things = Popups.Get<CollectionUI>();
        if (!things.IsOpen)
            things.Show();
        driver.Run(1);
        // Compares the text in the cell, so the expected count goes through the same
        // FormatQuantity. Cells that are empty or show something that was not given are passed
        // over.
        for (int place = 0; place < things.slotContainer.Count; place++)
            if (
                driver.RowOf<CollectionSlotUI>(things.slotContainer, place) is { ItemData: { } shown } cell
                && own.TryGetValue((ItemIDType)shown.itemID, out int count)
            )
                Expect(
                    cell.cell.countText.Value == CollectionSlotUI.FormatQuantity(count),
                    $"{shown.Name} is shown as {cell.cell.countText.Value} and there are {count}"
                );
        // Comes after the look at the screen, because it replaces the game's state with what the
        // server tells. The sums below therefore take pieces, levels and satiety as they are after
        // that, but item counts from own, as they were before.
        Compare();
        (int Pieces, int Stones) worth = Worth();
        // Each box must have become one piece. Merges may not change the sum of WorthOf: if it was
        // 60 and five boxes are gone, it must be 65, however many pieces were merged meanwhile.
        // The stones in that sum are what the merges should have cost.
        int boxes = Lost(ItemIDType.UnknownEquipmentNormal),
            paid = worth.Stones - stones;
        Expect(
            worth.Pieces - pieces == boxes,
            $"{boxes} boxes are gone, and pieces are worth {worth.Pieces - pieces} more"
        );
        Expect(
            Lost(ItemIDType.PhantasmStone) == paid,
            $"{Lost(ItemIDType.PhantasmStone)} phantasm stones are gone for merges of {paid}"
        );
        // Counts the cost of each slot from level 0 up to where it is now, which fits because this
        // account starts with no slot raised. A raise paid twice, or one given for nothing, makes
        // the sum differ from the grindstones gone.
        long costs = Enum.GetValues<EquipmentType>()
            .Sum(slot =>
                driver
                    .Content.Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName)
                    .GetTotalCostForSteps(0, equipment.GetEquipmentSlotLevel(slot))
            );
        // Only for the report; the comparison is made with the costs.
        levels = Enum.GetValues<EquipmentType>().Sum(equipment.GetEquipmentSlotLevel);
        Expect(
            Lost(ItemIDType.Grindstone) == costs,
            $"{Lost(ItemIDType.Grindstone)} grindstones are gone for levels of {costs}"
        );
        // Satiety is compared as a difference from the start, so its first value does not matter.
        // Food that was taken without filling him shows here, as does filling without food.
        int fuller = driver.Find<SaveLoadDataManager>().Server.satiety - fullness,
            eaten = FoodFills * Lost(ItemIDType.PreservedFood) + ChocolateFills * Lost(ItemIDType.Chocolate);
        Expect(fuller == eaten, $"food for {eaten} is gone, and he is fuller by {fuller}");
        // Only a range can be checked, since a throw may be refused. With 5 asked for, 3 gone is
        // right, 6 means something went twice, and -1 means one was made out of nothing.
        foreach ((ItemIDType item, int most) in asked)
            Expect(Lost(item) >= 0 && Lost(item) <= most, $"{Lost(item)} {item} are gone, and {most} were thrown away");

        foreach (string one in wrong)
            Console.Error.WriteLine(one);
        // Three are enough to read, but all of them are counted in the result.
        foreach (string error in driver.Log.Errors.Take(3))
            Console.Error.WriteLine(error);
        int errors = driver.Log.Errors.Count;
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    taps,
                    seed,
                    closed,
                    uses,
                    throws,
                    merges,
                    raises,
                    levels,
                    boxes,
                    pieces = equipment.Inventory.Count + equipment.EquippedItems.Count,
                    wrong = wrong.Count,
                    errors,
                }
            )
        );
        // Their number is already in errors, so clearing the log does not turn a bad run into a
        // good one.
        driver.Log.Errors.Clear();
        return wrong.Count + errors == 0 ? 0 : 1;

        // Notes the problem and goes on, so one run tells of all the sums that do not match.
        void Expect(bool isRight, string problem)
        {
            if (!isRight)
                wrong.Add(problem);
        }

        // Above zero when some are gone, below zero when there are more than at the start. It can
        // be called only once own is filled.
        int Lost(ItemIDType item) => before[item] - own[item];

        Dictionary<ItemIDType, int> Counts() =>
            _given.ToDictionary(
                static given => given.Item,
                static given => ItemManager.Instance.GetItemCount(given.Item)
            );

        (int Pieces, int Stones) Worth() =>
            equipment
                .Inventory.Concat(equipment.EquippedItems.Values)
                .Select(EquipmentKills.WorthOf)
                .Aggregate((0, 0), static (sum, one) => (sum.Item1 + one.Pieces, sum.Item2 + one.Stones));

        // Brings the account to rest before it is counted: first what is still queued goes out,
        // then equipment changes left open are recovered, then the timed chocolate is refreshed.
        // It is called before the first and before the last count, so both see the same kind of
        // state.
        void Settle() =>
            driver.Ask(async _ =>
            {
                await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Instance.FirebaseUid);
                await EquipmentMutationRecovery.RecoverAsync(ItemMutationJournal.Capture());
                await TimedChocolateService.RefreshAsync();
                return true;
            });

        // What the server tells must change nothing.
        void Compare()
        {
            // Both must be noted before the server's lists are applied, or the server would be
            // compared with itself.
            string levelsHere = Levels(),
                piecesHere = Owned();
            driver.Ask(async _ =>
            {
                await driver.Find<UserCurrencyManager>().InitializeCurrency();
                await driver.Find<PersistentItemManager>().SyncInventoryAsync(forceRefresh: true);
                equipment.ApplyServerList(await EquipmentService.GetEquipmentAsync(forceRefresh: true));
                // That answer has them too.
                equipment.ForgetSlotLevels();
                await equipment.EnsureEquipmentSlotLevelsAsync();
                return true;
            });
            // Counts reads the game again, which now holds the server's numbers, while own still
            // has the earlier ones.
            foreach ((ItemIDType item, int count) in Counts())
                Expect(count == own[item], $"there were {own[item]} {item}, and the server has {count}");
            Expect(levelsHere == Levels(), $"the slots had {levelsHere}, and at the server {Levels()}");
            Expect(piecesHere == Owned(), "the server has other pieces");
        }

        // Levels stand in the order of the enum, so two texts are equal only if each slot has the
        // same level.
        string Levels() => string.Join(' ', Enum.GetValues<EquipmentType>().Select(equipment.GetEquipmentSlotLevel));
        // Sorted, and worn pieces taken together with the others, so only which pieces there are
        // matters. One that is missing, new or there twice changes the text.
        string Owned() =>
            string.Join(
                ' ',
                equipment
                    .Inventory.Concat(equipment.EquippedItems.Values)
                    .Select(static piece => piece.InstanceID)
                    .Order(StringComparer.Ordinal)
            );

        // Does nothing on a button that is not active, so the actions can press their whole
        // sequence without asking first what the screen allows.
        void Press(Button button)
        {
            if (button.IsActive)
                button.Press();
        }

        // Null when an answer has moved the list in that very step.
        T? CellOf<T>(Rows list, int record)
            where T : Component
        {
            // Merge asks by places of the inventory, and the list on the screen may have fewer.
            if (record >= list.Count)
                return null;
            try
            {
                return driver.RowOf<T>(list, record);
            }
            catch (InvalidOperationException)
            {
                return null;
            }
        }

        // A screen that is open already is given back at once, without calling open or letting
        // time pass. Callers look at IsOpen themselves afterwards, as it may not have opened or
        // may be closing.
        T Open<T>(Action open)
            where T : PopupUI
        {
            T screen = Popups.Get<T>();
            if (screen.IsOpen)
                return screen;
            open();
            driver.Run(0.3f);
            return screen;
        }

        // Looks for a drawn item in the open collection, chooses its cell and goes through the
        // popup for using or for throwing away. It gives up quietly if the item is not shown, for
        // example because none are left.
        void UseOrThrow()
        {
            CollectionUI screen = Open<CollectionUI>(hub.OpenCollection);
            bool isUse = chance.Next(2) == 0;
            ItemIDType item = isUse ? _used[chance.Next(_used.Count)] : _thrown[chance.Next(_thrown.Count)];
            if (!screen.IsOpen || !screen.IsActive)
                return;
            // The default has to be -1, because 0 is a place too. The cell is fetched once more
            // below, in case the list has moved since.
            int place = Enumerable
                .Range(0, screen.slotContainer.Count)
                .FirstOrDefault(
                    number => CellOf<CollectionSlotUI>(screen.slotContainer, number)?.ItemData?.itemID == (int)item,
                    -1
                );
            if (place < 0 || CellOf<CollectionSlotUI>(screen.slotContainer, place) is not { } chosen)
                return;
            chosen.cell.button.Press();
            Press(isUse ? screen.useButton : screen.destroyButton);
            // A popup takes no press before it has grown.
            driver.Run(0.4f);
            int more = chance.Next(4);
            if (isUse && Popups.Get<ItemUsePopupUI>() is { IsOpen: true } use)
            {
                // Starts from the least amount, so what is asked for does not depend on what the
                // popup suggests. With more being 2, plus is pressed twice.
                Press(use.minButton);
                for (int i = 0; i < more; i++)
                    Press(use.plusButton);
                uses++;
                Press(use.confirmButton);
                use.Close();
            }
            else if (!isUse && Popups.Get<DestroyItemPopupUI>() is { IsOpen: true } away)
            {
                for (int i = 0; i < more; i++)
                    Press(away.plusButton);
                throws++;
                // Noted before the press and whether or not the throw succeeds, because asked is
                // an upper limit. One and two presses of plus make 3; a plus that does nothing
                // only leaves the limit higher than needed.
                asked[item] += 1 + more;
                Press(away.destroyConfirmButton);
            }
            driver.Run(0.05f);
        }

        // Chooses a piece, lets the screen fill in material, and confirms if asked. Each press may
        // come to nothing, so this also tries merges that lack material or are broken off.
        void Merge()
        {
            MergeUI screen = Open<MergeUI>(() =>
                hub.OpenMergeUI(
                    equipment.Inventory.Count > 0 && chance.Next(2) == 0
                        ? equipment.Inventory[chance.Next(equipment.Inventory.Count)]
                        : null
                )
            );
            // Happens before the check below, so this button is tried even when there is no piece
            // to choose.
            if (chance.Next(10) == 0)
                Press(screen.alwaysVisibleAutoMergeButton);
            // It may still be closing.
            if (!screen.IsOpen || !screen.IsActive || equipment.Inventory.Count == 0)
                return;
            // Rather one that has others like it.
            EquipmentMergeManager rules = driver.Find<EquipmentMergeManager>();
            // Keeps the places of pieces with enough material among the others. One that needs two
            // is kept if two others fit and left out if only one does; the piece itself does not
            // count.
            List<int> good =
            [
                .. Enumerable
                    .Range(0, equipment.Inventory.Count)
                    .Where(place =>
                        equipment.Inventory.Count(other =>
                            other != equipment.Inventory[place]
                            && rules.CanUseMaterial(equipment.Inventory[place], other)
                        ) >= rules.GetRequiredMaterialCount(equipment.Inventory[place])
                    ),
            ];
            // Three times in four a piece that can be merged is wanted, otherwise any. It is
            // remembered by its InstanceID, because places on the screen need not be those of the
            // inventory.
            string? wanted =
                good.Count > 0 && chance.Next(4) > 0
                    ? equipment.Inventory[good[chance.Next(good.Count)]].InstanceID
                    : null;
            // If the search yields no cell, one is drawn at random, and that may be null as well.
            EquipmentSlotUI? cell = Enumerable
                .Range(0, equipment.Inventory.Count)
                .Select(number => CellOf<EquipmentSlotUI>(screen.slotContainer, number))
                .FirstOrDefault(cell => cell?.Equipment?.InstanceID == wanted)
                ?? CellOf<EquipmentSlotUI>(screen.slotContainer, chance.Next(equipment.Inventory.Count));
            if (cell is not null)
                Press(cell.button);
            Press(screen.mergeButton);
            Press(screen.autoFillButton);
            // Now and then a material slot is pressed after filling, so the merge is also tried
            // with a changed selection.
            if (chance.Next(4) == 0)
                Press(screen.anvil.materialSlot1.button);
            Press(screen.topMergeButton);
            // The question needs time to open and grow before its button takes a press.
            driver.Run(0.4f);
            if (Popups.Get<MergeQuestion>() is { IsOpen: true } question)
            {
                Press(question.confirmButton);
                question.Close();
            }
            // Counts only merges under way at this moment. The number is for the report, and no
            // sum depends on it.
            if (screen.IsMerging)
                merges++;
            driver.Run(0.4f);
            Press(screen.resultPanel.resultCloseButton);
        }

        // Chooses a slot at random and presses one to three times with little time between, so a
        // press can come before the last one is answered.
        void Raise()
        {
            SlotEnforceUI screen = Open<SlotEnforceUI>(hub.OpenSlotEnforceUI);
            Press(screen.tabs[chance.Next(screen.tabs.Length)].button);
            for (int i = chance.Next(1, 4); i > 0; i--)
            {
                // Asked before the press, since the press itself may change it. This counts tries
                // and not levels won, so it may differ from levels in the report.
                if (screen.enforceButton.CanBePressed)
                    raises++;
                Press(screen.enforceButton);
                driver.Run(0.1f);
            }
        }

        // Each of these that is open is closed two times in three, whatever it is waiting for.
        // Later actions open them again, so answers can meet a screen that is closed or newly
        // opened.
        void Close()
        {
            foreach (
                PopupUI screen in (PopupUI[])
                    [
                        Popups.Get<CollectionUI>(),
                        Popups.Get<MergeUI>(),
                        Popups.Get<SlotEnforceUI>(),
                        Popups.Get<RewardPopup>(),
                    ]
            )
                if (screen.IsOpen && chance.Next(3) > 0)
                {
                    closed++;
                    screen.Close();
                }
        }
    }
}
