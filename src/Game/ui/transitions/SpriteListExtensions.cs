using System.Numerics;
using Engine;

/// <summary>Simple shapes, of which covers are drawn. All places are those of a canvas.</summary>
static class SpriteListExtensions
{
    /// <summary>One colour that reaches from its middle as far as <paramref name="right"/> and down.</summary>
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
        // A ring that reaches beyond the screen leaves no dark above and below it.
        if (most.Y <= least.Y)
            return;
        Vector2 half = (most - least) / 2;
        into.Plain(place, least + half, new(half.X, 0), new(0, -half.Y), color);
    }

    /// <summary>One colour between a slanted edge and the far side of the screen.</summary>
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
        // A little taller than it is, or a hair of the room shows between two of them.
        half.Y += 1.5f;
        into.Plain(place, middle, across, -half, color);
    }

    /// <summary>For one line of many pieces.</summary>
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
        // Each piece reaches into the next one, or bends would gape.
        into.Plain(place, from + half, half * 1.12f, side, color);
    }

    /// <summary>Fades towards its edge.</summary>
    /// <param name="additive">It makes brighter what lies there, instead of covering it.</param>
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
