using System.Text.Json;
using Engine;
using OutGame.Backend;

/// <summary>What Zeriz's shop costs: the longest step of its first opening and of each page, with the picture, and what a picture leaves behind while no second changes.</summary>
static class ShopTimes
{
    const int Pictures = 600, StepsOfPicture = 2;

    [Trial("--shop-times", "measures how long the shop keeps the game waiting when it and its pages are first opened, and what it leaves behind while it is open")]
    public static int Measure()
    {
        using GameDriver driver = ExchangeMoney.Start(100);
        driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        Task read = driver.Find<ShopManager>().Initialize();
        driver.StepUntil(() => read.IsCompleted, 10);
        var seen = new SpriteList();
        // He was at the gate before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        Rest(1);
        other.Close();
        Rest(1);
        double opening = Longest(static () => PopupCanvasManager.Instance?.OpenShop());
        ShopUI shop = Popups.Get<ShopUI>();
        var pages = new Dictionary<ShopTab, double>();
        var atRest = new Dictionary<ShopTab, long> { [ShopTab.Summon] = Left() };
        foreach (Button page in (Button[])[shop.membershipTabButton, shop.packageTabButton, shop.currencyTabButton])
        {
            double longest = Longest(page.Press);
            (pages[shop.CurrentTab], atRest[shop.CurrentTab]) = (longest, Left());
        }
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = opening, pageMilliseconds = pages, bytesOfAPictureAtRest = atRest }));
        return opening < 30 && pages.Values.Max() < 30 && atRest.Values.Max() == 0 ? 0 : 1;

        // Most pictures show the same second as the one before.
        long Left()
        {
            Rest(5);
            var bytes = new long[Pictures];
            for (int i = 0; i < Pictures; i++)
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                for (int step = 0; step < StepsOfPicture; step++) driver.Step();
                Draw();
                bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
            }
            Array.Sort(bytes);
            // Three times a second something is looked at.
            return bytes[Pictures * 9 / 10];
        }

        double Longest(Action open)
        {
            double longest = 0;
            for (int step = 0; step < Clock.StepsPerSecond; step++)
            {
                double start = WorkTime.Milliseconds;
                if (step == 0) open();
                driver.Step();
                Draw();
                longest = Math.Max(longest, WorkTime.Milliseconds - start);
            }
            return Math.Round(longest, 1);
        }

        void Rest(int seconds)
        {
            for (int step = 0; step < seconds * Clock.StepsPerSecond; step++)
            {
                driver.Step();
                if (step % StepsOfPicture == 0) Draw();
            }
        }

        void Draw()
        {
            seen.Clear();
            driver.Game.Screens.Draw(seen);
        }
    }
}
