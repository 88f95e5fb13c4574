/*
 * Kills the foes of the current room, then checks that one click walks the hero to a distant cell
 * and a second, above the gate's own position, brings him into another room.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>In a run, on a floor where no foe is left.</summary>
public sealed class CalmWalkTests
{
    [Fact]
    public void One_click_leads_all_the_way_and_one_on_the_arch_through_the_gate()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { CurrentRoomPhase: not GameManager.RoomPhase.None }, 5);
        driver.Run(2);
        RoomController room = GameManager.Instance.CurrentRoom;
        // Loops over a copy, so a death that changes the list can't break the loop.
        foreach (Enemy foe in room.SpawnedEnemies.ToArray())
            foe.HealthSystem.ForceKill();
        driver.Run(4);
        Player hero = GameManager.Instance.ActivePlayer;
        GridRepository cells = GridRepository.Instance;
        Grid goal = FreeCells.Around(hero.ThisGrid, 60).MaxBy(cell => cells.GetManhattanDistance(cell, hero.ThisGrid));
        // A goal nearer than five cells would hardly show that one click is enough for many steps.
        Assert.InRange(cells.GetManhattanDistance(goal, hero.ThisGrid), 5, 20);
        Click(new(goal.x, goal.y));
        driver.StepUntil(() => hero.ThisGrid == goal, 5);

        Portal gate = room.portals.First(found => found.Type == PortalType.ToNextFloor);
        Click(gate.Object.Position + new Vector2(0, 1.3f));
        driver.StepUntil(() => GameManager.Instance.CurrentRoom != room, 15);

        void Click(Vector2 at)
        {
            // Worked out at each click, so it still fits if the view has moved since the last.
            Vector2 place = driver.Game.Drawing.Camera.ToCanvas(at);
            driver.Touch(InputEvent.Mouse, place);
            driver.Run(0.05f);
            driver.Lift(InputEvent.Mouse, place);
        }
    }
}
