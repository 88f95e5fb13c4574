/*
 * Checks that a mouse click one row short of an open exit still takes the hero onto the exit's own
 * cell.
 */
using Engine;
using Xunit;

public sealed class ClickedGateTests
{
    /// <summary>Otherwise he would stop before it.</summary>
    [Fact]
    public void A_click_into_the_light_of_the_open_gate_leads_out()
    {
        using var room = new RunRoom(type: RoomType.Combat);
        room.Driver.Open<FixedCanvasManager>();
        Portal gate = room.Place<Portal>("exit", 4, 6);
        room.Enter();
        room.Driver.Run(2);
        // The gate stands in row 6, so this hits the floor before it.
        room.Driver.Tap(room.Driver.Game.Drawing.Camera.ToCanvas(new(4, 5)), finger: InputEvent.Mouse);
        room.Driver.StepUntil(() => room.Hero.ThisGrid == gate.ThisGrid, 3);
    }
}
