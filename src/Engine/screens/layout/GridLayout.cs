/*
 * Places cells of one size row by row, and works out the columns from the width unless they are
 * set. Preferred and Place repeat the same count of columns and rows, so a change to one must be
 * made in the other.
 */
using System.Numerics;

namespace Engine;

/// <summary>Cells of one size in rows from the top left.</summary>
public sealed class GridLayout : Layout
{
    public Vector2 cell = new(100, 100);

    /// <summary>How many stand in a row; 0 = as many as fit.</summary>
    public int columns;

    /// <summary>The cells of a last row that isn't full share its whole width.</summary>
    public bool fillsLastRow;

    public override Vector2 Preferred(float mostWidth)
    {
        Collect();
        // Rounds up: 8 members with 3 across give (8 + 2) / 3 = 3 rows.
        int across = Columns(mostWidth - padding.Left - padding.Right),
            rows = (Members.Count + across - 1) / across;
        if (!fillsLastRow)
            across = Math.Min(across, Members.Count);
        // Each cell brings a gap, and the one too many is taken off: 3 cells of 100 with spacing
        // 10 take 3 * 110 - 10 = 320.
        return WithPadding(Members.Count == 0 ? Vector2.Zero : new Vector2(across, rows) * (cell + spacing) - spacing);
    }

    internal override void Place(in Area area)
    {
        Collect();
        Area room = area.Shrink(padding);
        int across = Columns(room.Size.X),
            rows = (Members.Count + across - 1) / across;
        Vector2 used =
            new Vector2(fillsLastRow ? across : Math.Min(across, Members.Count), rows) * (cell + spacing) - spacing;
        Vector2 corner = new(
            room.Least.X + (room.Size.X - used.X) * align.Anchor.X,
            room.Most.Y - (room.Size.Y - used.Y) * (1 - align.Anchor.Y)
        );
        // For 8 members, 3 across, this is 8 - 2 * 3 = 2, and each gets (320 + 10) / 2 - 10 = 155.
        // Without members rows is 0 and this equals across, so nothing is divided by zero.
        int inLast = Members.Count - (rows - 1) * across;
        float wide = (used.X + spacing.X) / inLast - spacing.X;
        for (int i = 0; i < Members.Count; i++)
        {
            (int row, int column) = Math.DivRem(i, across);
            // The corner is the upper left one but an area starts at the lower left, hence one
            // more cell height down.
            Vector2 own = fillsLastRow && row == rows - 1 ? new(wide, cell.Y) : cell,
                way = new(column * (own.X + spacing.X), -row * (cell.Y + spacing.Y) - cell.Y);
            Members[i].Give(new(corner + way, own));
        }
    }

    /// <summary>
    /// At least 1, since the callers divide by it. The 0.01 keeps rounding from costing a column
    /// that just fits.
    /// </summary>
    int Columns(float width) =>
        columns > 0 ? columns : Math.Max(1, (int)((width + spacing.X + 0.01f) / (cell.X + spacing.X)));
}
