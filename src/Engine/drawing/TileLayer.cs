using System.Numerics;

namespace Engine;

/// <summary>A floor or a wall made of many pictures on cells. Only those that the camera sees are drawn.</summary>
public sealed class TileLayer : Drawn
{
    /// <summary>How much the light map darkens it.</summary>
    public float lit = 1;

    readonly Dictionary<(int X, int Y), (Picture Picture, Color Tint, bool Mirror)> _tiles = [];

    /// <summary>
    /// The lower left corner of the picture lies on that of the cell; a wall may be higher than its cell.
    /// </summary>
    public void Set(int x, int y, Picture picture, Color? tileTint = null, bool mirror = false) =>
        _tiles[(x, y)] = (picture, tileTint ?? Color.White, mirror);

    public void Clear() => _tiles.Clear();

    public override void Draw(SpriteList into, in View view)
    {
        Vector2 origin = Object.Position;
        float scale = view.UnitsPerCell / Picture.UnitsPerCell;
        // High pictures reach into the rows above them.
        Vector2 reach = view.Reach / view.UnitsPerCell + new Vector2(2, 3);
        foreach (((int x, int y), (Picture picture, Color own, bool mirror)) in _tiles)
        {
            Vector2 away = origin + new Vector2(x, y) - view.Middle;
            if (Math.Abs(away.X) > reach.X || Math.Abs(away.Y) > reach.Y)
                continue;
            Vector2 corner = view.ToList(origin + new Vector2(x + (mirror ? 0.5f : -0.5f), y - 0.5f));
            float left = picture.Box.Left * scale;
            picture.Draw(
                into,
                new Look
                {
                    Place = new(
                        mirror ? -scale : scale,
                        0,
                        0,
                        scale,
                        corner.X + (mirror ? left : -left),
                        corner.Y - (picture.Box.Top + picture.Height) * scale
                    ),
                    Tint = own * tint,
                    Lit = lit,
                }
            );
        }
    }
}
