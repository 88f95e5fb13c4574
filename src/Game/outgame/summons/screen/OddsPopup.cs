/*
 * Builds one long text with the chances of equipment, heroes, prize boards and stones, and puts
 * the part the player asked for on top. Show keeps that part's name and opens the popup; OnOpen
 * then hands Write to the text field. Write gathers the numbers from the summon odds, the stone
 * settings and the prize boards, and small static helpers turn them into titles and lines. Every
 * list of chances ends in Line, which expects percentages, so each source has to be brought to
 * that scale first.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// The odds of all draws, for players whose system has no browser for the server's page. Both are written from the
/// tables by which the server draws.
/// </summary>
public sealed class OddsPopup : PopupUI
{
    public required Text words;

    /// <summary>The part that the player wants to know. It comes first.</summary>
    string _wanted = "";

    static Texts Texts => Game.Of<Texts>();

    /// <param name="part">The server's page has the same ones.</param>
    public void Show(string part)
    {
        // Must be set before Open, since Write sorts the parts by it when the opening popup's text
        // is written.
        _wanted = part;
        Open();
    }

    protected override void OnOpen() => words.WriteBy(Write);

    string Write()
    {
        SummonOdds odds = SummonCalls.Odds;
        StoneSettings stones = StoneManager.Instance.Settings;
        // Used twice for the stones: as the rows, one for each stone's rarity, and in GradesOf as
        // the grades within a row.
        ItemRarity[] rarities = Enum.GetValues<ItemRarity>();
        (string Part, string[] Lines)[] parts =
        [
            (
                "",
                [
                    Title("page.odds.equipment"),
                    Of(odds.equipment),
                    Texts.Format("page.odds.sure", odds.sureAfter),
                    Texts.Format("page.odds.choice", odds.choiceAfter),
                    Title("page.odds.freeBox"),
                    Of(odds.freeBox.equipment),
                    .. odds.tickets.SelectMany(static ticket =>
                        new[] { $"\n{Mark(ExchangeGoods.NameOf(ticket.Key))}", Of(ticket.Value) }
                    ),
                ]
            ),
            (
                "#heroes",
                [
                    Title("page.odds.heroes"),
                    Line(odds.fragments.Select(static one => ($"<sprite=icons/fragment> {one.Key}", one.Value))),
                ]
            ),
            (
                "#boards",
                [
                    Title("page.odds.boards"),
                    Texts.Get("page.odds.boardsInfo"),
                    .. Game.Of<Content>()
                        .All<PrizeBoard>()
                        .Select(static board =>
                            $"{Mark(ExchangeGoods.NameOf(board.prizes[PrizeBoard.Middle].item))}  {Of(board)}"
                        ),
                ]
            ),
            (
                "#stones",
                [
                    Title("page.odds.stones.title"),
                    Texts.Get("page.odds.stones.grades"),
                    .. rarities.Select(stone => $"{Mark(EquipmentNames.OfRarity(stone))}  {Line(GradesOf(stone))}"),
                ]
            ),
        ];
        // False sorts before true, so the wanted part moves up while the others keep their order:
        // "#stones" gives stones, equipment, heroes, boards. A name that matches no part leaves
        // the order as written above.
        return string.Join('\n', parts.OrderBy(one => one.Part != _wanted).SelectMany(static one => one.Lines));

        // Turns weights into percentages of their sum: weights 1 and 3 become 25 and 75. If all
        // weights are zero, the division gives NaN, which Line drops because NaN is not above
        // zero.
        IEnumerable<(string, double)> GradesOf(ItemRarity stone)
        {
            double all = rarities.Sum(grade => stones.GetOptionGradeWeight(stone, grade));
            return rarities.Select(grade =>
                (EquipmentNames.OfRarity(grade), 100 * stones.GetOptionGradeWeight(stone, grade) / all)
            );
        }
    }

    /// <summary>
    /// The leading line break, added to the one from the join, leaves an empty line above each
    /// title.
    /// </summary>
    static string Title(string key) => $"\n{Mark(Texts.Get(key))}";

    static string Mark(string words) => $"<highlight>{words}</highlight>";

    /// <summary>
    /// The S rank's share is contained in that of Unique, so it is taken out there and listed by
    /// itself: Unique 5 with S rank 1 shows as 4 and 1, and the total stays the same.
    /// </summary>
    static string Of(EquipmentChances chances) =>
        Line(
            chances
                .of100.Select(one =>
                    (
                        EquipmentNames.OfRarity(one.Key),
                        one.Key == ItemRarity.Unique ? one.Value - chances.sRank : one.Value
                    )
                )
                .Append((Texts.Get("page.odds.sRank"), chances.sRank))
        );

    /// <summary>The chance of the prize in the middle, draw by draw, and what each draw costs.</summary>
    static string Of(PrizeBoard board) =>
        Line(board.chances.Select(static (one, draw) => ($"{draw + 1}", one * 100)))
        + $"\n{ExchangeGoods.NameOf(board.paidWith)}{Texts.Colon}{string.Join(" · ", board.prices)}";

    /// <summary>Leaves out what never comes.</summary>
    static string Line(IEnumerable<(string What, double Of100)> chances) =>
        string.Join(
            " · ",
            chances
                .Where(static one => one.Of100 > 0)
                .Select(static one =>
                    string.Create(Texts.Writing, $"{one.What}{Texts.Colon}{one.Of100:0.###}{Texts.Percent}")
                )
        );
}
