/*
 * Measures a hero in worn equipment while the line is cut and the game's files lie in a temporary
 * folder. It first takes the garbage of a calm room without equipment, then hands the
 * EquipmentManager a made-up list of pieces and high slot levels, times the refreshing of the
 * effects and the putting on, and at last measures the calm room again.
 */
using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>
/// What it costs to give a hero anew all that he wears, and what wearing it leaves behind in a calm room. And how long
/// it takes to put something on, which must be on the disk first.
/// </summary>
static class EquipmentTimes
{
    const int Owned = 300,
        Refreshes = 2000,
        Worn = 50;

    [Trial("--equipment-times", "measures what wearing the best equipment costs")]
    public static int Measure()
    {
        string folder = Directory.CreateTempSubdirectory("soak-equipment-").FullName;
        using GameDriver driver = GameDriver.Start("ground", files: new FolderFiles(folder));
        driver.Server.IsCut = true;
        driver.SignIn("soak");
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.Put<Player>("warrior", 4, 4);
        EquipmentManager equipment = driver.Find<EquipmentManager>();
        // Has to come before anything is worn, as the later measure is held against it.
        StepTimes bare = StepTimes.Measure(driver.Game, seconds: 10, warmUpSeconds: 15);
        EquipmentItem[] all =
        [
            .. driver.Find<DataManager>().ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        List<EquipmentService.EquipmentEntryDto> pieces =
        [
            .. Enumerable
                .Range(0, Owned)
                .Select(number => new EquipmentService.EquipmentEntryDto
                {
                    // The rarest come first, one for each slot and line.
                    InstanceId = $"{number}",
                    ItemId = all[^(1 + number % all.Length)].itemID,
                    EquippedSlot = number % all.Length % 7 == 0 ? "Ring" : "",
                }),
        ];
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>())
            equipment.ApplyOptimisticSlotLevel(slot, 100);
        equipment.ApplyServerList(pieces);

        var milliseconds = new List<double>();
        // The 2000 rounds from -2000 to -1 only warm up and aren't kept; the 2000 from 0 on are.
        for (int refresh = -Refreshes; refresh < Refreshes; refresh++)
        {
            double start = WorkTime.Milliseconds;
            equipment.RefreshActivePlayerEquipmentEffects();
            if (refresh >= 0)
                milliseconds.Add(WorkTime.Milliseconds - start);
        }
        milliseconds.Sort();
        var wearing = new List<double>();
        for (int worn = 0; worn < Worn; worn++)
        {
            long start = Stopwatch.GetTimestamp();
            equipment.Equip(equipment.Inventory[0]);
            wearing.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        wearing.Sort();
        driver.Run(60);
        StepTimes calm = StepTimes.Measure(driver.Game, seconds: 10, warmUpSeconds: 15);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    worn = equipment.EquippedItems.Count,
                    refreshMilliseconds = new { median = At(0.5), of99In100 = At(0.99) },
                    wearMilliseconds = new { median = Kills.At(wearing, 0.5), most = Kills.At(wearing, 1) },
                    garbageInSteps = new { bare = bare.WithGarbage, worn = calm.WithGarbage },
                }
            )
        );
        Directory.Delete(folder, recursive: true);
        // Four pieces must be worn, 99 in 100 refreshes must stay under 0.2 ms, and wearing may
        // leave garbage in no more steps than the bare room did. The times for putting something
        // on are only reported.
        return equipment.EquippedItems.Count == 4 && At(0.99) < 0.2 && calm.WithGarbage <= bare.WithGarbage ? 0 : 1;

        // Needs the sorted list. Of 2000 values, 0.99 gives index 1979, as 0.99 * 1999 = 1979.01
        // is cut down.
        double At(double part) => Math.Round(milliseconds[(int)(part * (milliseconds.Count - 1))], 4);
    }
}
