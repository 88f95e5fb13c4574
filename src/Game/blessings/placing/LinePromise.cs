using Engine;

/// <summary>
/// Shows in pictures and numbers what the board would change for each blessing if it were confirmed as it lies. So the
/// player knows what a line is worth before he decides.
/// </summary>
static class LinePromise
{
    /// <summary>Keeps a picture and its numbers in one line.</summary>
    const char Blank = '\u00a0';

    /// <summary>Empty if everything stays as it is.</summary>
    public static string Write(BlessInstance?[,] laid)
    {
        BlessInstance?[,] board = BingoManager.Instance.Curses.WithoutDoomed(laid);
        Func<BlessInstance, BlessTag, int> then = LineGrades.Foresee(board);
        return string.Join(
            "   ",
            Enumerable.Range(0, board.Length).Select(board.At).OfType<BlessInstance>().Select(Say).OfType<string>()
        );

        string? Say(BlessInstance blessing)
        {
            ConditionData[] moved =
            [
                .. blessing.Growing.Where(one =>
                    then(blessing, one.possibleTag) != blessing.GetGradeForTag(one.possibleTag)
                ),
            ];
            if (moved.Length == 0)
                return null;
            string[] changes = [.. moved.Select(one => Change(blessing, one)).OfType<string>()];
            // Some values grow only with every other line.
            string told =
                changes.Length > 0
                    ? string.Join(Blank, changes)
                    : $"<stays>{BlessingWords.Write(moved[0], then(blessing, moved[0].possibleTag))}</stays>";
            return $"<line-sign><sprite={blessing.BaseData.itemIcon.Name}></line-sign>{Blank}{told}";
        }

        string? Change(BlessInstance blessing, ConditionData grown)
        {
            (int from, int to) = (blessing.GetGradeForTag(grown.possibleTag), then(blessing, grown.possibleTag));
            (string before, string after) = (BlessingWords.Write(grown, from), BlessingWords.Write(grown, to));
            string style = to > from ? "highlight" : "lost";
            return before == after ? null : $"{before}{Blank}→{Blank}<{style}>{after}</{style}>";
        }
    }
}
