using Engine;

/// <summary>
/// Opens every screen as a player who owns a lot, and measures how long the game stops for the first opening, and how
/// much garbage each picture leaves once the screen rests. New screens are included automatically.
/// </summary>
static class ScreenTimes
{
    const int Owned = 300;
    const double MostMilliseconds = 30;
    const float SecondsToRest = 3;

    [Trial("--screens", "opens every screen, and checks that none stops the game or leaves garbage at rest")]
    public static int Measure()
    {
        List<string> screens = [.. EveryScreen.FindForPlayers()];
        // The game that players get is compiled before it starts. Here the first round of openings does that.
        Open(screens, restSeconds: 0);
        List<Opening> all = Open(screens, SecondsToRest),
            wrong = FindWrong(all);
        // A garbage collection during an opening takes longer than any screen, so slow screens get a second try.
        if (wrong.Count > 0)
            wrong = FindWrong(Open([.. wrong.Select(one => one.Screen)], SecondsToRest));
        Trials.Tell(
            new
            {
                screens = all.Count,
                slowest = all.OrderByDescending(one => one.Milliseconds).Take(5),
                wrong,
            }
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    static List<Opening> FindWrong(List<Opening> all) =>
        all.FindAll(one => one.Milliseconds >= MostMilliseconds || one.BytesAtRest > 0);

    static List<Opening> Open(List<string> screens, float restSeconds)
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.Put<Player>("warrior", 4, 4);
        Fill(driver);
        var shown = new ShownGame(driver);
        // Loads the letters and frames that all screens share.
        Popups.Open<SettingsPopupUI>();
        shown.Run();
        Popups.Get<SettingsPopupUI>().Close();
        shown.Run();
        return screens.ConvertAll(name =>
        {
            var canvas = new SceneObject("Canvas");
            canvas.Add(new Box { fill = new(0, 0, 0, 0) });
            canvas.Add(new Canvas());
            double longest = shown.Run(first: () =>
                driver.Content.Get<Template>(name).Copy(canvas).Get<PopupUI>()?.Open()
            );
            shown.Run(restSeconds);
            var opening = new Opening(name, longest, restSeconds > 0 ? shown.BytesOfAPicture() : 0);
            canvas.Destroy();
            shown.Run(0.1f);
            return opening;
        });
    }

    static void Fill(GameDriver driver)
    {
        EquipmentItem[] pieces =
        [
            .. driver.Find<DataManager>().ItemDB.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>(),
        ];
        driver
            .Find<EquipmentManager>()
            .ApplyServerList([
                .. Enumerable
                    .Range(0, Owned)
                    .Select(number => new EquipmentService.EquipmentEntryDto
                    {
                        InstanceId = $"{number}",
                        ItemId = pieces[number * 7 % pieces.Length].itemID,
                    }),
            ]);
        StoneManager stones = driver.Find<StoneManager>();
        stones.ApplyServerList(
            [
                .. Enumerable
                    .Range(0, Owned)
                    .Select(number => new StoneSaveData
                    {
                        instanceId = $"{number}",
                        itemId = StoneManager.StoneItemIdCommon + number % StoneSettings.RarityCount,
                        rarity = number % StoneSettings.RarityCount,
                        equipSlotIndex = -1,
                    }),
            ],
            save: true,
            markNewInventoryPin: true
        );
        PersistentItemManager bag = driver.Find<PersistentItemManager>();
        foreach (
            Item item in driver
                .Find<DataManager>()
                .ItemDB.All.Where(item => item.itemCategory is ItemCategory.Consumable or ItemCategory.Material)
        )
            bag.KeepExact(driver.Find<SaveLoadDataManager>(), (ItemIDType)item.itemID, 7);
    }

    sealed record Opening(string Screen, double Milliseconds, long BytesAtRest);
}
