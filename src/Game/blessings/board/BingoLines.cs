using System.Collections.Immutable;

/// <summary>
/// Finds the complete lines of a board, and the tags that complete them. Boards are indexed by column and row; slots
/// are numbered row by row.
/// </summary>
public static class BingoLines
{
    static readonly ImmutableArray<BingoLine> _all = [.. Enum.GetValues<BingoLine>()];

    /// <summary>The slots of a line in ascending order. Empty if a board of that size doesn't have the line.</summary>
    public static List<int> SlotsOf(BingoLine line, int side)
    {
        (int first, int step) = line switch
        {
            BingoLine.DiagTopLeft => (0, side + 1),
            BingoLine.DiagTopRight => (side - 1, side - 1),
            >= BingoLine.Col0 => (line - BingoLine.Col0, side),
            _ => ((int)line * side, 1),
        };
        bool isThere = line >= BingoLine.DiagTopLeft || (int)line % (int)BingoLine.Col0 < side;
        return isThere ? [.. Enumerable.Range(0, side).Select(place => first + place * step)] : [];
    }

    /// <summary>Rows first, then columns, then diagonals.</summary>
    public static List<BingoLine> FindAllCompletedLines(BlessInstance?[,] board) =>
        [.. _all.Where(line => CommonTags(line, board).Count > 0)];

    /// <summary>
    /// The tags that all blessings of the line share, in the order of the first blessing. Empty while a slot is free.
    /// </summary>
    public static TagSet CommonTags(BingoLine line, BlessInstance?[,] board)
    {
        TagSet? common = null;
        List<int> slots = SlotsOf(line, board.GetLength(0));
        foreach (int slot in slots)
        {
            if (board.At(slot) is not { } blessing)
                return [];
            // An Oblivion blessing matches whatever the others share.
            if (blessing.ActiveTags.Contains(BlessTag.Oblivion))
                continue;
            if (common is null)
                common = [.. blessing.ActiveTags];
            else
                common.RemoveAll(tag => !blessing.ActiveTags.Contains(tag));
            if (common.Count == 0)
                return common;
        }
        return slots.Count == 0 ? [] : common ?? [BlessTag.Power, BlessTag.Time, BlessTag.Chance, BlessTag.Scale];
    }

    /// <summary>The shared tag of the first of these lines that goes through the slot.</summary>
    public static BlessTag? TagOf(int slot, IReadOnlyList<BingoLine> lines, BlessInstance?[,] board)
    {
        foreach (BingoLine line in lines)
            if (SlotsOf(line, board.GetLength(0)).Contains(slot) && CommonTags(line, board) is { Count: > 0 } tags)
                return tags.First();
        return null;
    }

    /// <summary>Null for a free slot, and for one that only a larger board has.</summary>
    public static BlessInstance? At(this BlessInstance?[,] board, int slot)
    {
        int side = board.GetLength(0);
        return slot < side * side ? board[slot % side, slot / side] : null;
    }

    /// <summary>Whether both boards have the same size and the same blessings, wherever those lie.</summary>
    public static bool HoldsSame(this BlessInstance?[,] board, BlessInstance?[,] other) =>
        board.Length == other.Length
        && board.Cast<BlessInstance?>().ToHashSet().SetEquals(other.Cast<BlessInstance?>());

    public static void Put(this BlessInstance?[,] board, int slot, BlessInstance? blessing)
    {
        int side = board.GetLength(0);
        board[slot % side, slot / side] = blessing;
    }
}
