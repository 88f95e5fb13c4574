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
            if (!blessing.ActiveTags.Any(tag => then(blessing, tag) != blessing.GetGradeForTag(tag)))
                return null;
            string[] changes = [.. blessing.Growing.Select(one => Change(blessing, one)).OfType<string>()];
            return $"<line-sign><sprite={blessing.BaseData.itemIcon.Name}></line-sign>{Blank}"
                + (changes.Length > 0 ? string.Join(Blank, changes) : $"<stays>{Rest(blessing)}</stays>");
        }

        // Some values grow only with every other line, and some blessings with none.
        string Rest(BlessInstance blessing) =>
            blessing.Growing.FirstOrDefault() is { } same
                ? BlessingWords.Write(same, then(blessing, same.possibleTag))
                : "–";

        string? Change(BlessInstance blessing, ConditionData grown)
        {
            (int from, int to) = (blessing.GetGradeForTag(grown.possibleTag), then(blessing, grown.possibleTag));
            (string before, string after) = (Write(grown, from), Write(grown, to));
            string style = to > from ? "highlight" : "lost";
            return before == after ? null : $"{NameOf(grown)}{before}{Blank}→{Blank}<{style}>{after}</{style}>";
        }

        static string Write(ConditionData grown, int grade) =>
            grown.IsBetterWhenLess ? BlessingWords.WriteNamed(grown, grade) : BlessingWords.Write(grown, grade);

        // Without it, a wait that gets shorter would seem to get worse.
        static string NameOf(ConditionData grown) =>
            grown.IsBetterWhenLess
                ? Game.Of<Texts>().Get(TaggedTextGroup.NameOf(grown)).Replace(' ', Blank) + Blank
                : "";
    }
}
