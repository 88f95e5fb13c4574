using System.Text.Json;
using Engine;

/// <summary>What it costs to give a hero anew all that he wears, and what wearing it leaves behind in a calm room.</summary>
static class EquipmentTimes
{
    const int Owned = 300, Refreshes = 2000;

    [Trial("--equipment-times", "measures what wearing the best equipment costs")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.Put<Player>("warrior", 4, 4);
        EquipmentManager equipment = driver.Find<EquipmentManager>();
        StepTimes bare = StepTimes.Measure(driver.Game, seconds: 10, warmUpSeconds: 15);
        EquipmentItem[] all = [.. driver.Find<DataManager>().ItemDB!.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>()]; // It has woken up.
        List<EquipmentService.EquipmentEntryDto> pieces = [.. Enumerable.Range(0, Owned).Select(number => new EquipmentService.EquipmentEntryDto
        {
            // The rarest come first, one for each slot and line.
            InstanceId = $"{number}", ItemId = all[^(1 + number % all.Length)].itemID, EquippedSlot = number % all.Length % 7 == 0 ? "Ring" : "",
        })];
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>()) equipment.ApplyOptimisticSlotLevel(slot, 100);
        equipment.ApplyServerList(pieces);

        var milliseconds = new List<double>();
        for (int refresh = -Refreshes; refresh < Refreshes; refresh++)
        {
            double start = WorkTime.Milliseconds;
            equipment.RefreshActivePlayerEquipmentEffects();
            if (refresh >= 0) milliseconds.Add(WorkTime.Milliseconds - start);
        }
        milliseconds.Sort();
        StepTimes calm = StepTimes.Measure(driver.Game, seconds: 10, warmUpSeconds: 15);
        Console.WriteLine(JsonSerializer.Serialize(new
        {
            worn = equipment.EquippedItems.Count, refreshMilliseconds = new { median = At(0.5), of99In100 = At(0.99) }, garbageInSteps = new { bare = bare.WithGarbage, worn = calm.WithGarbage },
        }));
        return equipment.EquippedItems.Count == 4 && At(0.99) < 0.2 && calm.WithGarbage <= bare.WithGarbage ? 0 : 1;

        double At(double part) => Math.Round(milliseconds[(int)(part * (milliseconds.Count - 1))], 4);
    }
}
