using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>A hero with all blessings that build something up charges beside forty foes who stand still, again and again.</summary>
static class ChargeTimes
{
    const int Foes = 40, WarmUpSeconds = 20;
    const double SecondsOfCharge = 4, SecondsBetween = 1;

    /// <summary>What these let go of flies and burns on, and goes on leaving damage numbers.</summary>
    static readonly IReadOnlyList<string> _loud = ["poison-mist", "tomato-festival", "tentacle-transmutation", "mini-black-hole"];
    static readonly IReadOnlyList<string> _quiet =
    [
        "acceleration-coil", "boundary-fragment", "compressed-warhead", "bomb-maniac", "champion", "decimal-system", "demolition-expert", "expose-weakness", "last-judgment",
        "focused-scope", "fortress", "gas-mask", "glass-tome", "heavy-belt", "learning-device", "explorers-found", "legacy-of-harmony", "joker",
    ];

    public static int Measure(int seconds)
    {
        Console.WriteLine(JsonSerializer.Serialize(new { all = Measure(seconds, [.. _quiet, .. _loud]), quiet = Measure(seconds, _quiet), none = Measure(seconds, []) }));
        return 0;
    }

    static object Measure(int seconds, IReadOnlyList<string> names)
    {
        using GameDriver driver = GameDriver.Start("ground").LayFloor(13, 13);
        Player hero = driver.Put<Player>("warrior", 6, 6);
        hero.HealthSystem!.SetCheatImmortal(true); // Every hero has one.
        RoomController room = new SceneObject("Room").Add<RoomController>();
        GameManager.Instance!.CurrentRoom = room; // The ground has one.
        for (int i = 0, next = 0; i < Foes; next++)
        {
            Grid cell = driver[next % 13, next / 13 * 3 % 13];
            if (cell.HasMainObject()) continue;
            i++;
            Enemy foe = driver.Put<Enemy>("sparring-foe", cell.x, cell.y);
            foe.AttributeSystem!.SetBaseStat(StatType.Hp, 100_000_000); // Every enemy has one.
            foe.AttributeSystem.ForceRecalculate();
            room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        }
        foreach (string name in names) hero.currentPlayerBlesses!.AddBlessing(new(driver.Content.Get<Bless>(name), -1)); // As above.
        hero.currentPlayerBlesses!.ReapplyAllBuffs(); // As above.

        int told = 0;
        EventManager.Instance!.OnBlessingEffectActivated += _ => told++; // The ground has one.
        var all = new List<double>();
        var between = new List<long>();
        double change = 0;
        bool isHeld = false;
        for (int step = -WarmUpSeconds * Clock.StepsPerSecond; step < seconds * Clock.StepsPerSecond; step++)
        {
            if (driver.Game.Clock.RealTime >= change)
            {
                isHeld = !isHeld;
                change = driver.Game.Clock.RealTime + (isHeld ? SecondsOfCharge : SecondsBetween);
                if (isHeld) driver.KeyDown(Key.D);
                else driver.KeyUp(Key.D);
            }
            driver.Input.Begin((driver.Game.Clock.Step + 1) / (double)Clock.StepsPerSecond);
            int before = told;
            long allocated = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            driver.Game.Step();
            (double took, long left) = (Stopwatch.GetElapsedTime(start).TotalMilliseconds, GC.GetAllocatedBytesForCurrentThread() - allocated);
            if (step < 0 || !hero.IsChargingActiveSkill) continue;
            all.Add(took);
            if (told == before) between.Add(left);
        }
        all.Sort();
        between.Sort();
        return new
        {
            foes = Foes, steps = all.Count, median = Kills.At(all, 0.5), of99In100 = Kills.At(all, 0.99), most = all[^1], stacks = told,
            stepsBetweenStacks = between.Count, withGarbage = between.Count(bytes => bytes > 0), mostBytes = between[^1],
        };
    }
}
