using System.Numerics;
using Engine;

/// <summary>Traps that curses leave in a room.</summary>
static class CursedTraps
{
    /// <summary>Null when no trap can lie on that cell.</summary>
    public static Trap? Lay(Template template, Grid cell, RoomController? room)
    {
        if (room is null)
            return null;
        var place = new Vector2(cell.x, cell.y);
        SceneObject made = Pool.Get(template, place);
        made.SetParent(room.Object);
        made.Position = place;
        var trap = made.Need<Trap>();
        if (trap.Initialize(cell))
        {
            room.RegisterGridCover(trap);
            return trap;
        }
        Pool.Return(made);
        return null;
    }
}
