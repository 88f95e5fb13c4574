/*
 * Breaks the members into rows and stacks the rows downwards. Preferred adds up the rows to a
 * size, and Place walks the same rows again to give each member its area. Both leave the breaking
 * to Row, which reads Members and so needs Collect to have run before.
 */
using System.Numerics;

namespace Engine;

/// <summary>
/// Children of different sizes side by side, as many as fit into a row, then the next row below. In a row they stand on
/// one line.
/// </summary>
public sealed class FlowLayout : Layout
{
    public override Vector2 Preferred(float mostWidth)
    {
        Collect();
        Vector2 all = Vector2.Zero;
        float inner = mostWidth - padding.Left - padding.Right;
        for (int i = 0; i < Members.Count; )
        {
            (int next, Vector2 row) = Row(i, inner);
            // Spacing comes only between rows, so the first adds none.
            all = new(Math.Max(all.X, row.X), all.Y + row.Y + (i > 0 ? spacing.Y : 0));
            i = next;
        }
        return WithPadding(all);
    }

    internal override void Place(in Area area)
    {
        // This also collects the members.
        float height = Preferred(area.Size.X).Y - padding.Top - padding.Bottom;
        Area room = area.Shrink(padding);
        // Height left over is shared out by the anchor: at 1 the rows begin at the top of the
        // room, at 0 they end at its bottom.
        float top = room.Most.Y - (room.Size.Y - height) * (1 - align.Anchor.Y);
        for (int i = 0; i < Members.Count; )
        {
            (int next, Vector2 row) = Row(i, room.Size.X);
            float x = room.Least.X + (room.Size.X - row.X) * align.Anchor.X;
            for (; i < next; i++)
            {
                Vector2 wish = Members[i].Preferred(room.Size.X);
                // An area starts at its lower left corner, so lower members stand on the base of
                // the row.
                Members[i].Give(new(new(x, top - row.Y), wish));
                x += wish.X + spacing.X;
            }
            top -= row.Y + spacing.Y;
        }
    }

    (int Next, Vector2 Size) Row(int from, float width)
    {
        // Keeps a member in its row when the width is short only by float rounding.
        const float Rounding = 0.01f;
        Vector2 size = Members[from].Preferred(width);
        // The first member is taken even if it is too wide; otherwise the callers' loops would not
        // advance.
        int next = from + 1;
        for (; next < Members.Count; next++)
        {
            Vector2 wish = Members[next].Preferred(width);
            if (size.X + spacing.X + wish.X > width + Rounding)
                break;
            size = new(size.X + spacing.X + wish.X, Math.Max(size.Y, wish.Y));
        }
        return (next, size);
    }
}
