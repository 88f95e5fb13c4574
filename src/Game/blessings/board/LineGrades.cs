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
        if (KarmaRuntimeModifiers.Tuning.BingoEffectsDisabled)
            return lines;
        BlessInstance.SuppressGradeUpgradedDepth++;
        try
        {
            foreach (BingoLine line in lines)
                Raise(line, board);
        }
        finally
        {
            BlessInstance.SuppressGradeUpgradedDepth--;
        }
        return lines;
    }

    static void Raise(BingoLine line, BlessInstance?[,] board)
    {
        TagSet common = BingoLines.CommonTags(line, board);
        foreach (int slot in BingoLines.SlotsOf(line, board.GetLength(0)))
        {
            BlessInstance blessing = board.At(slot)!; // A complete line has no empty slot.
            // An Oblivion blessing gains with all of its own tags.
            bool isOblivion = blessing.ActiveTags.Contains(BlessTag.Oblivion);
            foreach (BlessTag tag in isOblivion ? blessing.ActiveTags : common)
                if (tag != BlessTag.Oblivion)
                    blessing.AddBonusGradeForTag(tag, 1 + KarmaRuntimeModifiers.GetBingoTagEfficiencyBonus(tag));
        }
    }
}
