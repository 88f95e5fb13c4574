/*
 * Builds the odds page as one HTML string. Write puts together the tables and paragraphs, with the
 * wording looked up by key in Words and the numbers taken from SummonOdds and the prize boards.
 * Row and Say encode the texts they are given, so callers pass plain text; the headings call Safe
 * themselves. Numbers are written in the invariant culture, whatever the server's locale.
 */
using System.Globalization;
using System.Net;

namespace Server;

/// <summary>
/// The public web page with the odds of all draws. It is made from the same tables that the server draws by.
/// </summary>
static class OddsPage
{
    public const string Name = "odds";

    /// <summary>
    /// The order of the columns. Unique has to stay last: the rows of chances leave it out of this
    /// list and add its share right after the others, so elsewhere the values would shift against
    /// the header.
    /// </summary>
    static readonly IReadOnlyList<ItemRarity> _rarities =
    [
        ItemRarity.Common,
        ItemRarity.Uncommon,
        ItemRarity.Rare,
        ItemRarity.Unique,
    ];

    public static (string Title, string Text) Write(SummonOdds odds, Words words, IReadOnlyList<PrizeBoard> boards)
    {
        FreeBoxChances free = odds.freeBox;
        return (
            words["page.odds.title"],
            string.Concat([
                "<table>",
                Row(
                    "th",
                    [
                        words["page.odds.of100"],
                        .. _rarities.Select(rarity => words.Of(rarity)),
                        words["page.odds.sRank"],
                        words.Of(ItemRarity.Legend),
                    ]
                ),
                Row(words["page.odds.equipment"], odds.equipment),
                Row(words["page.odds.freeBox"], free.equipment),
                .. odds.tickets.Select(ticket => Row(words.Of(ticket.Key), ticket.Value)),
                "</table>",
                Say(words["page.odds.sure"], odds.sureAfter),
                Say(words["page.odds.choice"], odds.choiceAfter),
                Say(words["page.odds.freeBoxInfo"], free.PiecesOf100),
                .. free.gifts.Select(gift =>
                    Say(words["page.odds.freeBoxGift"], gift.of100, words.Of(gift.gift.item), gift.gift.count)
                ),
                Say(words["page.odds.firstFreeBox"]),
                Say(words["page.odds.boxes"]),
                $"<h2 id=\"heroes\">{Safe(words["page.odds.heroes"])}</h2>",
                Say(words["page.odds.heroesInfo"], HeroFragments.Summoned.Count),
                "<table>",
                Row("th", [words["page.odds.fragments"], .. odds.fragments.Keys.Select(Number)]),
                Row("td", [words["page.odds.of100"], .. odds.fragments.Values.Select(Number)]),
                "</table>",
                $"<h2 id=\"boards\">{Safe(words["page.odds.boards"])}</h2>",
                Say(words["page.odds.boardsInfo"]),
                .. boards.Select(board => Write(board, words)),
            ])
        );
    }

    /// <summary>
    /// The first value becomes the heading of the row, whatever the cell tag, so the list can't be
    /// empty. The tag name itself is not encoded.
    /// </summary>
    public static string Row(string cell, List<string> values) =>
        $"<tr><th>{Safe(values[0])}</th>"
        + $"{string.Concat(values.Skip(1).Select(value => $"<{cell}>{Safe(value)}</{cell}>"))}</tr>";

    /// <summary>
    /// The limit also catches tiny rests of a subtraction, such as 1e-17 or a value just below
    /// zero, which stand for no chance at all.
    /// </summary>
    public static string Share(double of100) => of100 < 1e-6 ? "–" : Number(of100);

    /// <summary>
    /// At most three decimals, without trailing zeros: 12.5 stays 12.5, 3.0 becomes 3 and 0.12345
    /// becomes 0.123.
    /// </summary>
    public static string Number(double number) => number.ToString("0.###", CultureInfo.InvariantCulture);

    /// <summary>
    /// The words are a format string even without values, so a literal brace in them must be
    /// doubled. Encoding comes after formatting and thus covers the values too.
    /// </summary>
    public static string Say(string words, params object[] values) =>
        $"<p>{Safe(string.Format(CultureInfo.InvariantCulture, words, values))}</p>";

    public static string Safe(string text) => WebUtility.HtmlEncode(text);

    /// <summary>
    /// The columns are numbered from 1, one for each chance, and the prices must follow the same
    /// order. Chances of boards are fractions, so 0.25 is shown as 25.
    /// </summary>
    static string Write(PrizeBoard board, Words words) =>
        string.Concat([
            "<table>",
            Row(
                "th",
                [
                    words.Of(board.prizes[PrizeBoard.Middle].item),
                    .. Enumerable.Range(1, board.chances.Count).Select(Number),
                ]
            ),
            Row("td", [words["page.odds.of100"], .. board.chances.Select(static chance => Number(chance * 100))]),
            Row("td", [words["page.odds.price"], .. board.prices.Select(Number)]),
            "</table>",
        ]);

    /// <summary>
    /// The table's figure for Unique includes S rank, just as DrawnEquipment.Draw splits it: 5 of
    /// 100 with an sRank of 1 is shown as 4 and 1. A rarity missing from the table counts as 0 and
    /// gets a dash.
    /// </summary>
    static string Row(string name, EquipmentChances chances)
    {
        Dictionary<ItemRarity, double> of100 = chances.of100;
        return Row(
            "td",
            [
                name,
                .. _rarities.Where(static rarity => rarity != ItemRarity.Unique).Select(Of),
                Share(of100.GetValueOrDefault(ItemRarity.Unique) - chances.sRank),
                Share(chances.sRank),
                Of(ItemRarity.Legend),
            ]
        );

        string Of(ItemRarity rarity) => Share(of100.GetValueOrDefault(rarity));
    }

    static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);
}
