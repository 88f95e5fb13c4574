/// <summary>Raises the grades of blessings that lie in complete lines.</summary>
static class LineGrades
{
    /// <summary>
    /// Replaces the bonus grades that the blessings of the board had before. No blessing tells of it yet:
    /// <see cref="PlayerBlesses.ReapplyAllBuffs"/> does that for all together.
    /// </summary>
    /// <returns>The complete lines.</returns>
    public static IReadOnlyList<BingoLine> Renew(BlessInstance?[,] board)
    {
        foreach (BlessInstance? blessing in board)
        {
            if (blessing?.ActiveTags.Contains(BlessTag.Oblivion) == true)
                blessing.AddAllTags();
            blessing?.ResetAllBonusGrades();
        }
        List<BingoLine> lines = BingoLines.FindAllCompletedLines(board);
        BlessInstance.SuppressGradeUpgradedDepth++;
        try
        {
            foreach ((BlessInstance blessing, BlessTag tag, int grades) in BroughtBy(lines, board))
                blessing.AddBonusGradeForTag(tag, grades);
        }
        finally
        {
            BlessInstance.SuppressGradeUpgradedDepth--;
        }
        return lines;
    }

    /// <summary>The grades that each tag of the blessings would have if the board lay so.</summary>
    public static Func<BlessInstance, BlessTag, int> Foresee(BlessInstance?[,] board)
    {
        var brought = BroughtBy(BingoLines.FindAllCompletedLines(board), board)
            .ToLookup(static one => (one.Blessing, one.Tag), static one => one.Grades);
        return (blessing, tag) =>
            Math.Min(BlessInstance.HighestGrade, blessing.BaseGrade + brought[(blessing, tag)].Sum());
    }

    static IEnumerable<(BlessInstance Blessing, BlessTag Tag, int Grades)> BroughtBy(
        IEnumerable<BingoLine> lines,
        BlessInstance?[,] board
    )
    {
        if (KarmaRuntimeModifiers.Tuning.BingoEffectsDisabled)
            yield break;
        foreach (BingoLine line in lines)
        {
            TagSet common = BingoLines.CommonTags(line, board);
            foreach (int slot in BingoLines.SlotsOf(line, board.GetLength(0)))
            {
                BlessInstance blessing = board.At(slot)!; // A complete line has no empty slot.
                // An Oblivion blessing gains with all of its own tags.
                bool isOblivion = blessing.ActiveTags.Contains(BlessTag.Oblivion);
                foreach (BlessTag tag in isOblivion ? blessing.ActiveTags : common)
                    if (tag != BlessTag.Oblivion)
                        yield return (blessing, tag, 1 + KarmaRuntimeModifiers.GetBingoTagEfficiencyBonus(tag));
            }
        }
    }
}
