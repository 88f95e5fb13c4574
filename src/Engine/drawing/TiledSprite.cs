using System.Numerics;

namespace Engine;

/// <summary>Repeats a picture on each cell of an area around its middle.</summary>
public class TiledSprite : Sprite
{
    /// <summary>In cells.</summary>
    public Vector2 size = Vector2.One;

    public override void Draw(SpriteList into, in View view)
    {
        int columns = (int)MathF.Round(size.X),
            rows = (int)MathF.Round(size.Y);
        for (int x = 0; x < columns; x++)
        for (int y = 0; y < rows; y++)
        {
            Vector2 aside = new(x - (columns - 1) / 2f, y - (rows - 1) / 2f);
            if (Covers(Object.Position + aside))
                picture?.Draw(into, Look(view, aside));
        }
    }

    /// <param name="place">The middle of one of its cells.</param>
    protected virtual bool Covers(Vector2 place) => true;
}
