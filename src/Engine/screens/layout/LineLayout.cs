/*
 * Puts the members in one line, either rightwards or downwards. Preferred sums the lengths and
 * takes the greatest breadth, whatever the stretch flags say. Place first adds up the length in
 * use, then starts where the alignment puts the line and hands out areas one by one. It swaps the
 * axes through Along, so most of its sums hold for both directions.
 */
using System.Numerics;

namespace Engine;

/// <summary>Lays its boxes one after the other, from the left or from the top.</summary>
public sealed class LineLayout : Layout
{
    public bool vertical;

    /// <summary>Children share the whole length, or take the whole breadth.</summary>
    public bool stretchLength,
        stretchBreadth;

    public override Vector2 Preferred(float mostWidth)
    {
        Collect();
        float inner = mostWidth - padding.Left - padding.Right;
        Vector2 all = Vector2.Zero;
        foreach (Box member in Members)
        {
            Vector2 wish = member.Preferred(inner);
            all = vertical
                ? new(Math.Max(all.X, wish.X), all.Y + wish.Y)
                : new(all.X + wish.X, Math.Max(all.Y, wish.Y));
        }
        // One gap fewer than members; the test keeps an empty line from getting a negative one.
        if (Members.Count > 1)
            all += (vertical ? new Vector2(0, spacing.Y) : new Vector2(spacing.X, 0)) * (Members.Count - 1);
        return WithPadding(all);
    }

    internal override void Place(in Area area)
    {
        Collect();
        // The share below divides by the count.
        if (Members.Count == 0)
            return;
        Area room = area.Shrink(padding);
        (float length, float breadth) = Along(room.Size);
        // A length of 320 with gaps of 10 and three members gives a share of (320 - 20) / 3 = 100.
        float gap = Along(spacing).Length,
            share = (length - gap * (Members.Count - 1)) / Members.Count,
            used = gap * (Members.Count - 1);
        foreach (Box member in Members)
            used += stretchLength ? share : Along(member.Preferred(room.Size.X)).Length;
        // Measured from the left, or from the top when vertical, hence the reversed anchor there.
        // With stretchLength nothing is left over, so it is about 0.
        float from = (length - used) * (vertical ? 1 - align.Anchor.Y : align.Anchor.X);
        foreach (Box member in Members)
        {
            (float own, float wide) = Along(member.Preferred(room.Size.X));
            if (stretchLength)
                own = share;
            if (stretchBreadth)
                wide = breadth;
            float beside = (breadth - wide) * (vertical ? align.Anchor.X : align.Anchor.Y);
            // Going down, the member's own length comes off as well, because an area starts at its
            // lower left corner.
            member.Give(
                vertical
                    ? new(new(room.Least.X + beside, room.Most.Y - from - own), new(wide, own))
                    : new(new(room.Least.X + from, room.Least.Y + beside), new(own, wide))
            );
            from += own + gap;
        }
    }

    /// <summary>A size as seen along the line.</summary>
    (float Length, float Breadth) Along(Vector2 size) => vertical ? (size.Y, size.X) : (size.X, size.Y);
}
