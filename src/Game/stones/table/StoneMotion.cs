using Engine;

/// <summary>Lets stones fly from the hand into a socket, and from there back to the tray.</summary>
sealed class StoneMotion(StoneUI table, StoneTray tray)
{
    const float FlightSeconds = 0.2f;

    public void PutIn(StoneInstance stone, StoneInventorySlotUI socket)
    {
        table.coming.Fly(stone.Data.itemIcon, AreaOf(table.inHand.chosen), AreaOf(socket), FlightSeconds);
        socket.Land(FlightSeconds);
    }

    public void TakeOut(StoneInstance stone, StoneInventorySlotUI socket) =>
        table.going.Fly(stone.Data.itemIcon, AreaOf(socket), AreaOfReturned(stone), FlightSeconds);

    static Area AreaOf(Component part)
    {
        Box box = part.Object.Need<Box>();
        box.LayoutNow();
        return box.AreaOnCanvas;
    }

    /// <summary>The stone's new cell, or the top of the tray when that cell isn't in sight.</summary>
    Area AreaOfReturned(StoneInstance stone)
    {
        Area all = AreaOf(table.slotContainer);
        return tray.CellOf(stone) is { } cell && AreaOf(cell) is var place && all.Contains(place.Middle)
            ? place
            : new(new(all.Middle.X, all.Most.Y), default);
    }
}
