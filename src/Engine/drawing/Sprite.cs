using System.Numerics;

namespace Engine;

/// <summary>
/// A picture in the world. Its origin lies at the place of the object, and a cell shows 128 of its units.
/// </summary>
public class Sprite : Drawn
{
    public Picture? picture;

    /// <summary>
    /// Chosen once by a designer. It lies over <see cref="Drawn.tint"/>, which the game changes from moment to moment.
    /// </summary>
    public Color dye = Color.White;

    /// <summary>Turned left to right. Figures are drawn looking left.</summary>
    public bool mirror;

    /// <summary>
    /// The middle of the picture lies at the place of the object, and not its origin. Icons have their origin in a
    /// corner.
    /// </summary>
    public bool centred;
    public float flash,
        grey,
        dissolve;
    public Color flashColor = Color.White;

    /// <summary>How much the light map darkens it: 1 for floors and walls, a fifth for things.</summary>
    public float lit = 0.2f;

    /// <summary>In canvas units; 0 for none.</summary>
    public float outlineWidth;
    public Color outlineColor = Color.White;

    /// <summary>What the drawing covers in the world.</summary>
    public Area Bounds
    {
        get
        {
            if (picture is null)
                return new Area(Object.Position, Vector2.Zero);
            Matrix3x2 place = ToObject * Object.ToWorld;
            PictureBox box = picture.Box;
            Vector2 least = new(float.MaxValue),
                most = new(float.MinValue);
            for (int corner = 0; corner < 4; corner++)
            {
                Vector2 at = Vector2.Transform(
                    new(box.Left + (corner & 1) * box.Width, box.Top + (corner >> 1) * box.Height),
                    place
                );
                (least, most) = (Vector2.Min(least, at), Vector2.Max(most, at));
            }
            return new Area(least, most - least);
        }
    }

    /// <summary>Drawings have their y downwards.</summary>
    Matrix3x2 ToObject
    {
        get
        {
            Vector2 size = new((mirror ? -1 : 1) / Picture.UnitsPerCell, -1 / Picture.UnitsPerCell);
            Matrix3x2 place = Matrix3x2.CreateScale(size);
            if (centred && picture is { Box: var box })
                place.Translation = -size * new Vector2(box.Left + box.Width / 2, box.Top + box.Height / 2);
            return place;
        }
    }

    public override void Draw(SpriteList into, in View view) => picture?.Draw(into, Look(view));

    /// <param name="aside">From its own place, in cells.</param>
    protected Look Look(in View view, Vector2 aside = default) =>
        new()
        {
            Place = ToObject * Matrix3x2.CreateTranslation(aside) * Object.ToWorld * view.Matrix,
            Tint = tint * dye,
            Flash = flash * flashColor.A,
            FlashColor = flashColor,
            Grey = grey,
            Dissolve = dissolve,
            Lit = lit,
            OutlineWidth = outlineWidth,
            OutlineColor = outlineColor,
        };
}
