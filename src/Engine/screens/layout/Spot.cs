/*
 * Reads a place from text as an anchor, from 0 at the left or bottom to 1 at the right or top, and
 * an offset from there. Box multiplies the anchor by the size of its room and also uses it as
 * pivot when none is set. So "top-right -24 -24" puts the box's upper right corner 24 inside both
 * sides. Layouts use only the anchor, to share out room left over.
 */
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>
/// A corner, side or the middle of the parent, and the way from there: "bottom 0 48", "top-right -24 -24", "center".
/// </summary>
public readonly record struct Spot(Vector2 Anchor, Vector2 Offset) : IParsable<Spot>
{
    public static Spot Center => new(new(0.5f, 0.5f), Vector2.Zero);

    public static Spot Parse(string text, IFormatProvider? provider) =>
        TryParse(text, provider, out Spot spot)
            ? spot
            : throw new FormatException($"\"{text}\" is no place such as \"bottom 0 48\".");

    public static bool TryParse(string? text, IFormatProvider? provider, out Spot spot)
    {
        // On failure this leaves anchor 0 0, the lower left corner, and not Center.
        spot = default;
        string[] parts = (text ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // Either the place alone or with both offsets; a single number is refused.
        if (parts.Length is not (1 or 3))
            return false;
        // Here 0.5 also means that the axis is not taken yet, which the cases below test. An axis
        // that no word names stays in the middle, so "left" is the middle of the left side.
        Vector2 anchor = new(0.5f, 0.5f),
            offset = Vector2.Zero;
        // Each direction takes one side only: "left-right" is no place.
        foreach (string word in parts[0].Split('-'))
            switch (word)
            {
                // Takes no axis, so "center-left" means the same as "left".
                case "center":
                    break;
                case "left" when anchor.X == 0.5f:
                    anchor.X = 0;
                    break;
                case "right" when anchor.X == 0.5f:
                    anchor.X = 1;
                    break;
                case "bottom" when anchor.Y == 0.5f:
                    anchor.Y = 0;
                    break;
                case "top" when anchor.Y == 0.5f:
                    anchor.Y = 1;
                    break;
                default:
                    return false;
            }
        if (
            parts.Length == 3
            && !(
                float.TryParse(parts[1], NumberStyles.Float, CultureInfo.InvariantCulture, out offset.X)
                && float.TryParse(parts[2], NumberStyles.Float, CultureInfo.InvariantCulture, out offset.Y)
            )
        )
            return false;
        spot = new(anchor, offset);
        return true;
    }
}
