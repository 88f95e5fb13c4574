using Engine;
using Xunit;

public sealed class PrizeBoardContentTests
{
    /// <summary>The player would see another price than the one that he pays.</summary>
    [Fact]
    public void A_board_is_paid_with_stones_alone()
    {
        const string Prize = """{ "item": "Chocolate" }""";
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
}
