using System.Numerics;
using Engine;

static class SpriteListExtensions
{
    /// <summary>Adds one that reaches from its middle as far as <paramref name="right"/> and down.</summary>
    public static void Put(
        this SpriteList into,
        in Matrix3x2 place,
        Vector2 middle,
        Vector2 right,
        Vector2 down,
        SpriteRecord record
    )
    {
        record.Lay(middle, right, down, place);
        into.Add(record);
    }
}
