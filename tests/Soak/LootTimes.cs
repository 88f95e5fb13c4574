/*
 * Measures steps in three states of one room: things lying still, coins waiting without a hero,
 * and coins bursting out towards him. The order matters, for the hero is put down only after the
 * first two, and the bursts flag is off while they are measured.
 */
using System.Numerics;
using System.Text.Json;
using Engine;

/// <summary>
/// Two hundred things lie in a room, then as many coins that wait for a hero; and again and again fifty coins burst out
/// at once and fly to him.
/// </summary>
static class LootTimes
{
    const int Lying = 200,
        Heap = 50,
        WarmUpSeconds = 5,
        Bursts = 40;

    [Trial("--loot", "measures what two hundred things on the ground cost, and fifty coins that burst out at once")]
    public static int Measure(int seconds)
    {
        using GameDriver driver = GameDriver.Start("ground").LayFloor(20, 20);
        (Game game, Item coin, bool bursts) = (driver.Game, driver.Content.Get<Item>("GoldCoin"), true);
        Item[] things =
        [
            .. driver
                .Content.All<Item>()
                .Where(item => !item.autoMagnetOnDrop && item.PoolPrefab is not null && item is not Bless),
        ];
        // Drops a heap every two seconds of game time while the flag is set.
        game.StepBegins += () =>
        {
            if (!bursts || game.Clock.Step % (2 * Clock.StepsPerSecond) != 0)
                return;
            for (int i = 0; i < Heap; i++)
                ItemEntity.Drop(coin, null, new Vector3(5, 5, 0) + LootSpread.Place(i, Heap), "", new Vector3(5, 5, 0));
        };
        // The very first ones of a game.
        StepTimes first = StepTimes.Measure(game, 2, warmUpSeconds: 0);
        bursts = false;
        StepTimes lying = Lie(things),
            waiting = Lie([coin]);
        driver.Put<Player>("warrior", 10, 10);
        bursts = true;
        // 40 bursts, one every two seconds, take 80 seconds.
        StepTimes burst = StepTimes.Measure(game, Bursts * 2, WarmUpSeconds);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    things = Lying,
                    heap = Heap,
                    lying,
                    waiting,
                    first,
                    burst,
                }
            )
        );
        // Things at rest may allocate nothing at all, and no step with bursts may reach 16.
        return lying.Bytes + waiting.Bytes == 0 && Math.Max(first.Most, burst.Most) < 16 ? 0 : 1;

        StepTimes Lie(Item[] items)
        {
            // Clears the earlier pile, so that exactly 200 things lie there.
            game.Pool.ReturnAllIn(game.Tree.Root);
            // Rows of 20, two apart: thing 45 lies at x 5, y 4.
            for (int i = 0; i < Lying; i++)
                ItemEntity.Drop(items[i % items.Length], null, new(i % 20, i / 20 * 2, 0), "");
            return StepTimes.Measure(game, seconds, WarmUpSeconds);
        }
    }
}
