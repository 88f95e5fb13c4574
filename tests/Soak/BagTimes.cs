/*
 * Fills an account by hand, then sends one screen after another through the same course in Look:
 * open, scroll, press, rest, close. Each screen prints its own line and has to stay within shared
 * limits. The stones are put in only after the other screens are done, and RedrawStones then tells
 * the cost of redrawing apart from that of the change. The local functions share the driver, the
 * shown game and the popup hub, so the order of calls in Measure matters. The exit code is 0 only
 * if every screen passes and the bag's title names all its things.
 */
using System.Text.Json;
using Engine;
using OutGame.Backend;

/// <summary>
/// Equipment, anvil and grindstone with 300 pieces, the table with 300 stones, and the bag with 130 things: the longest
/// of their first steps and of a scroll from end to end, both with the picture, and what a second leaves behind.
/// </summary>
static class BagTimes
{
    const int Owned = 300,
        Things = 130,
        ScrollSteps = 240,
        Presses = 6;

    [Trial(
        "--bag-times",
        "measures how long screens with 300 pieces or 130 things keep the game waiting when they are opened and "
            + "scrolled, and what they leave behind at rest"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        // With the line cut before signing in, the lists applied below stand in the game without
        // an answer from a server replacing them.
        driver.Server.IsCut = true;
        driver.SignIn("soak");
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        driver.Put<Player>("warrior", 4, 4);
        EquipmentItem[] all =
        [
            .. driver.Find<DataManager>().ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        // Ids are the numbers 0 to 299, so each piece is distinct, while the kinds repeat in steps
        // of seven.
        driver
            .Find<EquipmentManager>()
            .ApplyServerList([
                .. Enumerable
                    .Range(0, Owned)
                    .Select(number => new EquipmentService.EquipmentEntryDto
                    {
                        InstanceId = $"{number}",
                        ItemId = all[number * 7 % all.Length].itemID,
                    }),
            ]);
        // The count is needed next, to know how many batches are missing from 130.
        int kinds = Own(driver, save);
        // Fills the bag up with batches: after 90 kinds, 40 more. There may be at most 130 kinds,
        // as a negative count throws. The server's time is 1 ms and the first batch expires on day
        // 2, the next on day 3, so none has expired and no two share a day.
        TimedChocolateService.ApplyInventoryResponse(
            new()
            {
                serverNowMs = 1,
                timedChocolateBatches =
                [
                    .. Enumerable
                        .Range(0, Things - kinds)
                        .Select(static number => new TimedChocolateBatch
                        {
                            batchId = $"{number}",
                            count = 1 + number,
                            expiresAtMs = (2 + number) * GameDays.DayMs,
                        }),
                ],
            }
        );
        var shown = new ShownGame(driver);
        shown.VisitGate();

        PopupCanvasManager hub = driver.Find<PopupCanvasManager>();
        StoneManager stones = driver.Find<StoneManager>();
        // From here on results are joined with &=, which still runs the right side after a
        // failure, so every screen is measured and reported.
        bool isGood = Look<EquipUI>(
            "equipment",
            hub.OpenEquipment,
            static screen => screen.slotContainer,
            static screen => screen.protectButton.Press()
        );
        // The anvil is opened with the first piece of the bag, so the equipment must have been
        // applied before. If the button for filling isn't shown, the first material slot is
        // pressed instead.
        isGood &= Look<MergeUI>(
            "anvil",
            () => hub.OpenMergeUI(driver.Find<EquipmentManager>().Inventory[0]),
            static screen => screen.slotContainer,
            static screen =>
                (screen.autoFillButton.IsActive ? screen.autoFillButton : screen.anvil.materialSlot1.button).Press()
        );
        isGood &= Look<SlotEnforceUI>(
            "grindstone",
            hub.OpenSlotEnforceUI,
            static screen => screen.setBonusRows,
            static screen => screen.enforceButton.Press()
        );
        // This screen has no button to press here; a refresh is asked for instead, which needs the
        // screen to be open.
        isGood &= Look<CollectionUI>(
            "things",
            hub.OpenCollection,
            static screen => screen.slotContainer,
            static _ => CollectionUI.RequestRefreshIfOpen()
        );
        StoneSettings tables = stones.Settings;
        // Rarity and item id go round together: stone 0 has id 5001 and rarity 0, stone 1 has 5002
        // and 1, until the rarities start over. The chance is seeded with the stone's number, so
        // each run rolls the same options.
        stones.ApplyServerList(
            [
                .. Enumerable
                    .Range(0, Owned)
                    .Select(number => new StoneSaveData
                    {
                        instanceId = $"{number}",
                        itemId = 5001 + number % StoneSettings.RarityCount,
                        rarity = number % StoneSettings.RarityCount,
                        equipSlotIndex = -1,
                        subOptions = tables
                            .SubOptionPool.RollSubOptions(
                                number % StoneSettings.RarityCount,
                                ItemRarity.Legend,
                                tables,
                                new SeededChance(number)
                            )
                            .ConvertAll(StoneSubOptionSave.FromRuntime),
                    }),
            ],
            save: true,
            markNewInventoryPin: true
        );
        isGood &= Look<StoneUI>(
            "stones",
            hub.OpenStoneUI,
            static screen => screen.slotContainer,
            static screen => screen.protectButton.Press()
        );
        // Relies on Look having closed the table, since the first of its two measurements needs it
        // closed.
        isGood &= RedrawStones(stones) < 1;
        // The title must contain 130, the kinds and the batches together. This shows that the bag
        // was really measured with everything in it.
        return isGood && Popups.Get<CollectionUI>().titleText.Value.Contains($"{Things}", StringComparison.Ordinal)
            ? 0
            : 1;

        // Takes the opening action, the way to the list and one typical use, so that screens
        // differ only in these. The screen is fetched after it has been opened, and closed again
        // at the end for the next one.
        bool Look<T>(string name, Action openScreen, Func<T, Rows> listOf, Action<T> use)
            where T : PopupUI
        {
            double open = shown.Run(first: openScreen);
            T screen = Popups.Get<T>();
            ScrollView view = listOf(screen).Object.Get<ScrollView>();
            // Moves the view by one 240th in each step, from 1/240 to exactly 1. If the view
            // doesn't then stand at the end, the scroll wasn't a full one and the screen fails.
            double scroll = shown.RunSteps(ScrollSteps, step => view.Part = new(0, (step + 1f) / ScrollSteps));
            bool isAtEnd = view.Part.Y >= 1;
            // The first presses compile what they call.
            for (int i = 0; i < Presses; i++)
                shown.Run(0.5f, () => use(screen));
            // The slowest of six counts, not the average, because a single long step is what a
            // player notices.
            double press = Enumerable.Range(0, Presses).Max(_ => shown.Run(0.5f, () => use(screen)));
            // Five seconds for effects of the presses to fade, so that the next figure is that of
            // a screen at rest.
            shown.Run(5);
            long atRest = shown.BytesASecond();
            Console.WriteLine(
                JsonSerializer.Serialize(
                    new
                    {
                        screen = name,
                        openMilliseconds = open,
                        scrollMilliseconds = scroll,
                        pressMilliseconds = press,
                        bytesASecondAtRest = atRest,
                    }
                )
            );
            screen.Close();
            shown.Run();
            // Times are in milliseconds and must lie below their limits. At rest not a single byte
            // may be left behind.
            return isAtEnd && open < 30 && scroll < 8 && press < 16 && atRest == 0;
        }

        // Whoever changes a stone tells the table, which draws itself anew. What the change itself costs is seen while
        // the table is closed.
        double RedrawStones(StoneManager owned)
        {
            double change = Change(owned);
            hub.OpenStoneUI();
            shown.Run();
            // What the open table adds: 0.9 ms open less 0.2 ms closed makes 0.7 ms for the
            // redraw. The table stays open afterwards.
            double redraw = Change(owned) - change;
            Console.WriteLine(
                JsonSerializer.Serialize(
                    new { redrawMilliseconds = Math.Round(redraw, 2), changeMilliseconds = Math.Round(change, 2) }
                )
            );
            return redraw;
        }

        // Returns the middle time of 200 changes to the first stone. As many before them, with
        // negative i, only warm up and are not kept.
        double Change(StoneManager owned)
        {
            const int Changes = 200;
            var milliseconds = new List<double>();
            for (int i = -Changes; i < Changes; i++)
            {
                double start = WorkTime.Milliseconds;
                owned.ToggleProtected(owned.Inventory[0]);
                if (i >= 0)
                    milliseconds.Add(WorkTime.Milliseconds - start);
                // Comes after the time has been read, so the step itself isn't counted.
                driver.Step();
            }
            // The middle is read by its position, which needs the list in order.
            milliseconds.Sort();
            return Kills.At(milliseconds, 0.5);
        }
    }

    /// <summary>Some of everything that an account can have.</summary>
    static int Own(GameDriver driver, SaveLoadDataManager save)
    {
        // Gives 7 of each item in the listed categories, then 7 of five currencies directly in the
        // server data. Equipment and other categories are passed over.
        var bag = new CollectionBag();
        foreach (Item item in driver.Find<DataManager>().ItemDB.All)
        {
            if (
                item.itemCategory
                is not (
                    ItemCategory.Consumable
                    or ItemCategory.Material
                    or ItemCategory.Currency
                    or ItemCategory.CharacterFragment
                    or ItemCategory.SystemItem
                )
            )
                continue;
            driver.Find<PersistentItemManager>().KeepExact(save, (ItemIDType)item.itemID, 7);
        }
        (
            save.Server.starGem,
            save.Server.crystalStones,
            save.Server.starSeed,
            save.Server.grindstone,
            save.Server.phantasmStone
        ) = (7, 7, 7, 7, 7);
        // Filled only once everything is owned. The count returned is that of the bag and not of
        // the loop above, so it matches what the bag holds.
        bag.Fill(0);
        return bag.Count;
    }
}
