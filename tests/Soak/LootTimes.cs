using System.Diagnostics;
using System.Numerics;
using System.Text.Json;
using Engine;

/// <summary>Two hundred things lie in a room, then as many coins that wait for a hero; and again and again fifty coins burst out at once and fly to him.</summary>
static class LootTimes
{
    const int Lying = 200, Heap = 50, WarmUpSeconds = 5, Bursts = 40;

    public static int Measure(int seconds)
    {
        using GameDriver driver = GameDriver.Start("ground").LayFloor(20, 20);
        Item[] things = [.. driver.Content.All<Item>().Where(item => !item.autoMagnetOnDrop && item.PoolPrefab is not null && item is not Bless)];
        Item coin = driver.Content.Get<Item>("GoldCoin");
        Times empty = Play(seconds, _ => { });
        // The very first ones of a game.
        Times first = Play(2, Burst, warmUpSeconds: 0);
        driver.Game.Pool.ReturnAllIn(driver.Game.Tree.Root);
        for (int i = 0; i < Lying; i++) Drop(things[i % things.Length], i);
        Times lying = Play(seconds, _ => { });
        driver.Game.Pool.ReturnAllIn(driver.Game.Tree.Root);
        for (int i = 0; i < Lying; i++) Drop(coin, i);
        Times waiting = Play(seconds, _ => { });
        driver.Put<Player>("warrior", 10, 10);
        Times burst = Play(Bursts * 2, Burst);
        Console.WriteLine(JsonSerializer.Serialize(new { things = Lying, heap = Heap, empty, lying, waiting, first, burst }));
        return lying.Bytes + waiting.Bytes == 0 && Math.Max(first.Most, burst.Most) < 16 ? 0 : 1;

        void Drop(Item item, int number) => ItemEntity.Drop(item, null, new(number % 20, number / 20 * 2, 0), "");

        void Burst(int step)
        {
            if (step % (2 * Clock.StepsPerSecond) != 0) return;
            for (int i = 0; i < Heap; i++) ItemEntity.Drop(coin, null, new Vector3(5, 5, 0) + LootSpread.Place(i, Heap), "", new Vector3(5, 5, 0));
        }

        Times Play(int length, Action<int> each, int warmUpSeconds = WarmUpSeconds)
        {
            var milliseconds = new List<double>();
            long bytes = 0;
            for (int step = -warmUpSeconds * Clock.StepsPerSecond; step < length * Clock.StepsPerSecond; step++)
            {
                long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
                each(step);
                driver.Game.Step();
                (double took, long left) = (Stopwatch.GetElapsedTime(start).TotalMilliseconds, GC.GetAllocatedBytesForCurrentThread() - before);
                if (step < 0) continue;
                milliseconds.Add(took);
                bytes += left;
            }
            milliseconds.Sort();
            return new(Kills.At(milliseconds, 0.5), Kills.At(milliseconds, 0.99), Kills.At(milliseconds, 1), bytes / milliseconds.Count, milliseconds.Average());
        }
    }

    sealed record Times(double Median, double Of99In100, double Most, long Bytes, double Mean);
}
