/*
 * Plants a file of summon odds with five wrong numbers and checks that reading it reports each one
 * with its file, line, name and found value.
 */
using Engine;
using Xunit;

public sealed class SummonOddsTests
{
    [Fact]
    public void Each_wrong_number_is_told_by_its_own_name_and_line()
    {
        using var folder = new PlantedContent();
        Content content = folder
            .With(
                "odds/summons.json",
                """
                {
                  "sureAfter": 1, "choiceAfter": 0,
                  "equipment": { "of100": { "Common": 100 }, "sRank": 3 },
                  "freeBox": {
                    "equipment": { "of100": { "Common": 98 } },
                    "gifts": [{ "of100": 101, "gift": { "item": "StarGem", "count": 0 } }]
                  },
                  "choice": { "sets": [[1]] }, "fragments": { "1": 100 }
                }
                """
            )
            .Read();
        // The gift takes 101 of 100, which leaves -1 for pieces. Nothing of rarity Unique is
        // listed, so 3 is more than the 0 allowed. The messages are sorted because their order
        // doesn't matter, and all five must be there with no sixth.
        Assert.Equal(
            [
                "odds/summons.json:2: choiceAfter: expected choiceAfter > 0, found 0",
                "odds/summons.json:3: sRank: expected sRank <= of100.GetValueOrDefault(ItemRarity.Unique), found 3",
                "odds/summons.json:4: freeBox: expected freeBox.PiecesOf100 >= 0, found -1",
                "odds/summons.json:5: of100: expected Math.Abs(sum - 100) < 1e-6, found 98",
                "odds/summons.json:6: count: expected count > 0, found 0",
            ],
            content.Mistakes.Select(static mistake => $"{mistake}").Order(StringComparer.Ordinal)
        );
    }
}
