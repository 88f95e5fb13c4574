using System.Numerics;
using Engine;

/// <summary>Simple shapes for drawing covers. All places are in canvas units.</summary>
static class SpriteListExtensions
{
    /// <summary>A parallelogram in one colour, given by its middle and its two half axes.</summary>
    public static void Plain(
        this SpriteList into,
        in Matrix3x2 place,
        Vector2 middle,
        Vector2 right,
        Vector2 down,
        Color color
    )
    {
        var record = new SpriteRecord { Kind = SpriteKind.Plain, Tint = color.Packed };
        record.Lay(middle, right, down, place);
        into.Add(record);
    }

    public static void Fill(this SpriteList into, in Matrix3x2 place, Vector2 least, Vector2 most, Color color)
    {
        // The opening of a circle may be higher than the screen, and then nothing is dark above and below it.
        if (most.Y <= least.Y)
            return;
        Vector2 half = (most - least) / 2;
        into.Plain(place, least + half, new(half.X, 0), new(0, -half.Y), color);
    }

    /// <summary>Fills the area between a slanted edge and the far side of the screen with one colour.</summary>
    public static void FillBeside(
        this SpriteList into,
        in Matrix3x2 place,
        Vector2 lower,
        Vector2 upper,
        float reach,
        Color color
    )
    {
        Vector2 half = (upper - lower) / 2,
            across = new(reach / 2, 0);
        Vector2 middle = lower + half + across;
        // A little taller, or the room would show through a fine gap between two such areas.
        half.Y += 1.5f;
        into.Plain(place, middle, across, -half, color);
    }

    /// <summary>One piece of a line that consists of many.</summary>
    public static void Line(
        this SpriteList into,
        in Matrix3x2 place,
        Vector2 from,
        Vector2 to,
        float width,
        Color color
    )
    {
        Vector2 half = (to - from) / 2;
        if (half.LengthSquared() < 0.01f)
            return;
        Vector2 side = Vector2.Normalize(new(half.Y, -half.X)) * width / 2;
        // Each piece reaches into the next one, or there would be gaps in the bends.
        into.Plain(place, from + half, half * 1.12f, side, color);
    }

    /// <summary>A spot of colour that fades towards its edge.</summary>
    /// <param name="additive">Whether it brightens what lies there instead of covering it.</param>
    public static void Light(
        this SpriteList into,
        in Matrix3x2 place,
        Vector2 middle,
        Vector2 size,
        Color color,
        bool additive
    )
    {
        var record = new SpriteRecord
        {
            Right = 1,
            Bottom = 1,
            Kind = SpriteKind.Light,
            Tint = color.Packed,
            Additive = additive ? byte.MaxValue : (byte)0,
        };
        record.Lay(middle, new(size.X / 2, 0), new(0, -size.Y / 2), place);
        into.Add(record);
    }
}
