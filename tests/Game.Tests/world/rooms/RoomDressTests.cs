/*
 * Dresses one room by hand and checks what the dressing adds. The driver lays a run of one room, a
 * copy of the plain room gets a plan of its own, and the controller then goes through Initialize,
 * GenerateRoomContents and ActivateRoom in that order.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class RoomDressTests
{
    /// <summary>The elevator lies in a niche, as the way out does. A spike is in the way to the door.</summary>
    [Fact]
    public void No_door_gives_away_an_elevator_and_the_emblem_lies_on_bare_floor()
    {
        using GameDriver driver = GameDriver.Start();
        driver.Find<StageManager>().LayRun(new StageData(1, [RoomType.CombatWithSecret], 1));
        SceneObject body = driver.Content.Get<Template>("plain-room").Copy(null, default);
        body.Add(
            new RoomPlan
            {
                legend = driver.Content.Get<RoomLegend>("common"),
                floor = """
                #G#X###
                #w#...#
                #.....#
                #.....#
                #..^..#
                #.....#
                #.....#
                #.....#
                #######
                """,
            }
        );
        RoomController room = body.Need<RoomController>();
        room.visualOverrideStageType = StageType.Sewer;
        Room data = driver.Find<StageManager>().GetRoom(0);
        body.Position = new(data.gridPosition.x, data.gridPosition.y);
        room.Initialize(data);
        room.GenerateRoomContents();
        room.ActivateRoom();
        var doors = new List<RoomDoor>();
        body.GetAllInChildren(doors);
        // The top row has two openings, G at (1, 8) and X at (3, 8), so a second door would mark
        // the elevator.
        Assert.Single(doors);
        // Rows count from the bottom.
        Assert.Equal(new Vector2(3, 2), body.FindBelow("SunStone").Position - body.Position);
    }
}
