using System.Text.Json;
using Engine;

/// <summary>The shows after a summon: the longest step of a first opening, and what an open one leaves behind in a second.</summary>
static class DrawTimes
{
    const int Seconds = 5;

    [Trial("--draw-times", "measures how long the shows after a summon keep the game waiting when they are opened first, and what they leave behind at rest")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.Server.IsCut = true;
        driver.SignIn("soak");
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        ItemDatabase items = driver.Find<DataManager>().ItemDB!; // It has woken up.
        var seen = new SpriteList();
        // Others have been open before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        Play(Clock.StepsPerSecond);
        other.Close();
        Play(Clock.StepsPerSecond);

        List<EquipmentItem> pieces = [.. items.GetItemsByCategory(ItemCategory.Equipment).OfType<EquipmentItem>().Where(static piece => piece.tier == 0).Take(10)];
        List<GachaManager.GachaResult> fragments = [.. items.GetItemsByCategory(ItemCategory.CharacterFragment).Take(10).Select(static item => new GachaManager.GachaResult(item, 10, ItemRarity.Rare))];
        (double box, long boxRests) = Look(() => Popups.Get<EquipGachaResultPopup>().ShowResults(pieces), static () => Popups.Get<EquipGachaResultPopup>());
        (double heroes, long heroesRest) = Look(() => Popups.Get<GachaResultPopup>().ShowResults(fragments, showRetry: true), static () => Popups.Get<GachaResultPopup>());
        Console.WriteLine(JsonSerializer.Serialize(new { boxMilliseconds = Math.Round(box, 1), boxBytesASecond = boxRests, heroMilliseconds = Math.Round(heroes, 1), heroBytesASecond = heroesRest }));
        return Math.Max(box, heroes) < 30 && boxRests + heroesRest == 0 ? 0 : 1;

        (double, long) Look(Action open, Func<PopupUI> popup)
        {
            double longest = Play(Clock.StepsPerSecond, open);
            popup().GoBack();
            Play(Clock.StepsPerSecond * 5);
            long least = Enumerable.Range(0, Seconds).Min(_ =>
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                Play(Clock.StepsPerSecond);
                return GC.GetAllocatedBytesForCurrentThread() - before;
            });
            popup().GoBack();
            Play(Clock.StepsPerSecond);
            return (longest, least);
        }

        double Play(int steps, Action? first = null)
        {
            double longest = 0;
            for (int step = 0; step < steps; step++)
            {
                double start = WorkTime.Milliseconds;
                if (step == 0) first?.Invoke();
                driver.Step();
                seen.Clear();
                driver.Game.Screens.Draw(seen);
                longest = Math.Max(longest, WorkTime.Milliseconds - start);
            }
            return longest;
        }
    }
}
