using System.Numerics;
using System.Text.Json;
using Engine;

/// <summary>
/// Somebody taps, holds, filters and scrolls at random in the equipment screen, over a line that fails and is late. The
/// hero's stats must always be those of what is shown as worn, and no cell may show what belongs to another.
/// </summary>
static class BagTaps
{
    const int Pieces = 60;

    [Trial(
        "--bag-taps",
        "taps, holds, filters, scrolls and closes the equipment screen that often over a bad line, and compares "
            + "what is seen with what is worn"
    )]
    public static int Run(int taps = 100)
    {
        var server = new OwnServer();
        using GameDriver driver = GameDriver.Start("ground", server: server);
        var chance = new Random(taps);
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        Player hero = driver.Put<Player>("warrior", 4, 4);
        EquipmentManager equipment = driver.Find<EquipmentManager>();
        equipment.Initialize();
        driver.StepUntil(() => equipment.InitialEquipmentSyncTask.IsCompleted, maxSeconds: 20);
        driver.Ask(async _ =>
        {
            await server.MarkDeveloper(OutGame.Auth.AuthRuntimeContext.Instance.FirebaseUid);
            return true;
        });
        EquipmentItem[] all =
        [
            .. driver.Find<DataManager>().ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        driver.Ask(async _ =>
        {
            await equipment.AddEquipmentBatchAsync(
                Enumerable.Range(0, Pieces).Select(number => all[number * 7 % all.Length])
            );
            return true;
        });
        EquipUI screen = Popups.Get<EquipUI>();
        var wrong = new List<string>();
        (int worn, int opened, int protectedPieces) = (0, 0, 0);
        equipment.OnEquipmentChanged += () => worn++;
        for (int tap = 0; tap < taps && wrong.Count == 0; tap++)
        {
            if (chance.Next(40) == 0)
                (driver.Server.IsCut, driver.Server.IsRefusing, driver.Server.DelaySeconds) = (
                    chance.Next(4) == 0,
                    chance.Next(6) == 0,
                    chance.Next(3) == 0 ? chance.NextDouble() * 3 : 0
                );
            if (!screen.IsOpen)
            {
                driver.Find<PopupCanvasManager>().OpenEquipment();
                opened++;
                driver.Run(0.3f);
            }
            Do(chance.Next(100));
            Look($"tap {tap}");
        }
        (driver.Server.IsCut, driver.Server.IsRefusing, driver.Server.DelaySeconds) = (false, false, 0);
        // Until the server has heard of everything.
        driver.Ask(async _ =>
        {
            await EquipmentMutationRecovery.RecoverAsync(ItemMutationJournal.Capture());
            return true;
        });
        driver.Run(5);
        Look("the end");
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    taps,
                    opened,
                    changes = worn,
                    protectedPieces,
                    pieces = equipment.Inventory.Count + equipment.EquippedItems.Count,
                    errors = driver.Log.Errors.Count,
                    wrong,
                }
            )
        );
        foreach (string error in driver.Log.Errors.Take(3))
            Console.WriteLine(error);
        int errors = driver.Log.Errors.Count;
        driver.Log.Errors.Clear();
        return wrong.Count == 0 && errors == 0 && equipment.Inventory.Count + equipment.EquippedItems.Count == Pieces
            ? 0
            : 1;

        void Do(int what)
        {
            // Anything that can be pressed, wherever it lies.
            Vector2 place = new(chance.Next((int)CanvasFit.Width), chance.Next((int)CanvasFit.Height));
            if (what < 30)
                driver.Tap(place, 0.02f);
            else if (what < 50)
                Press(screen.equipButton);
            else if (what < 60)
                Press(screen.unequipButton);
            else if (what < 64)
            {
                if (screen.protectButton.CanBePressed)
                    protectedPieces++;
                Press(screen.protectButton);
            }
            else if (what < 68)
                driver.Tap(place, 0.6f);
            else if (what < 76)
                driver.Drag(new Vector2(540, 300), new Vector2(540, chance.Next(1900)), 0.05f);
            else if (what < 80)
                Press(screen.filters.typeFilter.types[chance.Next(4)]);
            else if (what < 84)
                Press(screen.filters.inventoryFilter.rarityButtons[chance.Next(6)]);
            else if (what < 86)
                Press(screen.filters.inventoryFilter.applyButton);
            else if (what < 88)
                driver.Press(Key.Escape, 0.02f);
            else
                driver.Run((float)chance.NextDouble() * 0.3f);
        }

        void Press(Button button)
        {
            if (button.CanBePressed)
                driver.Tap(driver.PlaceOf(button), 0.02f);
        }

        void Look(string when)
        {
            if (screen.IsActive)
            {
                foreach (
                    (EquipmentType type, EquipmentSlotUI slot) in (ReadOnlySpan<(EquipmentType, EquipmentSlotUI)>)
                        [
                            (EquipmentType.Earring, screen.earringSlot),
                            (EquipmentType.Necklace, screen.necklaceSlot),
                            (EquipmentType.Ring, screen.ringSlot),
                            (EquipmentType.Bracelet, screen.braceletSlot),
                        ]
                )
                    if (slot.Equipment != equipment.EquippedItems.GetValueOrDefault(type))
                        wrong.Add($"{when}: {type} shows {slot.Equipment?.Data.Name}");
                var cells = new List<EquipmentSlotUI>();
                screen.slotContainer.Object.GetAllInChildren(cells);
                foreach (EquipmentSlotUI cell in cells)
                    if (
                        cell.Equipment is { } piece
                        && (
                            !equipment.Inventory.Contains(piece)
                            || cell.iconImage.picture != piece.Data.itemIcon
                            || cell.protectObject.IsOn != piece.IsProtected
                            || cell.highlightObject.IsOn
                                != (screen.selectionPanel.IsActive && screen.selectionPanel.chosen.Equipment == piece)
                        )
                    )
                        wrong.Add(
                            $"{when}: a cell shows {piece.Data.Name} {piece.InstanceID}, protected "
                                + $"{cell.protectObject.IsOn}, chosen {cell.highlightObject.IsOn}"
                        );
                if (
                    cells
                        .Select(static cell => cell.Equipment)
                        .OfType<EquipmentInstance>()
                        .GroupBy(static piece => piece.InstanceID)
                        .Any(static alike => alike.Count() > 1)
                )
                    wrong.Add($"{when}: a piece is seen twice");
            }
            // As a hero who has just put these on.
            StatType[] stats =
            [
                StatType.Hp,
                StatType.Attack,
                StatType.CriticalRate,
                StatType.CriticalDamage,
                StatType.DefenceRate,
                StatType.AllDamage,
            ];
            float[] has = [.. stats.Select(hero.AttributeSystem.GetCalculateStat)];
            equipment.ApplyPermanentUpgradesTo(hero.AttributeSystem);
            float[] should = [.. stats.Select(hero.AttributeSystem.GetCalculateStat)];
            if (!has.SequenceEqual(should))
                wrong.Add($"{when}: the hero has {string.Join(' ', has)} and should have {string.Join(' ', should)}");
        }
    }
}
