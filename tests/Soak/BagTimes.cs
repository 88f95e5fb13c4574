using System.Text.Json;
using Engine;

/// <summary>The equipment screen with 300 pieces: the longest of its first steps and of a scroll from end to end, both with the picture, and what a second leaves behind.</summary>
static class BagTimes
{
    const int Owned = 300, Seconds = 5, ScrollSteps = 240;

    [Trial("--bag-times", "measures how long a bag with 300 pieces keeps the game waiting when it is opened and scrolled, and what it leaves behind at rest")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.Server.IsCut = true;
        driver.SignIn("soak");
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.Put<Player>("warrior", 4, 4);
        EquipmentItem[] all = [.. driver.Find<DataManager>().ItemDB!.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>()]; // It has woken up.
        driver.Find<EquipmentManager>().ApplyServerList([.. Enumerable.Range(0, Owned).Select(number => new EquipmentService.EquipmentEntryDto { InstanceId = $"{number}", ItemId = all[number * 7 % all.Length].itemID })]);
        var seen = new SpriteList();
        // He was at the gate before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        Play(Clock.StepsPerSecond);
        other.Close();
        Play(Clock.StepsPerSecond);

        double open = Play(Clock.StepsPerSecond, step => { if (step == 0) driver.Find<PopupCanvasManager>().OpenEquipment(); });
        Rows bag = Popups.Get<EquipUI>().slotContainer;
        ScrollView view = bag.Object.Get<ScrollView>()!; // A list has one.
        double scroll = Play(ScrollSteps, step => view.Part = new(0, (step + 1f) / ScrollSteps));
        bool isAtEnd = view.Part.Y >= 1;
        Play(Clock.StepsPerSecond * 5);
        long least = Enumerable.Range(0, Seconds).Min(_ =>
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            Play(Clock.StepsPerSecond);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        });
        Console.WriteLine(JsonSerializer.Serialize(new { pieces = Owned, openMilliseconds = Math.Round(open, 1), scrollMilliseconds = Math.Round(scroll, 1), bytesASecondAtRest = least }));
        return isAtEnd && open < 30 && scroll < 8 && least == 0 ? 0 : 1;

        double Play(int steps, Action<int>? before = null)
        {
            double longest = 0;
            for (int step = 0; step < steps; step++)
            {
                double start = WorkTime.Milliseconds;
                before?.Invoke(step);
                driver.Step();
                seen.Clear();
                driver.Game.Screens.Draw(seen);
                longest = Math.Max(longest, WorkTime.Milliseconds - start);
            }
            return longest;
        }
    }
}
