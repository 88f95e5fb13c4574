using System.Numerics;
using Engine;

/// <summary>
/// Darkens everything around the room in a wide or square window. So much of it is seen there that players would look
/// for enemies in it.
/// </summary>
public sealed class DuskAround : Drawn
{
    /// <summary>The dark begins softly: each ring makes all that lies outside it a little darker.</summary>
    const int Rings = 6;
    const float From = 0.7f,
        RingWidth = 0.22f,
        Far = 60,
        RingAlpha = 0.15f;

    /// <summary>The room with its walls, around the place of the object.</summary>
    public Area room;

    public override void Draw(SpriteList into, in View view)
    {
        if (!RoomFraming.IsBroadIn(Game.Screens))
            return;
        for (int ring = 0; ring < Rings; ring++)
        {
            Vector2 away = new(From + ring * RingWidth),
                least = Object.Position + room.Least - away,
                most = Object.Position + room.Most + away;
            Add(into, view, new(least.X - Far, least.Y - Far), new(least.X, most.Y + Far));
            Add(into, view, new(most.X, least.Y - Far), new(most.X + Far, most.Y + Far));
            Add(into, view, new(least.X, most.Y), new(most.X, most.Y + Far));
            Add(into, view, new(least.X, least.Y - Far), new(most.X, least.Y));
        }
    }

    void Add(SpriteList into, in View view, Vector2 least, Vector2 most)
    {
        Vector2 middle = view.ToList((least + most) / 2),
            size = (most - least) * view.UnitsPerCell;
        into.Add(
            SpriteRecord.Upright(middle.X, middle.Y, size.X, size.Y) with
            {
                Kind = SpriteKind.Plain,
                Tint = tint.WithAlpha(RingAlpha).Packed,
            }
        );
    }
}
