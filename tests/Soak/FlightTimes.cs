/*
 * Measures step times in one crowded room with different weapons in the air, and compares them
 * with the same room without weapons. Crowd builds the room; Fly keeps the air full during one
 * measurement and empties it afterwards, so that the next can follow in the same game. Their order
 * matters: the hero loses his attack collider after the first ones, and the walls around the foes
 * stay once they are put up. Only the mixed flights and the empty air decide the result; the rest
 * is reported.
 */
using System.Numerics;
using System.Text.Json;
using Engine;

/// <summary>
/// Two hundred weapons in the air among forty foes: what they add to a step, kind by kind and all together.
/// </summary>
static class FlightTimes
{
    const int Foes = 40,
        Flights = 200,
        Side = 13,
        WarmUpSeconds = 10;

    [Trial("--flights", "measures what two hundred weapons in the air add to a step among forty foes, kind by kind")]
    public static int Measure(int seconds)
    {
        // Sounds end only while somebody mixes them.
        var sound = new SoundMixer(isSilent: true);
        using GameDriver driver = Crowd(sound, out Player hero);
        AttackData[] weapons = Weapons(driver),
            hound = [driver.Content.Get<AttackData>("grid-hound")];
        foreach (AttackData weapon in weapons)
            hero.AttackSystem.RegisterAttack(AttackType.Event, weapon);
        StepTimes fight = Fly(driver, sound, hero, weapons, seconds, WarmUpSeconds);
        // Each kind gets all 200 places to itself, so the kinds can be compared at the same load.
        var kinds = weapons.ToDictionary(
            weapon => weapon.Name,
            weapon => Fly(driver, sound, hero, [weapon], seconds, WarmUpSeconds)
        );
        // A blow may leave garbage, a flight may not: from here on nothing strikes.
        hero.AttackSystem.attackCollider = null;
        // Weapons with these three modules are left out here, but they are part of fight and
        // kinds.
        StepTimes flights = Fly(
            driver,
            sound,
            hero,
            [
                .. weapons.Where(weapon =>
                    weapon.behaviorModule
                        is not (SunCloakBehaviorModule or SpiritProjectileBehaviorModule or MovingAttackBehaviorModule)
                ),
            ],
            seconds,
            WarmUpSeconds
        );
        StepTimes hounds = Fly(driver, sound, hero, hound, seconds, WarmUpSeconds);
        // Steps the sound just as Fly does, so that the weapons make the difference.
        StepTimes none = StepTimes.Measure(driver.Game, seconds, WarmUpSeconds, () => sound.Step(Clock.StepSeconds));
        // One wall of things around each foe: no hound finds a way to them.
        foreach (Enemy foe in GameManager.Instance.CurrentRoom.SpawnedEnemies)
            for (int side = 0; side < 4; side++)
                if (
                    Game.Of<GridRepository>()
                        .GetGridAt(
                            foe.ThisGrid.pos
                                + new Vector2Int(
                                    side == 0 ? 1
                                        : side == 1 ? -1
                                        : 0,
                                    side == 2 ? 1
                                        : side == 3 ? -1
                                        : 0
                                )
                        )
                        is { } cell
                    && !cell.HasMainObject()
                )
                    driver.Put(new GridFeature(), cell.x, cell.y);
        // Neighbour cells that are off the floor or taken were passed over: the foe at 0, 0 has
        // only two neighbours on the floor.
        StepTimes noWay = Fly(driver, sound, hero, hound, seconds, WarmUpSeconds);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    foes = Foes,
                    inTheAir = Flights,
                    added = flights.Median - none.Median,
                    none,
                    flights,
                    fight,
                    hounds,
                    houndsWithoutAWay = noWay,
                    kinds,
                }
            )
        );
        // Both must hold: no bytes, and at most 0.3 more in the median. Medians of 1.1 and 0.9
        // pass, 1.3 and 0.9 don't.
        return flights is { Bytes: 0 } && flights.Median - none.Median <= 0.3 ? 0 : 1;
    }

    /// <summary>Those that developers try in the playground.</summary>
    public static AttackData[] Weapons(GameDriver driver) =>
        driver.Content.Get<Template>("scene-weapons").Get<PlaygroundWeapons>().weapons;

    /// <summary>For each one that ends another sets out.</summary>
    static StepTimes Fly(
        GameDriver driver,
        SoundMixer sound,
        Player hero,
        AttackData[] weapons,
        int seconds,
        int warmUpSeconds
    )
    {
        var flying = new List<Ref<ModuleExecutor>>();
        AttackSystem attacks = hero.AttackSystem;
        IReadOnlyList<Enemy> foes = GameManager.Instance.CurrentRoom.SpawnedEnemies;
        attacks.OnModuleSpawned += Remember;
        int thrown = 0;
        StepTimes times = StepTimes.Measure(driver.Game, seconds, warmUpSeconds, () =>
        {
            sound.Step(Clock.StepSeconds);
            flying.RemoveAll(static one => one.Now is not { IsActive: true });
            // The count grows only through Remember, so CreateModuleExecutor has to raise
            // OnModuleSpawned before it returns, or the loop wouldn't end.
            for (; flying.Count < Flights; thrown++)
            {
                // 7 shares no factor with 40, so forty throws in a row reach each foe once: 0, 7,
                // 14, 21, 28, 35, 2 and so on. The room must hold foes, or the modulo throws.
                SceneObject target = foes[thrown * 7 % foes.Count].Object;
                attacks.CreateModuleExecutor(
                    weapons[thrown % weapons.Length],
                    hero,
                    target,
                    new(target.Position, 0),
                    new(thrown * 5 % Side, thrown * 3 % Side, 0)
                );
            }
        });
        // Comes before the weapons are put away: a spawn heard during the foreach would change the
        // list and make it throw. Left attached, it would also go on filling this list during the
        // next Fly.
        attacks.OnModuleSpawned -= Remember;
        foreach (Ref<ModuleExecutor> one in flying)
            one.Now?.DespawnWithoutEndEffects();
        return times;

        void Remember(AttackInstance _, ModuleExecutor one) => flying.Add(one);
    }

    /// <summary>They stand still, and nothing kills them or the hero.</summary>
    public static GameDriver Crowd(SoundMixer sound, out Player hero)
    {
        GameDriver driver = GameDriver.Start("ground", sound: sound).LayFloor(Side, Side);
        hero = driver.Put<Player>("warrior", 6, 6);
        RoomController room = new SceneObject("Room").Add<RoomController>();
        GameManager.Instance.CurrentRoom = room;
        // For i = 24 the place would be 6, 6, where the hero stands, so this foe goes to 6, 7.
        for (int i = 0; i < Foes; i++)
            Bring(driver, room, i % 7 * 2, i / 7 * 2 + (i % 7 * 2 == 6 && i / 7 == 3 ? 1 : 0)).SetAIEnabled(false);
        return driver;
    }

    public static Enemy Bring(GameDriver driver, RoomController room, int x, int y)
    {
        Enemy foe = driver.Put<Enemy>("ghoul", x, y);
        foe.AttributeSystem.SetBaseStat(StatType.Hp, 1_000_000);
        foe.AttributeSystem.ForceRecalculate();
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        return foe;
    }
}
