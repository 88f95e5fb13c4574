/*
 * Checks the content of prize boards and of the shop: what a draw may be paid with, which grade a
 * prize shows and which words are known. Two tests plant small JSON files and read the list of
 * mistakes, since reading reports them there. The third compares the content of a started game
 * with its item database.
 */
using Engine;
using Xunit;

public sealed class PrizeBoardContentTests
{
    /// <summary>The player would see another price than the one that he pays.</summary>
    [Fact]
    public void A_board_is_paid_with_stones_alone()
    {
        const string Prize = """{ "item": "Chocolate" }""";
        // Nine prizes are given to each board, so that the payment is the only thing left to
        // complain about.
        string board = $$"""
            "prizes": [{{string.Join(", ", Enumerable.Repeat(Prize, 9))}}], "paidWith":
            """;
        using var folder = new PlantedContent();
        Content content = folder
            .With(
                "summons/prize-boards.json",
                $$"""
                {
                  "a": { {{board}} "PickupCatalystStone" },
                  "b": { {{board}} "CrystalStone" },
                  "c": { {{board}} "StarGem" }
                }
                """
            )
            .Read();
        Assert.StartsWith("summons/prize-boards.json:4: paidWith: expected", $"{Assert.Single(content.Mistakes)}");
    }

    /// <summary>As a reward, and where it is described, the same thing would look more or less precious.</summary>
    [Fact]
    public void A_prize_has_the_colour_that_it_has_everywhere()
    {
        using GameDriver driver = GameDriver.Start("ground");
        // The middle place is left out, and only the prizes around it are compared.
        Prize[] framed =
        [
            .. driver
                .Content.All<PrizeBoard>()
                .SelectMany(static board => board.prizes.Where((_, place) => place != PrizeBoard.Middle)),
        ];
        // The name of the thing is part of both texts, so a failure tells which prize is wrong.
        // Upper and lower case don't matter here.
        Assert.Equal(
            framed.Select(static prize => $"{prize.item} {RarityOf(prize.item)}"),
            framed.Select(static prize => $"{prize.item} {prize.grade}"),
            StringComparer.OrdinalIgnoreCase
        );

        // A thing that the database doesn't know has no rarity to show, and so it fails the
        // comparison too.
        static ItemRarity? RarityOf(ItemIDType id) => DataManager.Instance.ItemDB.GetItemByID((int)id)?.displayRarity;
    }

    /// <summary>Otherwise they would look common, or lie on another page of the shop.</summary>
    [Theory]
    [InlineData(
        "summons/prizes.json",
        """{ "a": { "prizes": [{ "item": "Chocolate", "grade": "Uncommon" }] } }""",
        "grade: expected Common or UnCommon"
    )]
    [InlineData("store/feast.json", """{ "a": { "category": "holiday" } }""", "category: expected daily or weekly")]
    public void Kinds_that_nobody_knows_are_refused(string file, string json, string mistake)
    {
        using var folder = new PlantedContent();
        Assert.Contains(folder.With(file, json).Read().Mistakes, found =>
            $"{found}".StartsWith($"{file}:1: {mistake}", StringComparison.Ordinal)
        );
    }
}
