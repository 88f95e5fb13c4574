/*
 * Measures steps in two parts on one small board: first a fight with enemies, arrows and, if
 * wanted, a striking hero with gains, then the calm after it. Measure builds the board, the room
 * and the arrow, and StepTimes drives the game both times. Enemies, hero and arrows are made so
 * that they outlast the fight, which keeps the load steady.
 */
using System.Numerics;
using System.Text.Json;
using Engine;

/// <summary>
/// Forty enemies of all kinds fight a hero that nothing hurts, between two hundred arrows that fly. Then they wait for
/// the next room.
/// </summary>
static class CrowdTimes
{
    const int Foes = 40,
        Arrows = 200,
        WarmUpSeconds = 10;

    /// <param name="hasGains">The hero has every gain of a karma card that lasts, and strikes.</param>
    [Trial(
        "--crowd",
        "measures what a step costs with forty enemies and two hundred arrows, and once they are calm; with gains "
            + "the hero has all that karma cards give"
    )]
    public static int Measure(int seconds, bool gains = false)
    {
        using GameDriver driver = GameDriver.Start("ground").LayFloor(13, 13);
        Player hero = driver.Put<Player>("warrior", 6, 6);
        hero.HealthSystem.SetCheatImmortal(true);
        RoomController room = new SceneObject("Room").Add<RoomController>();
        GameManager.Instance.CurrentRoom = room;
        Template[] kinds =
        [
            .. driver
                .Content.All<EnemyData>()
                .Where(kind => kind.bossBattleSettings is null)
                .Select(kind => kind.prefab),
        ];
        // Fills every third row first: next = 0 to 12 is row 0, 13 to 25 row 3, 26 to 38 row 6.
        // Only a placed enemy raises i, so a taken cell costs no enemy.
        for (int i = 0, next = 0; i < Foes; next++)
        {
            Grid cell = driver[next % 13, next / 13 * 3 % 13];
            if (cell.HasMainObject())
                continue;
            Enemy foe = driver.Put<Enemy>(kinds[i++ % kinds.Length].Name, cell.x, cell.y);
            // Enough life that no enemy dies and lightens the load.
            foe.AttributeSystem.SetBaseStat(StatType.Hp, 1_000_000);
            foe.AttributeSystem.ForceRecalculate();
            room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        }
        // Each arrow lasts 100 steps, and two start per step, which keeps 200 in flight. They
        // pierce and do no damage, so hits don't thin them out.
        AttackData arrow = new()
        {
            damageRate = 0,
            behaviorModule = new ProjectileBehaviorModule { isPierce = true },
            behaviorDuration = Arrows / 2f / Clock.StepsPerSecond,
            behaviorSpeed = 6,
            visualData = driver.Content.Get<AttackData>("arrow").visualData,
        };
        if (gains)
            foreach (
                KarmaPositiveEffect gain in driver
                    .Content.All<KarmaPositiveEffect>()
                    .Where(gain => gain.ReapplyOnRespawn)
            )
                gain.Copy().Reapply(hero); // Taken anew, one opens the board, and play stands still.
        int shots = 0;
        StepTimes fight = StepTimes.Measure(driver.Game, seconds, WarmUpSeconds, () =>
        {
            // shots grows by two per call, so with an even StepsPerSecond he strikes twice a
            // second.
            if (gains && shots % Clock.StepsPerSecond == 0)
                hero.AttackSystem.GenerateAttack(hero.normalAttack, hero);
            for (int i = 0; i < 2; i++, shots++)
            {
                // Spreads the arrows: shots 0, 1, 2 and 3 start in rows 0, 5, 10 and 2.
                var place = new Vector3(shots % 12, shots * 5 % 13, 0);
                hero.AttackSystem.CreateModuleExecutor(arrow, null, null, place + Vector3.UnitX, place);
            }
        });
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Entry);
        StepTimes calm = StepTimes.Measure(driver.Game, seconds, WarmUpSeconds);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    foes = Foes,
                    arrows = Arrows,
                    fight,
                    calm,
                }
            )
        );
        // Only the calm part can fail the trial, by any Bytes it counts; the fight is just
        // reported.
        return calm.Bytes == 0 ? 0 : 1;
    }
}
