/*
 * Two walks by mouse on the "stage" scene, each with its own driver: one with a distant foe left
 * alive, one after the room is cleared. The tests kill foes directly and only then use the mouse,
 * so that no foe nearby can change what a click means. Cells become canvas places through the
 * camera, and the waits with a time limit check that the hero arrives.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>In a run, on a floor where no foe is near.</summary>
public sealed class CalmWalkTests
{
    [Fact]
    public void While_a_foe_is_far_away_a_click_leads_all_the_way_but_a_press_that_is_held_charges()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.WaitForRoom();
        driver.Run(2);
        Player hero = GameManager.Instance.ActivePlayer;
        GridRepository cells = GridRepository.Instance;
        // Sorted from near to far, so that the loop below spares only the last one, the farthest.
        Enemy[] foes =
        [
            .. GameManager.Instance.CurrentRoom.SpawnedEnemies.OrderBy(foe =>
                cells.GetManhattanDistance(foe.ThisGrid, hero.ThisGrid)
            ),
        ];
        foreach (Enemy foe in foes[..^1])
            foe.HealthSystem.ForceKill();
        driver.Run(1);
        // The premise of the test: the foe that is left must be at least 6 cells away.
        Assert.InRange(cells.GetManhattanDistance(foes[^1].ThisGrid, hero.ThisGrid), 6, 100);
        Grid goal = FreeCells
            .Around(hero.ThisGrid, 20)
            .First(cell => cells.GetManhattanDistance(cell, hero.ThisGrid) == 2);
        Vector2 place = driver.Game.Drawing.Camera.ToCanvas(new(goal.x, goal.y));
        driver.Touch(InputEvent.Mouse, place);
        driver.Run(0.6f);
        Assert.Equal(CharacterState.Casting, hero.CurrentState);
        driver.Lift(InputEvent.Mouse, place);
        driver.Run(1);
        // The same place as the press of 0.6 seconds, so only the duration tells a walk from a
        // charge.
        driver.Tap(place, finger: InputEvent.Mouse);
        driver.StepUntil(() => hero.ThisGrid == goal, 2);
    }

    [Fact]
    public void One_click_leads_all_the_way_and_one_on_the_arch_through_the_gate()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.WaitForRoom();
        driver.Run(2);
        RoomController room = GameManager.Instance.CurrentRoom;
        // A copy, so that the loop doesn't depend on the room's own collection while foes die.
        foreach (Enemy foe in room.SpawnedEnemies.ToArray())
            foe.HealthSystem.ForceKill();
        driver.Run(4);
        Player hero = GameManager.Instance.ActivePlayer;
        GridRepository cells = GridRepository.Instance;
        Grid goal = FreeCells.Around(hero.ThisGrid, 60).MaxBy(cell => cells.GetManhattanDistance(cell, hero.ThisGrid));
        Assert.InRange(cells.GetManhattanDistance(goal, hero.ThisGrid), 5, 20);
        Click(new(goal.x, goal.y));
        driver.StepUntil(() => hero.ThisGrid == goal, 5);

        Portal gate = room.portals.First(found => found.Type == PortalType.ToNextFloor);
        Vector2 arch = gate.Object.Position + new Vector2(0.8f, 1.3f);
        Click(arch);
        // The gate may first name an altar that still waits.
        driver.Run(4);
        // Clicks again only if he is still in the old room, since afterwards the arch's position
        // would mean some place in the next one.
        if (GameManager.Instance.CurrentRoom == room)
            Click(arch);
        driver.StepUntil(() => GameManager.Instance.CurrentRoom != room, 15);

        // Converts at the moment of each click, because the camera may have moved since the last
        // one.
        void Click(Vector2 at) => driver.Tap(driver.Game.Drawing.Camera.ToCanvas(at), finger: InputEvent.Mouse);
    }
}
