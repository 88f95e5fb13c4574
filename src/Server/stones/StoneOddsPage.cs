namespace Server;

/// <summary>The part of the odds page that shows which options stones can have.</summary>
static class StoneOddsPage
{
    static readonly IReadOnlyList<ItemRarity> _rarities = Enum.GetValues<ItemRarity>();

    public static string Write(StoneSettings tables, Words words)
    {
        List<StoneSubOptionPool.Entry> options =
        [
            .. (tables.SubOptionPool?.entries ?? []).Where(static option => option.weight > 0),
        ];
        double all = options.Sum(static option => option.weight);
        List<string> grades = [.. _rarities.Select(rarity => words.Of(rarity))];
        return string.Concat([
            $"<h2 id=\"stones\">{OddsPage.Safe(words["page.odds.stones.title"])}</h2>",
            OddsPage.Say(words["page.odds.stones.grades"]),
            "<table>",
            OddsPage.Row("th", [words["page.odds.stones.stone"], .. grades]),
            .. _rarities.Select(stone => OddsPage.Row("td", [words.Of(stone), .. GradesOf(stone)])),
            "</table>",
            OddsPage.Say(words["page.odds.stones.options"]),
            "<table style=\"font-size:.75em\">",
            OddsPage.Row("th", [words["page.odds.stones.option"], words["page.odds.stones.of100"], .. grades]),
            .. options.Select(option =>
                OddsPage.Row(
                    "td",
                    [
                        words["page.odds.stone." + option.optionKey],
                        OddsPage.Number(100 * option.weight / all),
                        .. _rarities.Select(grade => BandOf(option, grade)),
                    ]
                )
            ),
            "</table>",
        ]);

        IEnumerable<string> GradesOf(ItemRarity stone)
        {
            double sum = _rarities.Sum(grade => tables.GetOptionGradeWeight(stone, grade));
            return _rarities.Select(grade => OddsPage.Share(100 * tables.GetOptionGradeWeight(stone, grade) / sum));
        }
    }

    /// <summary>
    /// The range of an option's values. A shorter charging time is a negative number, and is shown without its sign as
    /// a gain in speed.
    /// </summary>
    static string BandOf(StoneSubOptionPool.Entry option, ItemRarity grade)
    {
        // When content is read, each option is checked to have all grades.
        StoneSubOptionPool.TryGetBand(option, grade, out StoneSubOptionPool.RarityValueBand band);
        return band.minValue == band.maxValue ? Size(band.minValue) : $"{Size(band.minValue)}–{Size(band.maxValue)}";
    }

    static string Size(float value) => OddsPage.Number(Math.Round(Math.Abs((double)value), 1));
}
