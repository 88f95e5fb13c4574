/*
 * Fills an account's bag with stones, up to the room that StoneBag allows, and applies that same
 * list two thousand times while timing each call. Steps with garbage are measured in the room
 * before the first list and again after the last, so both can be printed side by side. The times
 * and the second garbage count decide the result; saved data goes to a temporary folder that is
 * deleted at the end.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// What a list of all stones costs that an account can have, and what three of the best leave behind in a calm room.
/// </summary>
static class StoneTimes
{
    const int Lists = 1000;

    /// <summary>Of 1200: now and then something else of the game needs memory, with stones or without.</summary>
    const int MostWithGarbage = 12;

    [Trial("--stone-times", "measures what a full bag of stones costs")]
    public static int Measure()
    {
        // The save goes to a folder of its own, so a run neither reads nor changes another one's
        // save.
        string folder = Directory.CreateTempSubdirectory("soak-stones-").FullName;
        using GameDriver driver = GameDriver.Start("ground", files: new FolderFiles(folder));
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.SignIn();
        driver.Put<Player>("warrior", 4, 4);
        StoneManager stones = driver.Find<StoneManager>();
        StepTimes bare = StepTimes.Measure(driver.Game, seconds: 10, warmUpSeconds: 15);
        int owned = driver.Content.Get<StoneBag>(StoneBag.ResourceName).room;
        StoneSettings tables = stones.Settings;
        // The first EquipSlotCount stones are worn, each in the slot of its own number, and the
        // others have slot -1. Seeding by number gives each stone the same options in every run.
        List<StoneSaveData> told =
        [
            .. Enumerable
                .Range(0, owned)
                .Select(number => new StoneSaveData
                {
                    instanceId = $"{number}",
                    itemId = 5006,
                    rarity = 5,
                    equipSlotIndex = number < StoneManager.EquipSlotCount ? number : -1,
                    isEquipped = number < StoneManager.EquipSlotCount,
                    subOptions = tables
                        .SubOptionPool.RollSubOptions(5, ItemRarity.Mythic, tables, new SeededChance(number))
                        .ConvertAll(StoneSubOptionSave.FromRuntime),
                }),
        ];

        var milliseconds = new List<double>();
        // Numbers below zero are for warming up: -1000 to -1 are applied but not timed, 0 to 999
        // give the thousand values.
        for (int list = -Lists; list < Lists; list++)
        {
            double start = WorkTime.Milliseconds;
            stones.ApplyServerList(told, save: true, markNewInventoryPin: true);
            if (list >= 0)
                milliseconds.Add(WorkTime.Milliseconds - start);
            // The step comes after the time is taken, so its own work is not counted.
            driver.Step();
        }
        milliseconds.Sort();
        driver.Run(60);
        StepTimes calm = StepTimes.Measure(driver.Game, seconds: 10, warmUpSeconds: 15);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    owned = stones.Inventory.Count + stones.EquippedSlots.Count,
                    listMilliseconds = new
                    {
                        median = Kills.At(milliseconds, 0.5),
                        of99In100 = Kills.At(milliseconds, 0.99),
                    },
                    garbageInSteps = new { bare = bare.WithGarbage, set = calm.WithGarbage },
                }
            )
        );
        // Saving must be over before its folder is deleted.
        driver.FinishSaving();
        Directory.Delete(folder, recursive: true);
        return Kills.At(milliseconds, 0.99) < 2 && calm.WithGarbage <= MostWithGarbage ? 0 : 1;
    }
}
